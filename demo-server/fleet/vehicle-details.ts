import { Random } from '../city/random.ts';
import type { Routes } from '../routes.ts';
import { dateStamp, daysFromNow } from '../stamp.ts';
import type { World } from '../world.ts';

/** What the screens about one vehicle tell beside its live state, and the vehicles whose time has run out. */
export function vehicleDetails({ web, fms }: Routes, world: World) {
  /** The same vehicle had the same day each time. */
  const chanceOf = (vin: string) => new Random(Number(vin.slice(-6)) || 1);

  web.get('/device/expiry', ({ query }) => {
    const expired = world.fleet(query.companyId).filter(({ record }) => !record.warrantyExpiry);
    return {
      message: 'Active',
      interval: 24,
      assets: expired.map(({ record }) => ({ plateNo: record.plateNo, expiryDate: record.warrantyExpiryDate })),
    };
  });

  const overallSummary = ({ body }: { body: Record<'vin' | 'fromDate' | 'toDate', string> }) => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle || vehicle.record.status === 'Yet_to_transmit') return [{}];
    const random = chanceOf(body.vin);
    const [running, idle, towed] = [random.whole(60, 420), random.whole(5, 90), random.chance(0.1) ? 35 : 0];
    return [
      {
        plateNo: vehicle.record.plateNo,
        begin: `${body.fromDate} 00:00:00`,
        beginLocation: 'Mill Lane, Tulsihalli',
        end: `${body.toDate} 23:59:59`,
        endLocation: 'Station Road, Tulsihalli',
        maxSpeed: random.whole(38, 96),
        odometer: ((running / 60) * random.between(18, 44)).toFixed(1),
        runningDuration: duration(running),
        idleDuration: duration(idle),
        towedDuration: duration(towed),
        stopDuration: duration(24 * 60 - running - idle - towed),
        alertCount: { OVERSPEED: random.whole(0, 4), ENGINESTATUS: String(random.whole(2, 14)) },
      },
    ];
  };
  web.post('/report/overallSummary', overallSummary);
  fms.post('/report/overallSummary', overallSummary);

  web.get('/site/get/Schedulemaintenance', ({ query }) =>
    chanceOf(query.vin).chance(0.7)
      ? [{ timeToNextMaintenance: `${chanceOf(query.vin).whole(2, 90)} days`, type: 'Preventive' }]
      : [],
  );

  web.get('/site/vehicleInfo', ({ query }) => {
    const vehicle = world.vehicle(query.vin);
    if (!vehicle) return {};
    const { record } = vehicle;
    const random = chanceOf(query.vin);
    return {
      plateNo: record.plateNo,
      vin: record.vin,
      kind: record.icon,
      driver: random.pick(['Anil Kumar', 'Meera Nair', 'Joseph Raj', 'Farida Khan']),
      driverPhone: `90${random.digits(8)}`,
      insuredUntil: dateStamp(daysFromNow(random.whole(20, 340))),
      subscribedUntil: record.warrantyExpiryDate,
      speedLimit: 80,
    };
  });
}

const two = (n: number) => String(n).padStart(2, '0');
const duration = (minutes: number) =>
  `${Math.floor(minutes / 1440)}:${two(Math.floor(minutes / 60) % 24)}:${two(minutes % 60)}:00`;
