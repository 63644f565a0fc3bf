import { isoDate, formatTimeOrDate } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import { LiveRecord } from '@app/services/live/live-record';
import { today } from '@app/services/today';
import type { TemperatureLimits } from './temperature-setup';

export type BarColour = 'green' | 'orange' | 'red' | 'gray';

/** Models that report their signal strength in steps of 6. */
const modelsWithFineSignal = ['AIS1402A', 'AIS1401A'];

/** Returns 0 for values that are not numbers. */
const divideStrength = (strength: unknown, divisor: number) => Math.round(Number(strength) / divisor) || 0;

/** Returns the signal level from 0 to 5, whatever scale the device uses. */
export function signalLevel({ icon, model, gsmSignalStrength }: LiveRecord) {
  // Refrigerated assets report the strength in steps of 25.
  const strength = icon === 'REFRIGERATOR' ? divideStrength(gsmSignalStrength, 25) : gsmSignalStrength;
  const hasFineSignal = modelsWithFineSignal.includes(model);
  const level = hasFineSignal ? divideStrength(strength, 6) : Math.trunc(Number(strength)) || 0;
  return Math.min(Math.max(level, 0), 5);
}

/** Returns the five bars of the signal icon. As many bars as the signal level have a colour, the others are grey. */
export function signalBars(vehicle: LiveRecord): { x: number; color: BarColour }[] {
  const level = signalLevel(vehicle);
  const levelColours: BarColour[] = ['gray', 'red', 'orange', 'green', 'green', 'green'];
  return [0, 3, 6, 9, 12].map((x, i) => ({ x, color: i < level ? levelColours[level] : 'gray' }));
}

/** Returns the colour of an on/off reading: grey if it is missing, `undefined` if it is neither on nor off. */
export function iconColor(value: unknown) {
  if (value === null || value === undefined) return '#838496';
  if (isOn(value)) return 'green';
  const isOff = ['OFF', '0', 'FALSE'].includes(String(value).toUpperCase());
  return isOff ? 'red' : undefined;
}

/** Whether a reading means "on". Devices send it as a word, a number or a boolean. */
export const isOn = (value: unknown) => ['ON', '1', 'TRUE'].includes(String(value).toUpperCase());

/** Returns the colour of a temperature: orange within three degrees of a limit, inside or outside. */
export function getTempStatusColor(reading: number, min: number, max: number) {
  if (Math.abs(reading - min) <= 3 || Math.abs(reading - max) <= 3) return 'orange';
  return reading < min || reading > max ? 'red' : 'green';
}

interface Temperature {
  degrees: number;
  /** Text with the unit. */
  value: string;
  /** `undefined` if the sensor has no limits, or if they have not been loaded. */
  color?: string;
}

/** Returns the temperatures of the vehicle's two live sensors, without missing ones. */
export function temperatures(vehicle: LiveRecord, limits: (TemperatureLimits | undefined)[] = []): Temperature[] {
  if (vehicle.isTempSensor === false) return [];
  const { temprature1Val, temprature2Val } = vehicle;
  // Servers send 0 for a missing second sensor. Only for the first sensor, 0 is a temperature.
  const secondReading = Number(temprature2Val) ? temprature2Val : undefined;
  return [temprature1Val, secondReading]
    .map((reading, i) => ({ reading, degrees: Number(reading), limit: limits[i] }))
    .filter(({ reading }) => hasValue(reading))
    .map(({ reading, degrees, limit }) => ({
      degrees,
      value: `${reading} °C`,
      color: limit && getTempStatusColor(degrees, limit.min, limit.max),
    }));
}

/** Formats a time as "yyyy-MM-dd hh:mm am" or "pm". Midnight is "00:00 am", noon "12:00 pm". */
export function dateTime(date: Date) {
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  const hours = date.getHours();
  const time = `${twoDigits(hours > 12 ? hours - 12 : hours)}:${twoDigits(date.getMinutes())}`;
  return `${isoDate(date)} ${time} ${hours < 12 ? 'am' : 'pm'}`;
}

/** Returns the status as text; '' for a new device without a status. */
export const statusWord = ({ status }: Partial<LiveRecord>) => status?.replaceAll('_', ' ') ?? '';

/** Returns the content of a vehicle's card as a label for screen readers. */
export function spokenCard(vehicle: LiveRecord) {
  const lastUpdate = formatTimeOrDate(vehicle.lastUpdDate, today());
  return [vehicle.plateNo, statusWord(vehicle), `${vehicle.speed ?? '–'} km/h`, lastUpdate].join(', ');
}
