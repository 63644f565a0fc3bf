import type {
  AcRow,
  AlarmRow,
  BehaviourRow,
  DoorCountRow,
  DoorOpenRow,
  DoorSummaryRow,
  EngineHoursRow,
  FuelRow,
  MaintenanceRow,
  MovementRow,
  OdometerRow,
  OverspeedRow,
  SpeedRow,
  StatusRow,
  TemperatureRow,
  TripRow,
} from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/open-paths.ts';
import { addressAt } from '../city/places.ts';
import { toPosition, type Point } from '../city/streets.ts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import { formatTime, formatDate, formatDuration, startOfDate, formatDateTime, startOfDay } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import {
  sumActivitiesOfDay,
  odometerAt,
  listDetailedActivities,
  listActivities,
  sumActivities,
} from '../world/driving.ts';
import { listAlerts, listDoorOpenings, operatorNameOf, listPowerFailures, temperaturesAt } from '../world/incidents.ts';
import { outings } from './track-history.ts';
import { summaryOf } from './vehicle-details.ts';

/** The reports of a login, in an order of its own. */
export const reportNames = [
  'Vehicle_Summary_By_Day',
  'Trip_summary_report',
  'Executive_Summary',
  'Status_Summary',
  'Alert_Report',
  'Speed_Report',
  'Over_Speed_Duration_Report',
  'Movement_Report',
  'Vehicle_tripBy_summary',
  'Driver_Behaviour',
  'Odometer_Report',
  'Fuel_Consumption_Report',
  'Temprature_Report',
  'Ac_Report',
  'Door_Open_Report',
  'Door_Summary',
  'Door_Count',
  'Alarm_Report',
  'Primitive_Maintanance_Report',
  'Student_Alert_Report',
  'Attendance_Report',
];

/** Those of hauliers beside them. */
export const haulierReportNames = ['fms_tripreport', 'incomeandexpense_report', 'Income and Expense Group Report'];

interface Asked {
  vin: string;
  companyId: string;
  fromDate?: string;
  fromTime?: string;
  toDate?: string;
  toTime?: string;
  speed?: string;
  condition?: string;
  timeExceed?: string;
  sensor?: string;
}

const minute = 60_000;
const km = (metres: number) => (metres / 1000).toFixed(1);
const at = (time: number) => formatDateTime(new Date(time));
const place = (point: Point) => {
  const { lat, lng } = toPosition(point);
  return { lat: lat.toFixed(6), lng: lng.toFixed(6) };
};
const position = (point: Point) => Object.values(place(point)).join();

/** All of them are read off the days that track history shows. */
export function reports({ web, fms }: Routes, world: World) {
  const report = (path: string, rowsOf: (vehicle: Vehicle, from: number, to: number, asked: Asked) => object[]) => {
    const answer = ({ body }: { body: Asked }) => {
      const today = formatDate(new Date());
      const { fromDate = today, fromTime, toDate = fromDate, toTime } = body;
      const from = fromTime ? Date.parse(`${fromDate}T${fromTime}`) : startOfDate(fromDate);
      const to = toTime ? Date.parse(`${toDate}T${toTime}`) : startOfDay(startOfDate(toDate), 1);
      const vehicles = body.vin === 'All' ? world.fleet(body.companyId) : world.vehicles.filterBy('vin', body.vin);
      return vehicles.filter(({ blocked }) => !blocked).flatMap(vehicle => rowsOf(vehicle, from, to, body));
    };
    web.post<Asked>(path, answer);
    fms.post<Asked>(path, answer);
  };

  report(reportPaths.engineHours, (vehicle, from, to) =>
    days(from, to).flatMap((day): EngineHoursRow[] => {
      const end = Math.min(to, startOfDay(day, 1));
      const { time, metres } = sumActivities(listActivities(vehicle, Math.max(from, day), end));
      const [running, idle] = [(time.Running ?? 0) + (time.Overspeed ?? 0), time.Idle ?? 0];
      if (!running && !idle) return [];
      return [
        {
          plateNo: vehicle.record.plateNo,
          date: formatDate(new Date(day)),
          engineHours: formatDuration(running + idle),
          runningDuration: formatDuration(running),
          idleDuration: formatDuration(idle),
          odometer: km(metres),
        },
      ];
    }),
  );

  report(reportPaths.trips, (vehicle, from, to) =>
    outings(vehicle, from, to).map(([begin, end]): TripRow => {
      const driven = listActivities(vehicle, begin, end);
      const { metres, time } = sumActivities(driven);
      return {
        vin: vehicle.record.vin,
        plateNo: vehicle.record.plateNo,
        startTime: at(begin),
        endTime: at(end),
        startAddress: addressAt(toPosition(driven[0].from)),
        stopAddress: addressAt(toPosition(driven.at(-1)!.to)),
        startLocation: position(driven[0].from),
        stopLocation: position(driven.at(-1)!.to),
        odometer: km(metres),
        runningDuration: formatDuration((time.Running ?? 0) + (time.Overspeed ?? 0)),
        idleDuration: formatDuration(time.Idle ?? 0),
      };
    }),
  );

  report(reportPaths.executiveSummary, (vehicle, from, to) => {
    const summary = summaryOf(vehicle, from, to);
    const groupName = vehicle.record.icon === 'TRUCK' ? 'Long distance' : '';
    return summary ? [{ ...summary, operatorName: operatorNameOf(vehicle), groupName }] : [];
  });

  report(reportPaths.driverBehaviour, (vehicle, from, to) => {
    const { metres, topSpeed } = sumActivities(listActivities(vehicle, from, to));
    if (!metres) return [];
    const types = listAlerts(vehicle, from, to).map(({ alertTypes }) => alertTypes);
    const count = (type: string) => types.filter(each => each === type).length;
    const row: BehaviourRow = {
      plateNo: vehicle.record.plateNo,
      operatorName: operatorNameOf(vehicle),
      odometer: km(metres),
      maxSpeed: topSpeed,
      overspeed: count('OVERSPEED'),
      idle: count('IDLE'),
    };
    return [row];
  });

  report(reportPaths.statusSummary, (vehicle, from, to) =>
    days(from, to).flatMap((day): StatusRow[] => {
      const driven = listActivities(vehicle, day, startOfDay(day, 1));
      if (!driven.length) return [];
      const { metres, time } = sumActivities(driven);
      const [first, last] = [driven[0], driven.at(-1)!];
      return [
        {
          'Plate No': vehicle.record.plateNo,
          Odometer: km(metres),
          Begin: at(first.begin),
          End: at(last.end),
          'Begin At': position(first.from),
          'End At': position(last.to),
          Stop: formatDuration(time.Stop ?? 0),
          Towed: formatDuration(time.Towed ?? 0),
          Running: formatDuration((time.Running ?? 0) + (time.Overspeed ?? 0)),
          Idle: formatDuration(time.Idle ?? 0),
        },
      ];
    }),
  );

  report(reportPaths.alerts, listAlerts);

  report(reportPaths.overspeed, (vehicle, from, to) =>
    listActivities(vehicle, from, to)
      .filter(({ status }) => status === 'Overspeed')
      .map(({ begin, end }): OverspeedRow => {
        const speeds = listDetailedActivities(vehicle, begin, end).map(({ speed }) => speed);
        return {
          plateNo: vehicle.record.plateNo,
          avg: Math.round(speeds.reduce((sum, speed) => sum + speed, 0) / speeds.length),
          max: Math.max(...speeds),
          min: Math.min(...speeds),
          duration: formatDuration(end - begin),
          start: at(begin),
          end: at(end),
        };
      }),
  );

  report(reportPaths.speed, (vehicle, from, to, { speed: limit, condition }) =>
    listDetailedActivities(vehicle, from, to)
      .filter(({ speed }) => speed && (condition === '<' ? speed < Number(limit) : speed > Number(limit)))
      .map(({ speed, begin, from }): SpeedRow => ({
        plateNo: vehicle.record.plateNo,
        speed,
        timeStamp: formatTime(new Date(begin)),
        dateStamp: formatDate(new Date(begin)),
        operator: operatorNameOf(vehicle),
        descripition: speed > speedLimit ? `${speed - speedLimit} km/h above ${speedLimit} km/h` : '',
        ...place(from),
      })),
  );

  report(reportPaths.movement, (vehicle, from, to, { timeExceed }) =>
    listActivities(vehicle, from, to)
      .filter(({ speed, begin, end }) => speed && end - begin > Number(timeExceed) * 1000)
      .map(({ speed, status, begin, from }): MovementRow => ({
        plateNo: vehicle.record.plateNo,
        speed,
        status,
        timeStamp: at(begin),
        operatorName: operatorNameOf(vehicle),
        emailAddress: addressAt(toPosition(from)),
      })),
  );

  /** The readings while a sensor was out of its range for so long. */
  report(reportPaths.temperature, (vehicle, from, to, { sensor, condition, timeExceed }) => {
    if (!vehicle.record.isTempSensor) return [];
    const zones = [
      { name: 'Zone1', min: '2', max: '8' },
      { name: 'Zone2', min: '-22', max: '-16' },
    ];
    const zone = zones.at(Number(sensor) - 1);
    if (!zone) return [];
    const until = Math.min(to, Date.now());
    const times = Array.from({ length: Math.ceil((until - from) / (5 * minute)) }, (_, i) => from + i * 5 * minute);
    const isOut = (time: number) => {
      const value = temperaturesAt(vehicle, time)[Number(sensor) - 1];
      return condition === '<' ? value < Number(zone.min) : value > Number(zone.max);
    };
    const runs: number[][] = [];
    times.forEach((time, i) => {
      if (!isOut(time)) return;
      if (i && isOut(times[i - 1])) runs.at(-1)!.push(time);
      else runs.push([time]);
    });
    return runs
      .filter(run => run.length * 5 * minute > Number(timeExceed) * 1000)
      .flat()
      .map((time): TemperatureRow => {
        const [first, second] = temperaturesAt(vehicle, time);
        return {
          PlateNo: vehicle.record.plateNo,
          TimeStamp: at(time),
          TEMPERATURESENSOR1: zones[0],
          TEMPERATURESENSOR1value: String(first),
          TEMPERATURESENSOR2: zones[1],
          TEMPERATURESENSOR2value: String(second),
        };
      });
  });

  report(reportPaths.airConditioner, (vehicle, from, to) =>
    outings(vehicle, from, to).map(([begin, end]): AcRow => ({
      plateNo: vehicle.record.plateNo,
      from: at(begin),
      to: at(end),
      duration: formatDuration(end - begin),
    })),
  );

  report(reportPaths.doorOpenings, (vehicle, from, to) =>
    listDoorOpenings(vehicle, from, to).map(({ begin }): DoorOpenRow => ({
      plateNo: vehicle.record.plateNo,
      timeStamp: at(begin),
    })),
  );

  report(reportPaths.doorSummary, (vehicle, from, to) => {
    const row = (DoorStatus: string, begin: number, end: number): DoorSummaryRow => ({
      plateNo: vehicle.record.plateNo,
      DoorStatus,
      timeDuration: formatDuration(end - begin),
      startTimeStamp: at(begin),
      endTimeStamp: at(end),
    });
    return listDoorOpenings(vehicle, from, to).flatMap(({ begin, end }, i, all) => [
      row('Open', begin, end),
      ...(all[i + 1] ? [row('Closed', end, all[i + 1].begin)] : []),
    ]);
  });

  report(reportPaths.doorCount, (vehicle, from, to) => {
    const row: DoorCountRow = { plateNo: vehicle.record.plateNo, count: listDoorOpenings(vehicle, from, to).length };
    return [row];
  });

  report(reportPaths.alarms, (vehicle, from, to) => {
    const now = Date.now();
    const speeding = listActivities(vehicle, from, to).filter(({ status }) => status === 'Overspeed');
    const alarm =
      (AlertType: string) =>
      ({ begin, end }: { begin: number; end: number }) => ({ AlertType, begin, end });
    return [...speeding.map(alarm('OVERSPEED')), ...listPowerFailures(vehicle, from, to).map(alarm('POWERCUT'))]
      .sort((a, b) => a.begin - b.begin)
      .map(({ AlertType, begin, end }): AlarmRow => ({
        plateNo: vehicle.record.plateNo,
        AlertType,
        status: end < now ? 'Over' : 'Active',
        startTime: at(begin),
        endTime: at(end),
        duration: formatDuration(end - begin),
      }));
  });

  report(reportPaths.fuel, (vehicle, from, to) =>
    days(from, to).flatMap((day): FuelRow[] => {
      const { metres } = sumActivitiesOfDay(vehicle, day);
      if (!metres) return [];
      const mileage = { TRUCK: 4.2, BUS: 5, LOADER: 6 }[vehicle.record.icon] ?? 14;
      const litres = metres / 1000 / mileage;
      return [
        {
          plateNo: vehicle.record.plateNo,
          date: formatDate(new Date(day)),
          consumePrice: (litres * 92).toFixed(2),
          odometer: km(metres),
          fuelType: 'Diesel',
          price: '92.00',
          consumeQuantity: litres.toFixed(1),
          mileage: String(mileage),
        },
      ];
    }),
  );

  report(reportPaths.maintenance, vehicle => {
    const interval = 10_000;
    const now = Math.round(odometerAt(vehicle, Date.now()) / 1000);
    const due = interval - (now % interval);
    // Most drive about a hundred kilometres a day.
    const done = Math.max(Date.parse(vehicle.installedAt), startOfDay(Date.now(), -Math.round((now % interval) / 100)));
    const row: MaintenanceRow = {
      plateno: vehicle.record.plateNo,
      currentOdometer: String(now),
      lastmaintenance: String(now - (now % interval)),
      lastmaintenancetime: at(done),
      duekilometer: String(due),
      status: due < 1000 ? 'Due soon' : 'Fine',
    };
    return [row];
  });

  report(reportPaths.odometer, (vehicle, from, to) =>
    days(from, to).map((day): OdometerRow => ({
      date: formatDate(new Date(day)),
      odometer: km(sumActivitiesOfDay(vehicle, day).metres),
    })),
  );
}

/** The midnights of the days in a time; the future has none. */
function days(from: number, to: number) {
  const list: number[] = [];
  for (let day = startOfDay(from); day < Math.min(to, Date.now()); day = startOfDay(day, 1)) list.push(day);
  return list;
}
