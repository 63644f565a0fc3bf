import type { Position } from '@app/services/phone/position';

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

export interface PlacesAnswer {
  status: string | null;
  results: Place[] | null;
}

export interface PlaceDetails {
  status: string;
  result?: { formatted_phone_number?: string };
}

/** The last response for a kind of place, and the vehicle's position at that time. */
export interface FoundPlaces extends Partial<PlacesAnswer> {
  prevLatlng: string;
  updater?: boolean;
}

/** The place service refuses requests if the server's quota is used up or its key is invalid. */
export const isRefused = (status: string | null) => status === 'OVER_QUERY_LIMIT' || status === 'REQUEST_DENIED';

/** Returns the fields of a place to store, with the image for its opening hours. */
export function shortened({ geometry, name, place_id, vicinity, opening_hours }: Place): Place {
  const hasOpeningHours = !!opening_hours && Object.keys(opening_hours).length > 0;
  const image = !hasOpeningHours ? 'notava' : opening_hours.open_now === true ? 'open' : 'close';
  return { geometry, name, place_id, vicinity, opening_hours, status: `assets/${image}.svg` };
}
