import type { Position } from '@app/services/phone/position';

/** Maps the `type` in the page's URL to the place service's search term. */
export const searchWords: Record<string, string | undefined> = {
  Fuel: 'gas_station',
  'Vehicle Repair': 'car_repair',
  'Police Station': 'police',
};

/** A place returned by the place service. */
export interface Place {
  geometry?: { location?: Position } | null;
  name?: string | null;
  place_id: string;
  vicinity?: string | null;
  opening_hours?: { open_now?: boolean } | null;
  /** Path of the image that shows whether the place is open. Added by `toStoredPlace`. */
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

/** The stored response to the last request for one type of place. */
export interface StoredPlaces extends Partial<PlacesResponse> {
  /** The vehicle's position at the time of the request, as "latitude,longitude". */
  prevLatlng: string;
  /** Whether the place service accepted the request. */
  updater?: boolean;
}

/** Sent by the place service once the quota is used up. Can appear as the status or in place of a phone number. */
export const quotaExceeded = 'OVER_QUERY_LIMIT';

/**
 * Whether the place service refused the request, for example because the server's quota is used up or its key is
 * invalid.
 */
export const isRefusal = (status: string | null) => status === quotaExceeded || status === 'REQUEST_DENIED';

/** Picks the fields of a place that we store, and adds the image that shows whether it's open. */
export function toStoredPlace({ geometry, name, place_id, vicinity, opening_hours }: Place): Place {
  return { geometry, name, place_id, vicinity, opening_hours, status: findStatusImage(opening_hours) };
}

function findStatusImage(openingHours: Place['opening_hours']) {
  const hasOpeningHours = !!openingHours && Object.keys(openingHours).length > 0;
  if (!hasOpeningHours) return 'assets/notava.svg';
  return openingHours.open_now === true ? 'assets/open.svg' : 'assets/close.svg';
}
