import type { Alert } from '@app/components/alert-card/alert';
import { Random } from '../city/random.ts';
import { speedLimit } from '../city/traffic.ts';
import { formatDateTime, startOfDay } from '../dates.ts';
import type { Vehicle } from '../world.ts';
import { seedOf, listActivities, type Activity } from './driving.ts';

/** What happened to vehicles on the days that they drove. All of these read off the same days. */

interface Span {
  begin: number;
  end: number;
}

/** When a door stood open: now and then where the vehicle stops for a while, but not at night. */
export const listDoorOpenings = (vehicle: Vehicle, from: number, to: number) => daily(vehicle, from, to, openings);

export const listPowerFailures = (vehicle: Vehicle, from: number, to: number) => daily(vehicle, from, to, failures);

/** °C in the two zones of a cooled vehicle, which may rise to 8 and to -16. */
export function temperaturesAt(vehicle: Vehicle, time: number) {
  const wave = (hours: number) => Math.sin(time / hours / hour + seedOf(vehicle));
  return [5 + 2 * wave(0.7) + 1.8 * wave(3.1), -19 + 2 * wave(0.9) + 1.8 * wave(4.3)].map(Math.round);
}

/** Who drives it, where that is known. */
export const operatorNameOf = ({ operator }: Vehicle) => operator?.name ?? '';

/** In the order of time. */
export function listAlerts(vehicle: Vehicle, from: number, to: number): Alert[] {
  const operatorName = operatorNameOf(vehicle);
  return daily(vehicle, from, to, day => {
    const random = chanceOf(day, 'alerts');
    return [
      ...day.stretches.flatMap((stretch, i) => alertsOf(vehicle, stretch, day.stretches[i - 1])),
      ...openings(day)
        .filter(({ begin, end }) => end - begin > 10 * minute)
        .map(({ begin }) => at(begin + 10 * minute, 'DOOROPEN', 'Door open for 10 minutes')),
      ...failures(day).map(({ begin }) => at(begin, 'POWERCUT', 'The main power was cut')),
      ...tooWarm(day),
      ...rarities
        .filter(({ chance }) => random.chance(chance))
        .map(({ type, text }) => at(day.midnight + random.between(0, 24) * hour, type, text)),
      ...(seedOf(vehicle) % 10 === 0 ? [at(day.midnight, 'WOKEUP', 'The device woke up')] : []),
    ];
  })
    .sort((a, b) => a.begin - b.begin)
    .map(({ begin, end: _, ...alert }) => ({
      plateNo: vehicle.record.plateNo,
      timeStamp: formatDateTime(new Date(begin)),
      operatorName,
      ...alert,
    }));
}

const minute = 60_000;
const hour = 60 * minute;

const at = (time: number, alertTypes: string, description: string, additionalInfo = '') => ({
  begin: time,
  end: time,
  alertTypes,
  description,
  additionalInfo,
});

const rarities = [
  { type: 'ACSTATUS', text: 'Air conditioner switched off', chance: 0.2 },
  { type: 'MOVEMENT', text: 'Moved with the engine off', chance: 0.03 },
  { type: 'EVENTALERT', text: 'Door sensor: open', chance: 0.1 },
  { type: 'EVENTALERT1', text: 'Seat belt: not fastened', chance: 0.1 },
  { type: 'SOS', text: 'The SOS button was pressed', chance: 0.03 },
];

function alertsOf(vehicle: Vehicle, { status, begin, end, speed }: Activity, before?: Activity) {
  const lasts = (time: number) => end - begin >= time;
  const list = [];
  if (status === 'Overspeed')
    list.push(at(begin, 'OVERSPEED', `Overspeed: ${speed} km/h where ${speedLimit} km/h are allowed`));
  if (status === 'Idle' && lasts(15 * minute)) list.push(at(begin + 15 * minute, 'IDLE', 'Idling for 15 minutes'));
  if (status === 'Stop' && before && lasts(2 * hour)) list.push(at(begin + 2 * hour, 'STOP', 'Stopped for 2 hours'));
  if (status === 'Towed') list.push(at(begin, 'TOWED', 'Being towed'));
  if (status === 'No Transmission' && before && lasts(6 * hour))
    list.push(at(begin + 6 * hour, 'NOTRANSMISSION', 'Nothing received for 6 hours'));
  // Not everybody wants to hear of every start.
  if (before && seedOf(vehicle) % 5 === 0 && (status === 'Stop') !== (before.status === 'Stop'))
    list.push(
      status === 'Stop'
        ? at(begin, 'ENGINESTATUS', 'Engine switched off', 'ENGINESTATUS OFF')
        : at(begin, 'ENGINESTATUS', 'Engine switched on', 'ENGINESTATUS ON'),
    );
  return list;
}

interface Day {
  vehicle: Vehicle;
  midnight: number;
  stretches: Activity[];
}

const chanceOf = ({ vehicle, midnight }: Day, matter: string) =>
  new Random(seedOf(vehicle) * matter.length + midnight / minute);

function openings(day: Day) {
  const random = chanceOf(day, 'doors');
  return day.stretches
    .filter(({ status, begin, end }) => status === 'Stop' && end - begin < 3 * hour)
    .filter(() => random.chance(0.6))
    .map(({ begin, end }) => ({ begin, end: begin + Math.min(end - begin, random.between(1, 14) * minute) }));
}

function failures(day: Day) {
  const random = chanceOf(day, 'power cuts');
  if (!random.chance(0.06)) return [];
  const begin = day.midnight + random.between(1, 20) * hour;
  return [{ begin, end: begin + random.between(5, 90) * minute }];
}

function tooWarm({ vehicle, midnight }: Day) {
  if (!vehicle.record.isTempSensor) return [];
  const hours = Array.from({ length: 24 }, (_, i) => midnight + i * hour);
  return hours.flatMap(time => {
    const [first, second] = temperaturesAt(vehicle, time);
    return [
      ...(first > 8 ? [at(time, 'TEMPERATURESENSOR1', `Zone1: ${first} °C, above the maximum of 8 °C`)] : []),
      ...(second > -16 ? [at(time, 'TEMPERATURESENSOR2', `Zone2: ${second} °C, above the maximum of -16 °C`)] : []),
    ];
  });
}

/** What happens in each day's own way, as far as it lies between the two times. */
function daily<T extends Span>(vehicle: Vehicle, after: number, to: number, create: (day: Day) => T[]) {
  const from = Math.max(after, Date.parse(vehicle.installedAt));
  const until = Math.min(to, Date.now());
  const list: T[] = [];
  for (let midnight = startOfDay(from); midnight < until; midnight = startOfDay(midnight, 1)) {
    const done = listActivities(vehicle, midnight, startOfDay(midnight, 1));
    if (done.length) list.push(...create({ vehicle, midnight, stretches: done }));
  }
  return list
    .filter(({ begin }) => begin >= from && begin < until)
    .map(each => ({ ...each, end: Math.min(each.end, Date.now()) }));
}
