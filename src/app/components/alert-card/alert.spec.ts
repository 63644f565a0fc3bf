import { expect, it } from 'vitest';
import { Alert, getColourClass } from './alert';

it.each([
  ['ENGINESTATUS', 'ENGINESTATUS ON', 'engineon'],
  ['ENGINESTATUS', 'enginestatus on', 'engineoff'],
  ['ENGINESTATUS', '', 'engineoff'],
  ['TEMPRATURESENSOR2', '', 'temprature'],
  ['TEMPERATURESENSOR2', '', 'idle'],
  ['SOMETHING', '', 'idle'],
])('an alert of type %s with the details "%s" has the colour %s', (alertTypes, additionalInfo, colour) => {
  expect(getColourClass({ alertTypes, additionalInfo } as Alert)).toBe(colour);
});
