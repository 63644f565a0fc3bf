import { isoDate, formatTimeOrDate } from '@app/services/dates';
import { hasValue } from '@app/services/missing-values';
import { LiveRecord } from '@app/services/live/live-record';
import { today } from '@app/services/today';
import type { TemperatureLimits } from './temperature-setup';

export type BarColour = 'green' | 'orange' | 'red' | 'gray';

/** These devices report their signal in steps of 6. */
const finelyMeasured = ['AIS1402A', 'AIS1401A'];

/** What is no number has no signal. */
const scaled = (strength: unknown, divisor: number) => Math.round(Number(strength) / divisor) || 0;

/** From 0 to 5, however a device measures its signal. Cold stores report it in steps of 25. */
export function signalLevel({ icon, model, gsmSignalStrength }: LiveRecord) {
  const strength = icon === 'REFRIGERATOR' ? scaled(gsmSignalStrength, 25) : gsmSignalStrength;
  const level = finelyMeasured.includes(model) ? scaled(strength, 6) : Math.trunc(Number(strength)) || 0;
  return Math.min(Math.max(level, 0), 5);
}

/** Five bars, of which as many are filled as the level says. */
export function signalBars(vehicle: LiveRecord): { x: number; color: BarColour }[] {
  const level = signalLevel(vehicle);
  const filled = level >= 3 ? 'green' : level === 2 ? 'orange' : 'red';
  return [0, 3, 6, 9, 12].map((x, i) => ({ x, color: i < level ? filled : 'gray' }));
}

/** The colour of a switch that devices report in several spellings; a missing one is grey. */
export function iconColor(value: unknown) {
  if (value === null || value === undefined) return '#838496';
  if (isOn(value)) return 'green';
  return ['OFF', '0', 'FALSE'].includes(String(value).toUpperCase()) ? 'red' : undefined;
}

export const isOn = (value: unknown) => ['ON', '1', 'TRUE'].includes(String(value).toUpperCase());

/** Within three degrees of a limit, on either side of it, is a warning. */
export function getTempStatusColor(reading: number, min: number, max: number) {
  if (Math.abs(reading - min) <= 3 || Math.abs(reading - max) <= 3) return 'orange';
  return reading < min || reading > max ? 'red' : 'green';
}

interface Temperature {
  degrees: number;
  value: string;
  /** None where nobody has set limits, or where they are not known. */
  color?: string;
}

/** Servers send 0 for a sensor that is not there; only the first one can mean it. */
export function temperatures(vehicle: LiveRecord, limits: (TemperatureLimits | undefined)[] = []): Temperature[] {
  if (vehicle.isTempSensor === false) return [];
  const { temprature1Val, temprature2Val } = vehicle;
  return [temprature1Val, Number(temprature2Val) ? temprature2Val : undefined]
    .map((reading, i) => ({ reading, degrees: Number(reading), limit: limits[i] }))
    .filter(({ reading }) => hasValue(reading))
    .map(({ reading, degrees, limit }) => ({
      degrees,
      value: `${reading} °C`,
      color: limit && getTempStatusColor(degrees, limit.min, limit.max),
    }));
}

/** Two digits each; the hour after midnight is the hour 00. */
export function dateTime(now: Date) {
  const two = (part: number) => String(part).padStart(2, '0');
  const hours = now.getHours();
  return `${isoDate(now)} ${two(hours > 12 ? hours - 12 : hours)}:${two(now.getMinutes())} ${hours < 12 ? 'am' : 'pm'}`;
}

/** A new device may have no status yet. */
export const statusWord = ({ status }: Partial<LiveRecord>) => status?.replaceAll('_', ' ') ?? '';

/** What a card shows, for those who hear it. */
export function spokenCard(vehicle: LiveRecord) {
  const seen = formatTimeOrDate(vehicle.lastUpdDate, today());
  return [vehicle.plateNo, statusWord(vehicle), `${vehicle.speed ?? '–'} km/h`, seen].join(', ');
}
