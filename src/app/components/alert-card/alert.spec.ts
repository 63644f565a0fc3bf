import { expect, it } from 'vitest';
import { Alert, colourClass } from './alert';

it.each([
  ['ENGINESTATUS', 'ENGINESTATUS ON', 'engineon'],
  ['ENGINESTATUS', 'enginestatus on', 'engineoff'],
  ['ENGINESTATUS', '', 'engineoff'],
  ['TEMPRATURESENSOR2', '', 'temprature'],
  ['TEMPERATURESENSOR2', '', 'idle'],
  ['SOMETHING', '', 'idle'],
])('gives %s with "%s" the colour %s', (alertTypes, additionalInfo, colour) => {
  expect(colourClass({ alertTypes, additionalInfo } as Alert)).toBe(colour);
});
