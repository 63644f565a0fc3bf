import { expect, it } from 'vitest';
import { LiveRecord } from '@app/services/live/live-record';
import { filterVehicles, parseVinsByManager } from './choices';

const fleet = [
  { vin: 'A', make: 'Teka', model: 'TK003', status: 'Idle' },
  { vin: 'B', make: 'Norvik', model: 'NV20', status: 'Stop' },
  { vin: 'C', make: 'Teka', model: 'TK005', status: 'Stop' },
  { vin: 'D', model: 'NV20', status: 'Running' },
] as LiveRecord[];

it.each([
  [{}, 'ABCD'],
  [{ status: ['Stop', 'Idle'] }, 'ABC'],
  [{ status: ['Stop'], make: ['Teka'] }, 'C'],
  [{ make: [''] }, 'D'],
  [{ manager: ['asha', 'ravi'], model: ['NV20'] }, 'BD'],
])('the filter %j finds the vehicles %s', (options, vins) => {
  const selectedOptions = { status: [], make: [], model: [], manager: [], ...options };
  const vehicles = filterVehicles(fleet, selectedOptions, { asha: ['A', 'B'], ravi: ['D'] });
  expect(vehicles.map(({ vin }) => vin).join('')).toBe(vins);
});

it.each([[['A', 'B']], ['A, B'], ['["A","B"]'], [[{ vin: 'A' }, { vin: 'B' }]]])(
  'reads %j as two vehicles',
  vehicles => {
    expect(parseVinsByManager({ asha: vehicles, ravi: null })).toEqual({ asha: ['A', 'B'], ravi: [] });
  },
);
