import type { Position } from '@app/services/phone/position';

export const searchWords: Record<string, string | undefined> = {
  Fuel: 'gas_station',
  'Vehicle Repair': 'car_repair',
  'Police Station': 'police',
};

/** A place as the place service describes it. */
export interface Place {
  geometry?: { location?: Position } | null;
  name?: string | null;
  place_id: string;
  vicinity?: string | null;
  opening_hours?: { open_now?: boolean } | null;
  /** The picture that tells whether it is open. */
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

/** The last answer for a kind of place, and where the vehicle was then. */
export interface FoundPlaces extends Partial<PlacesAnswer> {
  prevLatlng: string;
  updater?: boolean;
}

/** The place service has had enough of the server, or never knew it. */
export const isRefused = (status: string | null) => status === 'OVER_QUERY_LIMIT' || status === 'REQUEST_DENIED';

/** What is kept of a place, with the sign of its opening hours. */
export function shortened({ geometry, name, place_id, vicinity, opening_hours }: Place): Place {
  const isTold = !!opening_hours && Object.keys(opening_hours).length > 0;
  const sign = !isTold ? 'notava' : opening_hours.open_now === true ? 'open' : 'close';
  return { geometry, name, place_id, vicinity, opening_hours, status: `assets/${sign}.svg` };
}
