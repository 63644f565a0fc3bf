import type { Position } from '@app/services/phone/position';

/** The search words of the place service, by the `type` in the page's URL. */
export const searchWords: Record<string, string | undefined> = {
  Fuel: 'gas_station',
  'Vehicle Repair': 'car_repair',
  'Police Station': 'police',
};

/** A place in the response of the place service. */
export interface Place {
  geometry?: { location?: Position } | null;
  name?: string | null;
  place_id: string;
  vicinity?: string | null;
  opening_hours?: { open_now?: boolean } | null;
  /** Image that shows whether the place is open. */
  status?: string;
}

export interface PlacesResponse {
  status: string | null;
  results: Place[] | null;
}

export interface PlaceDetails {
  status: string;
  result?: { formatted_phone_number?: string };
}

/** The last response for a kind of place, as it is stored. */
export interface StoredPlaces extends Partial<PlacesResponse> {
  /** The vehicle's position at the time of the request: latitude, comma, longitude. */
  prevLatlng: string;
  /** Whether the place service accepted the request. */
  updater?: boolean;
}

/** The place service sends this text instead of a status, or instead of a phone number. */
export const quotaExceeded = 'OVER_QUERY_LIMIT';

/** Whether the place service has refused the request, because the server's quota is used up or its key is invalid. */
export const isRefusal = (status: string | null) => status === quotaExceeded || status === 'REQUEST_DENIED';

/** Returns the fields of a place that are stored, and the image that shows whether it is open. */
export function toStoredPlace({ geometry, name, place_id, vicinity, opening_hours }: Place): Place {
  return { geometry, name, place_id, vicinity, opening_hours, status: findStatusImage(opening_hours) };
}

function findStatusImage(openingHours: Place['opening_hours']) {
  const hasOpeningHours = !!openingHours && Object.keys(openingHours).length > 0;
  if (!hasOpeningHours) return 'assets/notava.svg';
  return openingHours.open_now === true ? 'assets/open.svg' : 'assets/close.svg';
}
