import { expect, it } from 'vitest';
import { findInvalidValue, toAlertSettings } from './alert-switches';

it('alert settings are parsed from types in any case and from values with fractions or units', () => {
  const settings = toAlertSettings([
    { alertType: 'overspeed', status: 0, alertRange: 80.9, refInterval: null },
    { alertType: 'STOP', status: '1', refInterval: '15.0' },
    { alertType: 'IDLE', status: 0, refInterval: '20#Minutes' },
    { alertType: 'Sos', status: 1, refInterval: 5 },
    { alertType: 'UNHEARDOF', status: 1 },
  ]);

  expect(settings['OVERSPEED']).toEqual({ on: false, limit: '80', interval: '' });
  expect(settings['STOP']).toEqual({ on: true, limit: '', interval: '15' });
  expect(settings['IDLE']).toEqual({ on: false, limit: '', interval: '20' });
  expect(settings['SOS']).toEqual({ on: true, limit: '', interval: '5' });
  expect(Object.keys(settings)).toHaveLength(19);
});

it.each([
  [true, '80', '', undefined],
  [true, '', '5', 'limit'],
  [true, '0', '5', 'limit'],
  [true, '80', 'ten', 'interval'],
  [false, '', '', undefined],
  [false, '80 km', '', 'limit'],
])('an alert with on: %s, limit "%s" and interval "%s" has the invalid value: %s', (on, limit, interval, expected) => {
  expect(findInvalidValue({ requiredValue: 'limit' }, { on, limit, interval })).toBe(expected);
});
