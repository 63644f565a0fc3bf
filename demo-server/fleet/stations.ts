import type { Place } from '../../src/app/fleet/tracking/stations/places.ts';
import { addressAt } from '../city/places.ts';
import { Random } from '../city/random.ts';
import { distance, streets, toPoint, toPosition } from '../city/streets.ts';
import type { Routes } from '../routes.ts';

const names: Record<string, string[]> = {
  gas_station: ['Sona Fuels', 'Highway Petrol', 'Lakshmi Service Station', 'City Diesel'],
  car_repair: ['Anand Motors', 'Quick Tyres', 'Workshop 24', 'Royal Garage'],
  police: ['Police Station', 'Traffic Police', 'Police Outpost'],
};

/** Places that a vehicle may need, through the place service that the main server asks. */
export function stations({ web }: Routes) {
  web.get('/login/nearby/:lat/:lng/:word', ({ params }) => {
    const here = toPoint({ lat: Number(params.lat), lng: Number(params.lng) });
    const known = names[params.word];
    if (!known) return { status: 'INVALID_REQUEST', results: [] };
    const near = streets.crossings
      .map((crossing, i) => ({ crossing, i }))
      .filter(({ crossing, i }) => i % 29 === params.word.length && distance(crossing, here) < 5000)
      .sort((a, b) => distance(a.crossing, here) - distance(b.crossing, here));
    const results = near.slice(0, 20).map(({ crossing, i }): Place => {
      const random = new Random(i);
      const location = toPosition(crossing);
      const opening_hours = random.pick([{ open_now: true }, { open_now: false }, {}, undefined]);
      const vicinity = addressAt(location);
      return { geometry: { location }, name: random.pick(known), place_id: `place-${i}`, vicinity, opening_hours };
    });
    return { status: results.length ? 'OK' : 'ZERO_RESULTS', results };
  });

  web.get('/login/placeid/:id', ({ params }) => {
    const random = new Random(Number(params.id.split('-')[1]));
    return { status: 'OK', result: random.chance(0.8) ? { formatted_phone_number: `080 2${random.digits(7)}` } : {} };
  });
}
