import { expect, it } from 'vitest';
import { LiveRecord } from '@app/services/live/live-record';
import { dateTime, getTempStatusColor, iconColor, signalBars, getTemperatures } from './vehicle-readings';
import { formatTimeOrDate } from '@app/services/dates';

it.each([
  [7, {}, 'green green green green green'],
  [3, {}, 'green green green gray gray'],
  [2, {}, 'orange orange gray gray gray'],
  ['1', {}, 'red gray gray gray gray'],
  [0, {}, 'gray gray gray gray gray'],
  ['abc', {}, 'gray gray gray gray gray'],
  [undefined, {}, 'gray gray gray gray gray'],
  [100, { icon: 'REFRIGERATOR' }, 'green green green green gray'],
  [12, { icon: 'REFRIGERATOR' }, 'gray gray gray gray gray'],
  [12.5, { icon: 'REFRIGERATOR' }, 'red gray gray gray gray'],
  ['none', { icon: 'REFRIGERATOR' }, 'gray gray gray gray gray'],
  [31, { model: 'AIS1401A' }, 'green green green green green'],
  [9, { model: 'AIS1402A' }, 'orange orange gray gray gray'],
])('vehicle card: the signal %s of %j is drawn as %s', (gsmSignalStrength, vehicle, colours) => {
  expect(
    signalBars({ ...vehicle, gsmSignalStrength } as LiveRecord)
      .map(({ color }) => color)
      .join(' '),
  ).toBe(colours);
});

it.each([
  [42, 'orange'],
  [44, 'red'],
  [38, 'orange'],
  [-17, 'orange'],
  [-16, 'green'],
  [-24, 'red'],
  [NaN, 'green'],
])('vehicle card: %d °C with the limits -20 and 40 is %s', (reading, colour) => {
  expect(getTempStatusColor(reading, -20, 40)).toBe(colour);
});

it.each([
  [{ isTempSensor: true, temprature1Val: 0, temprature2Val: '0' }, ['0 °C']],
  [{ temprature1Val: '', temprature2Val: -18 }, ['-18 °C']],
  [{ isTempSensor: false, temprature1Val: 0, temprature2Val: 0 }, []],
])('vehicle card: %j has the temperatures %j', (readings, shown) => {
  expect(getTemperatures(readings as LiveRecord).map(({ value }) => value)).toEqual(shown);
});

it('vehicle card: a temperature has a colour only if its own sensor has limits', () => {
  const colours = (vehicle: Partial<LiveRecord>, hasDevice = true) =>
    getTemperatures(vehicle as LiveRecord, [undefined, { min: -25, max: -18, hasDevice }]).map(({ color }) => color);
  expect(colours({ temprature1Val: 50, temprature2Val: -10 })).toEqual([undefined, 'red']);
  expect(colours({ temprature1Val: '', temprature2Val: '-21.5' })).toEqual(['green']);
  // For the second sensor, a temperature of 0 is only shown if the vehicle actually has that sensor.
  expect(colours({ temprature1Val: '', temprature2Val: 0 })).toEqual(['red']);
  expect(colours({ temprature1Val: 4, temprature2Val: 0 }, false)).toEqual([undefined]);
});

it.each([
  ['On', 'green'],
  [true, 'green'],
  ['0', 'red'],
  [null, '#838496'],
  ['LOW', undefined],
])('vehicle card: a switch that reports %s has the colour %s', (value, colour) => {
  expect(iconColor(value)).toBe(colour);
});

it.each([
  ['00:05', '00:05 am'],
  ['12:30', '12:30 pm'],
  ['13:07', '01:07 pm'],
])('vehicle card: %s is shown as %s', (time, text) => {
  expect(dateTime(new Date(`2026-02-03T${time}`))).toBe(`2026-02-03 ${text}`);
});

it.each([
  ['2026-02-03 09:05:07', '09:05'],
  ['2026-01-30 09:05:07', 'Jan 30'],
  ['yesterday', 'yesterday'],
  [undefined, ''],
])('vehicle card: the time %s is shortened to "%s"', (stamp, text) => {
  expect(formatTimeOrDate(stamp, '2026-02-03')).toBe(text);
});
