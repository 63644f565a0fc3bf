import { expect, it } from 'vitest';
import type { LiveRecord } from '@app/services/live/live-record';
import { getInputIcons, toStatusIcon } from './status-icons';

it.each([
  ['ON', 'On'],
  [true, 'On'],
  ['true', 'On'],
  [0, 'On'],
  [12, 'On'],
  ['0', 'On'],
  ['OFF', 'Off'],
  [false, 'Off'],
  ['false', 'Off'],
  ['1', 'Off'],
  [null, ''],
  [undefined, ''],
])('live tracking: the reading %s has the icon "battery%s"', (value, suffix) => {
  expect(toStatusIcon('Battery', 'battery', value).picture).toBe(`assets/vtstrackhisIcon/battery${suffix}.svg`);
});

it('live tracking: a sensor is read from the digital input that it is connected to', () => {
  const vehicle = { digitalInput1: 'OFF', digitalInput3: 'ON' } as LiveRecord;
  const inputs = [
    { io: '3', ioname: 'AirConditioner' },
    { io: '1', ioname: 'Door Sensor' },
    { io: '3', ioname: 'Door Sensor' },
    { io: '5', ioname: 'Seat Belt' },
  ];
  const pictures = getInputIcons(vehicle, inputs).map(({ picture }) => picture.split('/').at(-1));
  expect(pictures).toEqual(['acSensorOn.svg', 'doorSensorOn.svg', 'seatBelt.svg']);
});
