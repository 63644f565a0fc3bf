/**
 * Simulates alerts, door openings, power failures and temperatures. They're derived from the vehicle, the time and the
 * driving history, so a past day always looks the same. Alerts about power cuts, high temperatures and doors left open
 * match the reports.
 */
import type { Alert } from '@app/components/alert-card/alert';
import { Random } from '../city/random.ts';
import { speedLimit } from '../city/traffic.ts';
import { formatDateTime, startOfDay, startOfNextDay } from '../dates.ts';
import type { Vehicle } from '../world.ts';
import { listActivities } from './driving.ts';
import { createSeed, type Activity } from './simulated-days.ts';

const minute = 60_000;
const hour = 60 * minute;

interface Day {
  vehicle: Vehicle;
  midnight: number;
  activities: Activity[];
}

interface Incident {
  begin: number;
  end: number;
}

interface AlertIncident extends Incident, Pick<Alert, 'alertTypes' | 'description' | 'additionalInfo'> {}

export const getOperatorName = ({ operator }: Vehicle) => operator?.name ?? '';

export const listDoorOpenings = (vehicle: Vehicle, from: number, to: number) =>
  listIncidents(vehicle, from, to, findDoorOpenings);

export const listPowerFailures = (vehicle: Vehicle, from: number, to: number) =>
  listIncidents(vehicle, from, to, findPowerFailures);

/** Returns a vehicle's alerts between two times, oldest first. */
export function listAlerts(vehicle: Vehicle, from: number, to: number): Alert[] {
  const alerts = listIncidents(vehicle, from, to, findAlerts).sort((a, b) => a.begin - b.begin);
  return alerts.map(({ begin, alertTypes, description, additionalInfo }) => ({
    plateNo: vehicle.record.plateNo,
    timeStamp: formatDateTime(new Date(begin)),
    operatorName: getOperatorName(vehicle),
    alertTypes,
    description,
    additionalInfo,
  }));
}

/** Maximum temperatures in °C for the chilled and the frozen zone of a refrigerated vehicle. */
const maxTemperatures = [8, -16];

/** Returns the temperatures of both zones in °C. They occasionally rise slightly above the maximum. */
export function getTemperaturesAt(vehicle: Vehicle, time: number) {
  /** Returns a value between -1 and 1 that rises and falls over time. The higher `hours` is, the slower it changes. */
  const calculateWave = (hours: number) => Math.sin(time / hours / hour + createSeed(vehicle));
  const chilledZone = 5 + 2 * calculateWave(0.7) + 1.8 * calculateWave(3.1);
  const frozenZone = -19 + 2 * calculateWave(0.9) + 1.8 * calculateWave(4.3);
  return [chilledZone, frozenZone].map(Math.round);
}

/**
 * Returns the incidents that began between two times. Ignores the future and any time before the device was installed.
 */
function listIncidents<T extends Incident>(
  vehicle: Vehicle,
  earliest: number,
  latest: number,
  findIncidents: (day: Day) => T[],
) {
  const from = Math.max(earliest, Date.parse(vehicle.installedAt));
  const to = Math.min(latest, Date.now());
  const incidents: T[] = [];
  for (let midnight = startOfDay(from); midnight < to; midnight = startOfNextDay(midnight)) {
    // Always look at whole days. Otherwise, the same day could have different incidents depending on the requested
    // period.
    const activities = listActivities(vehicle, midnight, startOfNextDay(midnight));
    if (activities.length) incidents.push(...findIncidents({ vehicle, midnight, activities }));
  }
  return incidents
    .filter(({ begin }) => begin >= from && begin < to)
    .map(incident => ({ ...incident, end: Math.min(incident.end, Date.now()) }));
}

/**
 * Gives each kind of incident its own random numbers, so that changing one kind doesn't affect the others. Only the
 * length of `kind` goes into the seed, so no two kinds may have names of the same length.
 */
const createRandom = ({ vehicle, midnight }: Day, kind: string) =>
  new Random(createSeed(vehicle) * kind.length + midnight / minute);

/** Doors only open during stops of less than three hours, so usually not while the vehicle is parked overnight. */
function findDoorOpenings(day: Day) {
  const random = createRandom(day, 'doors');
  const shortStops = day.activities.filter(({ status, begin, end }) => status === 'Stop' && end - begin < 3 * hour);
  return shortStops
    .filter(() => random.chance(0.6))
    .map(({ begin, end }) => ({ begin, end: begin + Math.min(end - begin, random.between(1, 14) * minute) }));
}

function findPowerFailures(day: Day) {
  const random = createRandom(day, 'power cuts');
  if (!random.chance(0.06)) return [];
  const begin = day.midnight + random.between(1, 20) * hour;
  return [{ begin, end: begin + random.between(5, 90) * minute }];
}

function findAlerts(day: Day): AlertIncident[] {
  const { vehicle, midnight, activities } = day;
  const longDoorOpenings = findDoorOpenings(day).filter(({ begin, end }) => end - begin > 10 * minute);
  const reportsWakingUp = createSeed(vehicle) % 10 === 0;
  return [
    ...activities.flatMap((activity, i) => findActivityAlerts(vehicle, activity, activities[i - 1])),
    ...longDoorOpenings.map(({ begin }) => createAlert(begin + 10 * minute, 'DOOROPEN', 'Door open for 10 minutes')),
    ...findPowerFailures(day).map(({ begin }) => createAlert(begin, 'POWERCUT', 'The main power was cut')),
    ...findTemperatureAlerts(day),
    ...findRareAlerts(day),
    ...(reportsWakingUp ? [createAlert(midnight, 'WOKEUP', 'The device woke up')] : []),
  ];
}

const createAlert = (time: number, alertTypes: string, description: string, additionalInfo = ''): AlertIncident => ({
  begin: time,
  end: time,
  alertTypes,
  description,
  additionalInfo,
});

/** Returns the alerts triggered by an activity. `previous` is `undefined` for the first activity of a day. */
function findActivityAlerts(vehicle: Vehicle, { status, begin, end, speed }: Activity, previous?: Activity) {
  const alerts: AlertIncident[] = [];
  const hasLasted = (duration: number) => end - begin >= duration;
  if (status === 'Overspeed')
    alerts.push(createAlert(begin, 'OVERSPEED', `Overspeed: ${speed} km/h where ${speedLimit} km/h are allowed`));
  if (status === 'Idle' && hasLasted(15 * minute))
    alerts.push(createAlert(begin + 15 * minute, 'IDLE', 'Idling for 15 minutes'));
  if (status === 'Towed') alerts.push(createAlert(begin, 'TOWED', 'Being towed'));

  // The first activity usually began the day before, so leave the alerts below to that day.
  const isFirstOfDay = !previous;
  if (isFirstOfDay) return alerts;
  if (status === 'Stop' && hasLasted(2 * hour))
    alerts.push(createAlert(begin + 2 * hour, 'STOP', 'Stopped for 2 hours'));
  if (status === 'No Transmission' && hasLasted(6 * hour))
    alerts.push(createAlert(begin + 6 * hour, 'NOTRANSMISSION', 'Nothing received for 6 hours'));

  // Engine alerts are so frequent that only some vehicles have them switched on.
  const hasEngineAlerts = createSeed(vehicle) % 5 === 0;
  const isEngineOff = status === 'Stop';
  const wasEngineOff = previous.status === 'Stop';
  if (hasEngineAlerts && isEngineOff && !wasEngineOff)
    alerts.push(createAlert(begin, 'ENGINESTATUS', 'Engine switched off', 'ENGINESTATUS OFF'));
  if (hasEngineAlerts && !isEngineOff && wasEngineOff)
    alerts.push(createAlert(begin, 'ENGINESTATUS', 'Engine switched on', 'ENGINESTATUS ON'));
  return alerts;
}

function findTemperatureAlerts({ vehicle, midnight }: Day) {
  const alerts: AlertIncident[] = [];
  if (!vehicle.record.isTempSensor) return alerts;
  const hours = Array.from({ length: 24 }, (_, i) => midnight + i * hour);
  for (const time of hours) {
    for (const [i, temperature] of getTemperaturesAt(vehicle, time).entries()) {
      const maximum = maxTemperatures[i];
      if (temperature <= maximum) continue;
      const zone = i + 1;
      const description = `Zone${zone}: ${temperature} °C, above the maximum of ${maximum} °C`;
      alerts.push(createAlert(time, `TEMPERATURESENSOR${zone}`, description));
    }
  }
  return alerts;
}

/** `probability` is the chance that a vehicle has this alert on a given day. */
const rareAlerts = [
  { type: 'ACSTATUS', text: 'Air conditioner switched off', probability: 0.2 },
  { type: 'MOVEMENT', text: 'Moved with the engine off', probability: 0.03 },
  { type: 'EVENTALERT', text: 'Door sensor: open', probability: 0.1 },
  { type: 'EVENTALERT1', text: 'Seat belt: not fastened', probability: 0.1 },
  { type: 'SOS', text: 'The SOS button was pressed', probability: 0.03 },
];

function findRareAlerts(day: Day) {
  const random = createRandom(day, 'alerts');
  return rareAlerts
    .filter(({ probability }) => random.chance(probability))
    .map(({ type, text }) => createAlert(day.midnight + random.between(0, 24) * hour, type, text));
}
