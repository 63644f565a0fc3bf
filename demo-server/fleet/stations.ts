import type { Place } from '../../src/app/fleet/tracking/stations/places.ts';
import { addressAt } from '../city/places.ts';
import { Random } from '../city/random.ts';
import { distance, streets, toPoint, toPosition } from '../city/streets.ts';
import type { Routes } from '../routes.ts';

interface PlaceType {
  names: string[];
  /**
   * Index of the first crossing with a place of this type. From there, every 29th crossing has one. Each type needs a
   * different start index, so that no crossing has places of two types.
   */
  firstCrossingIndex: number;
}

const placeTypes: Record<string, PlaceType> = {
  gas_station: {
    names: ['Sona Fuels', 'Highway Petrol', 'Lakshmi Service Station', 'City Diesel'],
    firstCrossingIndex: 11,
  },
  car_repair: { names: ['Anand Motors', 'Quick Tyres', 'Workshop 24', 'Royal Garage'], firstCrossingIndex: 10 },
  police: { names: ['Police Station', 'Traffic Police', 'Police Outpost'], firstCrossingIndex: 6 },
};

/**
 * Endpoints for finding petrol stations, garages and police stations near a vehicle. The responses mimic those of a map
 * service.
 */
export function addStationRoutes({ web }: Routes) {
  web.get('/login/nearby/:lat/:lng/:type', ({ params }) => {
    const placeType = placeTypes[params.type];
    if (!placeType) return { status: 'INVALID_REQUEST', results: [] };

    const vehiclePoint = toPoint({ lat: Number(params.lat), lng: Number(params.lng) });
    const { names, firstCrossingIndex } = placeType;
    const crossingsPerPlace = 29;
    const hasPlace = (crossingIndex: number) => crossingIndex % crossingsPerPlace === firstCrossingIndex;
    const nearbyCrossings = streets.crossings
      .map((crossing, index) => ({ crossing, index, metres: distance(crossing, vehiclePoint) }))
      .filter(({ index, metres }) => hasPlace(index) && metres < 5000)
      .sort((a, b) => a.metres - b.metres);

    const results = nearbyCrossings.slice(0, 20).map(({ crossing, index }): Place => {
      // Use the index as the seed, so that a place keeps its name between requests.
      const random = new Random(index);
      const location = toPosition(crossing);
      return {
        geometry: { location },
        // Opening hours are unknown for some places.
        opening_hours: random.pick([{ open_now: true }, { open_now: false }, {}, undefined]),
        name: random.pick(names),
        place_id: `place-${index}`,
        vicinity: addressAt(location),
      };
    });
    return { status: results.length ? 'OK' : 'ZERO_RESULTS', results };
  });

  web.get('/login/placeid/:id', ({ params }) => {
    const [, crossingIndex] = params.id.split('-');
    const random = new Random(Number(crossingIndex));
    const hasPhoneNumber = random.chance(0.8);
    return { status: 'OK', result: hasPhoneNumber ? { formatted_phone_number: `080 2${random.digits(7)}` } : {} };
  });
}
