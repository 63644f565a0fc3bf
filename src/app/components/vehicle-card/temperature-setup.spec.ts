import { expect, it } from 'vitest';
import { findTemperatureLimits, readSetup } from './temperature-setup';

it.each([
  ['', ''],
  ['No Data', ''],
  [null, ''],
  ['0|TEMPERATURESENSOR1|', '0|TEMPERATURESENSOR1|'],
  ['Error', undefined],
  [{}, undefined],
])('takes the answer %j for the set-up %j', (answer, setup) => {
  expect(readSetup(answer)).toBe(setup);
});

it.each([
  ['', [undefined, undefined]],
  ['0|TEMPERATURESENSOR2|-25|-18.5|0|1|Ice|S1|,', [undefined, { min: -25, max: -18.5 }]],
  ['0|TEMPERATURESENSOR1|0|8|0|1|Milk|S1|,0|TEMPERATURESENSOR3|1|2|0|1|Fruit|S2|,', [{ min: 0, max: 8 }, undefined]],
  // One that is switched off, and one without limits.
  ['0|TEMPERATURESENSOR1|-20|40|0|0|Zone1||,0|TEMPERATURESENSOR2||null|0|1|Zone2|S2|,', [undefined, undefined]],
])('finds in the set-up "%s" the limits %j', (setup, limits) => {
  expect(findTemperatureLimits(setup)).toEqual(limits);
});
