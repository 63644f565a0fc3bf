import { expect, it } from 'vitest';
import { readAlertConfig } from './alert-switches';

it('reads what the server has configured, in any case and with fractions', () => {
  const settings = readAlertConfig([
    { alertType: 'overspeed', status: 0, alertRange: 80.9, refInterval: null },
    { alertType: 'STOP', status: '1', refInterval: '15.0' },
    { alertType: 'IDLE', status: 0, refInterval: 20 },
    { alertType: 'Sos', status: 1, refInterval: 5 },
    { alertType: 'UNHEARDOF', status: 1 },
  ]);

  expect(settings['OVERSPEED']).toEqual({ on: false, limit: '80', interval: '' });
  expect(settings['STOP']).toEqual({ on: true, limit: '', interval: '15' });
  expect(settings['IDLE']).toEqual({ on: false, limit: '', interval: '' });
  expect(settings['SOS']).toEqual({ on: true, limit: '', interval: '' });
  expect(Object.keys(settings)).toHaveLength(19);
});
