import { expect, it } from 'vitest';
import { findTemperatureLimits, parseSensorSetup } from './temperature-setup';

it.each([
  ['', ''],
  ['No Data', ''],
  [null, ''],
  ['0|TEMPERATURESENSOR1|', '0|TEMPERATURESENSOR1|'],
  ['Error', undefined],
  [{}, undefined],
])('temperature sensors: the response %j is the set-up %j', (response, setup) => {
  expect(parseSensorSetup(response)).toBe(setup);
});

it.each([
  ['', [undefined, undefined]],
  ['0|TEMPERATURESENSOR2|-25|-18.5|0|1|Ice|S1|,', [undefined, { min: -25, max: -18.5, hasDevice: true }]],
  [
    '0|TEMPERATURESENSOR1|0|8|0|1|Milk|S1|,0|TEMPERATURESENSOR3|1|2|0|1|Fruit|S2|,',
    [{ min: 0, max: 8, hasDevice: true }, undefined],
  ],
  // The first sensor is switched off, and the second has no limits.
  ['0|TEMPERATURESENSOR1|-20|40|0|0|Zone1||,0|TEMPERATURESENSOR2||null|0|1|Zone2|S2|,', [undefined, undefined]],
])('temperature sensors: the set-up "%s" has the limits %j', (setup, limits) => {
  expect(findTemperatureLimits(setup)).toEqual(limits);
});
