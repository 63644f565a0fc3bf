import { toIsoDate, formatTimeOrDate } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import { LiveRecord } from '@app/services/live/live-record';
import { today } from '@app/services/today';
import type { TemperatureLimits } from './temperature-setup';

export type BarColour = 'green' | 'orange' | 'red' | 'gray';

/** How much signal strength makes up one level, for devices that report the strength instead of the level. */
const signalStep = { refrigeratedAssets: 25, fineSignal: 6 };
const modelsWithFineSignal = ['AIS1402A', 'AIS1401A'];

const maxSignalLevel = 5;

/** Returns the signal level from 0 to 5, whatever scale the device uses. */
export function getSignalLevel({ icon, model, gsmSignalStrength }: LiveRecord) {
  let level = Number(gsmSignalStrength) || 0;
  if (icon === 'REFRIGERATOR') level = Math.round(level / signalStep.refrigeratedAssets);
  if (modelsWithFineSignal.includes(model)) level = Math.round(level / signalStep.fineSignal);
  return Math.min(Math.max(Math.trunc(level), 0), maxSignalLevel);
}

/** Returns the five bars of the signal icon: one coloured bar per signal level, and grey ones for the rest. */
export function signalBars(vehicle: LiveRecord): { x: number; color: BarColour }[] {
  const level = getSignalLevel(vehicle);
  const colourByLevel: BarColour[] = ['gray', 'red', 'orange', 'green', 'green', 'green'];
  const barPositions = [0, 3, 6, 9, 12];
  return barPositions.map((x, i) => ({ x, color: i < level ? colourByLevel[level] : 'gray' }));
}

const greyForMissingReading = '#838496';

/** Returns the colour of an on/off reading: grey if it is missing, `undefined` if it is neither on nor off. */
export function iconColor(reading: unknown) {
  if (reading === null || reading === undefined) return greyForMissingReading;
  if (isOn(reading)) return 'green';
  if (isOff(reading)) return 'red';
  return undefined;
}

/** Whether a reading means "on". Devices send it as a word, a number or a boolean. */
export const isOn = (reading: unknown) => ['ON', '1', 'TRUE'].includes(String(reading).toUpperCase());
const isOff = (reading: unknown) => ['OFF', '0', 'FALSE'].includes(String(reading).toUpperCase());

/** Temperatures within this many degrees of a limit are orange, even if they are already past it. */
const warningDegrees = 3;

export function getTempStatusColor(degrees: number, min: number, max: number) {
  const isNearLimit = Math.abs(degrees - min) <= warningDegrees || Math.abs(degrees - max) <= warningDegrees;
  if (isNearLimit) return 'orange';
  const isOutsideLimits = degrees < min || degrees > max;
  return isOutsideLimits ? 'red' : 'green';
}

interface Temperature {
  degrees: number;
  /** Formatted for display, e.g. "4 °C". */
  value: string;
  /** `undefined` if we have no limits for the sensor, for example because they haven't loaded yet. */
  color?: string;
}

/** Servers also send 0 if there is no second sensor, so we ignore a 0 unless we know that the vehicle has one. */
const omitZeroOfMissingSensor = (reading: LiveRecord['temprature2Val'], hasDevice = false) =>
  Number(reading) || hasDevice ? reading : undefined;

/** Returns the temperatures from the vehicle's live data, at most two. Missing readings are left out. */
export function getTemperatures(
  vehicle: LiveRecord,
  [firstLimits, secondLimits]: (TemperatureLimits | undefined)[] = [],
): Temperature[] {
  if (vehicle.isTempSensor === false) return [];
  const sensors = [
    { reading: vehicle.temprature1Val, limits: firstLimits },
    { reading: omitZeroOfMissingSensor(vehicle.temprature2Val, secondLimits?.hasDevice), limits: secondLimits },
  ];
  return sensors
    .filter(({ reading }) => hasValue(reading))
    .map(({ reading, limits }) => {
      const degrees = Number(reading);
      const color = limits && getTempStatusColor(degrees, limits.min, limits.max);
      return { degrees, value: `${reading} °C`, color };
    });
}

/** Formats a date and time as "2026-02-03 01:07 pm". Midnight is "00:00 am", and noon is "12:00 pm". */
export function dateTime(date: Date) {
  const padToTwoDigits = (value: number) => String(value).padStart(2, '0');
  const hours = date.getHours();
  const hoursOnClock = hours > 12 ? hours - 12 : hours;
  const time = `${padToTwoDigits(hoursOnClock)}:${padToTwoDigits(date.getMinutes())}`;
  return `${toIsoDate(date)} ${time} ${hours < 12 ? 'am' : 'pm'}`;
}

/**
 * Formats the status for display, e.g. "Yet to transmit". Returns '' if there is no status, which may happen with new
 * devices.
 */
export const formatStatus = ({ status }: Partial<LiveRecord>) => status?.replaceAll('_', ' ') ?? '';

/** Sums up a vehicle's card in a label for screen readers. */
export function buildCardLabel(vehicle: LiveRecord) {
  const lastUpdate = formatTimeOrDate(vehicle.lastUpdDate, today());
  return [vehicle.plateNo, formatStatus(vehicle), `${vehicle.speed ?? '–'} km/h`, lastUpdate].join(', ');
}
