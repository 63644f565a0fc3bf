import type { Alert } from '../../src/app/components/alert-card/alert.ts';
import { Random } from '../city/random.ts';
import type { Routes } from '../routes.ts';
import { daysBetween, stamp } from '../stamp.ts';
import type { Vehicle, World } from '../world.ts';

/** Type → description and further detail. */
const kinds: [type: string, description: string, additionalInfo?: string][] = [
  ['OVERSPEED', 'Overspeed: 92 km/h where 80 km/h are allowed'],
  ['ENGINESTATUS', 'Engine switched on', 'ENGINESTATUS ON'],
  ['ENGINESTATUS', 'Engine switched off', 'ENGINESTATUS OFF'],
  ['ACSTATUS', 'Air conditioner switched off'],
  ['IDLE', 'Idling for 15 minutes'],
  ['POWERCUT', 'The main power was cut'],
  ['WOKEUP', 'The device woke up'],
  ['STOP', 'Stopped for 2 hours'],
  ['MOVEMENT', 'Moved with the engine off'],
  ['NOTRANSMISSION', 'Nothing received for 6 hours'],
  ['NOOPTIME', 'Not in use for 3 days'],
  ['TOWED', 'Being towed'],
  ['EVENTALERT', 'Door sensor: open'],
  ['EVENTALERT1', 'Seat belt: not fastened'],
  ['DOOROPEN', 'Door open for 10 minutes'],
  ['TEMPERATURESENSOR1', 'Zone1: 9 °C, above the maximum of 8 °C'],
  ['TEMPERATURESENSOR2', 'Zone2: -14 °C, above the maximum of -18 °C'],
  ['SOS', 'The SOS button was pressed'],
];

/** 95 a day for the largest of the usual fleets. */
const alertsPerVehicle = 2.375;

/** What happened to the vehicles day by day. Days go by the UTC date. */
export function alerts({ web }: Routes, world: World) {
  const days = new Map<string, Alert[]>();

  const alertsOf = (vehicles: Vehicle[], day: string) => {
    const key = `${vehicles[0]?.record.vin} ${vehicles.length} ${day}`;
    if (!days.has(key)) days.set(key, createAlerts(vehicles, new Date(day)));
    return days.get(key)!;
  };

  web.post('/alert/mobileAlert', ({ body: { vin, userId, toDate } }) => {
    const fleet = world.fleetOfUser(userId);
    const plateNo = world.vehicle(vin)?.record.plateNo;
    return alertsOf(fleet, toDate).filter(alert => vin === 'All' || alert.plateNo === plateNo);
  });

  web.get('/alert/alertcounts', ({ query: { userId, fromDate, toDate } }) => {
    const counts: Record<string, number> = {};
    for (const day of daysBetween(fromDate, toDate)) {
      for (const { alertTypes } of alertsOf(world.fleetOfUser(userId), day)) {
        counts[alertTypes] = (counts[alertTypes] ?? 0) + 1;
      }
    }
    return counts;
  });

  web.post('/parentapp/mobileAlert', ({ body: { vin, toDate } }) => alertsOf(world.vehicles.of('vin', vin), toDate));
}

function createAlerts(vehicles: Vehicle[], midnight: Date): Alert[] {
  const daysAgo = Math.trunc((Date.now() - midnight.getTime()) / 86_400_000);
  const random = new Random(vehicles.length + daysAgo);
  const end = Math.min(Date.now(), midnight.getTime() + 86_400_000);
  return Array.from({ length: Math.ceil(vehicles.length * alertsPerVehicle) }, (_, i) => {
    // One of each kind, then mostly of the first ones.
    const kind = i < kinds.length ? i : Math.floor(random.next() ** 2 * kinds.length);
    const [alertTypes, description, additionalInfo = ''] = kinds[kind];
    return {
      plateNo: random.pick(vehicles).record.plateNo,
      alertTypes,
      timeStamp: stamp(new Date(random.between(midnight.getTime(), end))),
      description,
      additionalInfo,
      operatorName: random.pick(['', 'Suresh Kumar', 'Anita Rao', 'Mohammed Irfan']),
    };
  });
}
