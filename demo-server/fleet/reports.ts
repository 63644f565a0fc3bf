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
import { reportPaths } from '../../src/app/services/server/server-paths.ts';
import { addressAt } from '../city/places.ts';
import { toPosition, type Point } from '../city/streets.ts';
import { speedLimit } from '../city/traffic.ts';
import type { Routes } from '../routes.ts';
import {
  formatTime,
  formatDate,
  formatDuration,
  startOfDate,
  formatDateTime,
  startOfDay,
  startOfNextDay,
} from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import {
  sumActivitiesOfDay,
  calculateOdometerAt,
  listDetailedActivities,
  listActivities,
  sumActivities,
} from '../world/driving.ts';
import {
  listAlerts,
  listDoorOpenings,
  getOperatorName,
  listPowerFailures,
  getTemperaturesAt,
} from '../world/incidents.ts';
import { formatStatusDurations } from './status-durations.ts';
import { findTrackSegments } from './track-history.ts';
import { buildExecutiveSummary } from './vehicle-details.ts';

/** Reports that every fleet owner can open, in the order in which the app lists them. */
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

/** Additional reports that only hauliers can open. */
export const haulierReportNames = ['fms_tripreport', 'incomeandexpense_report', 'Income and Expense Group Report'];

interface ReportRequest {
  /** "All" for the company's whole fleet. */
  vin: string;
  companyId: string;
  fromDate?: string;
  fromTime?: string;
  toDate?: string;
  toTime?: string;
  speed?: string;
  /** "<" selects values below a limit. Any other condition selects values above it. */
  condition?: string;
  /** Only include events that lasted longer than this, in seconds. */
  timeExceed?: string;
  sensor?: string;
}

type BuildRows = (vehicle: Vehicle, from: number, to: number, request: ReportRequest) => object[];
type AddReport = (path: string, buildRows: BuildRows) => void;

/** Milliseconds */
const minute = 60_000;
/** Temperature sensors are read every five minutes. */
const readingInterval = 5 * minute;

/** Endpoints for vehicle reports, which both fleet owners and hauliers use. */
export function addVehicleReportRoutes({ web, fms }: Routes, world: World) {
  const addReport: AddReport = (path, buildRows) => {
    const buildReport = ({ body }: { body: ReportRequest }) => {
      const { from, to } = parsePeriod(body);
      const vehicles = body.vin === 'All' ? world.fleet(body.companyId) : world.vehicles.filterBy('vin', body.vin);
      const visibleVehicles = vehicles.filter(({ blocked }) => !blocked);
      return visibleVehicles.flatMap(vehicle => buildRows(vehicle, from, to, body));
    };
    // Hauliers request the same reports from another server.
    web.post<ReportRequest>(path, buildReport);
    fms.post<ReportRequest>(path, buildReport);
  };

  addDrivingReports(addReport);
  addSpeedReports(addReport);
  addSensorReports(addReport);
  addAlertReports(addReport);
  addUpkeepReports(addReport);
}

function addDrivingReports(addReport: AddReport) {
  addReport(reportPaths.engineHours, (vehicle, from, to) =>
    listDayStarts(from, to).flatMap((dayStart): EngineHoursRow[] => {
      const end = Math.min(to, startOfNextDay(dayStart));
      const { durationByStatus, metres } = sumActivities(listActivities(vehicle, Math.max(from, dayStart), end));
      const { Running = 0, Overspeed = 0, Idle = 0 } = durationByStatus;
      const engineTime = Running + Overspeed + Idle;
      if (!engineTime) return [];
      const { running, idle } = formatStatusDurations(durationByStatus);
      return [
        {
          plateNo: vehicle.record.plateNo,
          date: formatDate(new Date(dayStart)),
          engineHours: formatDuration(engineTime),
          runningDuration: running,
          idleDuration: idle,
          odometer: formatKilometres(metres),
        },
      ];
    }),
  );

  addReport(reportPaths.trips, (vehicle, from, to) =>
    findTrackSegments(vehicle, from, to).map(({ begin, end }): TripRow => {
      const activities = listActivities(vehicle, begin, end);
      const start = activities[0].from;
      const destination = activities.at(-1)!.to;
      const { metres, durationByStatus } = sumActivities(activities);
      const { running, idle } = formatStatusDurations(durationByStatus);
      return {
        vin: vehicle.record.vin,
        plateNo: vehicle.record.plateNo,
        startTime: formatTimestamp(begin),
        endTime: formatTimestamp(end),
        startAddress: addressAt(toPosition(start)),
        stopAddress: addressAt(toPosition(destination)),
        startLocation: formatPosition(start),
        stopLocation: formatPosition(destination),
        odometer: formatKilometres(metres),
        runningDuration: running,
        idleDuration: idle,
      };
    }),
  );

  addReport(reportPaths.executiveSummary, (vehicle, from, to) => {
    const summary = buildExecutiveSummary(vehicle, from, to);
    const groupName = vehicle.record.icon === 'TRUCK' ? 'Long distance' : '';
    return summary ? [{ ...summary, operatorName: getOperatorName(vehicle), groupName }] : [];
  });

  addReport(reportPaths.driverBehaviour, (vehicle, from, to) => {
    const { metres, topSpeed } = sumActivities(listActivities(vehicle, from, to));
    if (!metres) return [];
    const alerts = listAlerts(vehicle, from, to);
    const countAlerts = (type: string) => alerts.filter(({ alertTypes }) => alertTypes === type).length;
    const row: BehaviourRow = {
      plateNo: vehicle.record.plateNo,
      operatorName: getOperatorName(vehicle),
      odometer: formatKilometres(metres),
      maxSpeed: topSpeed,
      overspeed: countAlerts('OVERSPEED'),
      idle: countAlerts('IDLE'),
    };
    return [row];
  });

  addReport(reportPaths.statusSummary, (vehicle, from, to) =>
    listDayStarts(from, to).flatMap((dayStart): StatusRow[] => {
      const activities = listActivities(vehicle, dayStart, startOfNextDay(dayStart));
      if (!activities.length) return [];
      const { metres, durationByStatus } = sumActivities(activities);
      const { stop, towed, running, idle } = formatStatusDurations(durationByStatus);
      const firstActivity = activities[0];
      const lastActivity = activities.at(-1)!;
      return [
        {
          'Plate No': vehicle.record.plateNo,
          Odometer: formatKilometres(metres),
          Begin: formatTimestamp(firstActivity.begin),
          End: formatTimestamp(lastActivity.end),
          'Begin At': formatPosition(firstActivity.from),
          'End At': formatPosition(lastActivity.to),
          Stop: stop,
          Towed: towed,
          Running: running,
          Idle: idle,
        },
      ];
    }),
  );

  addReport(reportPaths.odometer, (vehicle, from, to) =>
    listDayStarts(from, to).map((dayStart): OdometerRow => ({
      date: formatDate(new Date(dayStart)),
      odometer: formatKilometres(sumActivitiesOfDay(vehicle, dayStart).metres),
    })),
  );
}

function addSpeedReports(addReport: AddReport) {
  addReport(reportPaths.overspeed, (vehicle, from, to) =>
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
          start: formatTimestamp(begin),
          end: formatTimestamp(end),
        };
      }),
  );

  addReport(reportPaths.speed, (vehicle, from, to, { speed: speedText, condition }) => {
    const limit = Number(speedText);
    const matchesCondition = (speed: number) => (condition === '<' ? speed < limit : speed > limit);
    return listDetailedActivities(vehicle, from, to)
      .filter(({ speed }) => speed > 0 && matchesCondition(speed))
      .map(({ speed, begin, from: position }): SpeedRow => ({
        plateNo: vehicle.record.plateNo,
        speed,
        timeStamp: formatTime(new Date(begin)),
        dateStamp: formatDate(new Date(begin)),
        operator: getOperatorName(vehicle),
        descripition: speed > speedLimit ? `${speed - speedLimit} km/h above ${speedLimit} km/h` : '',
        ...formatLatLng(position),
      }));
  });

  addReport(reportPaths.movement, (vehicle, from, to, { timeExceed }) =>
    listActivities(vehicle, from, to)
      .filter(({ speed, begin, end }) => speed > 0 && end - begin > Number(timeExceed) * 1000)
      .map(({ speed, status, begin, from: position }): MovementRow => ({
        plateNo: vehicle.record.plateNo,
        speed,
        status,
        timeStamp: formatTimestamp(begin),
        operatorName: getOperatorName(vehicle),
        // Despite its name, this field contains the street address of the position.
        emailAddress: addressAt(toPosition(position)),
      })),
  );
}

function addSensorReports(addReport: AddReport) {
  /** Lists the readings from periods in which a sensor was out of range for longer than `timeExceed`. */
  addReport(reportPaths.temperature, (vehicle, from, to, { sensor, condition, timeExceed }) => {
    if (!vehicle.record.isTempSensor) return [];
    const ranges = [
      { name: 'Zone1', min: '2', max: '8' },
      { name: 'Zone2', min: '-22', max: '-16' },
    ];
    const sensorIndex = Number(sensor) - 1;
    const range = ranges.at(sensorIndex);
    if (!range) return [];

    const isOutOfRange = (time: number) => {
      const temperature = getTemperaturesAt(vehicle, time)[sensorIndex];
      return condition === '<' ? temperature < Number(range.min) : temperature > Number(range.max);
    };
    /** Times of the out-of-range readings, with one list for each uninterrupted period. */
    const periodsOutOfRange: number[][] = [[]];
    const end = Math.min(to, Date.now());
    for (let time = from; time < end; time += readingInterval) {
      // A reading within the range ends the current period. This can leave empty periods in the list, but they don't
      // add any rows to the report.
      if (isOutOfRange(time)) periodsOutOfRange.at(-1)!.push(time);
      else periodsOutOfRange.push([]);
    }
    const longPeriods = periodsOutOfRange.filter(times => times.length * readingInterval > Number(timeExceed) * 1000);
    return longPeriods.flat().map((time): TemperatureRow => {
      const [temperature1, temperature2] = getTemperaturesAt(vehicle, time);
      return {
        PlateNo: vehicle.record.plateNo,
        TimeStamp: formatTimestamp(time),
        TEMPERATURESENSOR1: ranges[0],
        TEMPERATURESENSOR1value: String(temperature1),
        TEMPERATURESENSOR2: ranges[1],
        TEMPERATURESENSOR2value: String(temperature2),
      };
    });
  });

  // The demo assumes that the air conditioner is on during every drive, including short breaks.
  addReport(reportPaths.airConditioner, (vehicle, from, to) =>
    findTrackSegments(vehicle, from, to).map(({ begin, end }): AcRow => ({
      plateNo: vehicle.record.plateNo,
      from: formatTimestamp(begin),
      to: formatTimestamp(end),
      duration: formatDuration(end - begin),
    })),
  );

  addReport(reportPaths.doorOpenings, (vehicle, from, to) =>
    listDoorOpenings(vehicle, from, to).map(({ begin }): DoorOpenRow => ({
      plateNo: vehicle.record.plateNo,
      timeStamp: formatTimestamp(begin),
    })),
  );

  addReport(reportPaths.doorSummary, (vehicle, from, to) => {
    const buildRow = (DoorStatus: string, begin: number, end: number): DoorSummaryRow => ({
      plateNo: vehicle.record.plateNo,
      DoorStatus,
      timeDuration: formatDuration(end - begin),
      startTimeStamp: formatTimestamp(begin),
      endTimeStamp: formatTimestamp(end),
    });
    const openings = listDoorOpenings(vehicle, from, to);
    return openings.flatMap(({ begin, end }, i) => {
      const openRow = buildRow('Open', begin, end);
      const nextOpening = openings.at(i + 1);
      if (!nextOpening) return [openRow];
      return [openRow, buildRow('Closed', end, nextOpening.begin)];
    });
  });

  addReport(reportPaths.doorCount, (vehicle, from, to) => {
    const row: DoorCountRow = { plateNo: vehicle.record.plateNo, count: listDoorOpenings(vehicle, from, to).length };
    return [row];
  });
}

function addAlertReports(addReport: AddReport) {
  addReport(reportPaths.alerts, listAlerts);

  addReport(reportPaths.alarms, (vehicle, from, to) => {
    const now = Date.now();
    const overspeedActivities = listActivities(vehicle, from, to).filter(({ status }) => status === 'Overspeed');
    const alarms = [
      ...overspeedActivities.map(({ begin, end }) => ({ type: 'OVERSPEED', begin, end })),
      ...listPowerFailures(vehicle, from, to).map(({ begin, end }) => ({ type: 'POWERCUT', begin, end })),
    ];
    return alarms
      .sort((a, b) => a.begin - b.begin)
      .map(({ type, begin, end }): AlarmRow => ({
        plateNo: vehicle.record.plateNo,
        AlertType: type,
        status: end < now ? 'Over' : 'Active',
        startTime: formatTimestamp(begin),
        endTime: formatTimestamp(end),
        duration: formatDuration(end - begin),
      }));
  });
}

function addUpkeepReports(addReport: AddReport) {
  addReport(reportPaths.fuel, (vehicle, from, to) =>
    listDayStarts(from, to).flatMap((dayStart): FuelRow[] => {
      const { metres } = sumActivitiesOfDay(vehicle, dayStart);
      if (!metres) return [];
      const kilometresPerLitre = { TRUCK: 4.2, BUS: 5, LOADER: 6 }[vehicle.record.icon] ?? 14;
      const pricePerLitre = 92;
      const litres = metres / 1000 / kilometresPerLitre;
      return [
        {
          plateNo: vehicle.record.plateNo,
          date: formatDate(new Date(dayStart)),
          consumePrice: (litres * pricePerLitre).toFixed(2),
          odometer: formatKilometres(metres),
          fuelType: 'Diesel',
          price: pricePerLitre.toFixed(2),
          consumeQuantity: litres.toFixed(1),
          mileage: String(kilometresPerLitre),
        },
      ];
    }),
  );

  addReport(reportPaths.maintenance, vehicle => {
    // All distances are in kilometres.
    const maintenanceInterval = 10_000;
    const odometer = Math.round(calculateOdometerAt(vehicle, Date.now()) / 1000);
    const distanceSinceLast = odometer % maintenanceInterval;
    const distanceUntilNext = maintenanceInterval - distanceSinceLast;
    const assumedDistancePerDay = 100;
    const daysSinceLast = Math.round(distanceSinceLast / assumedDistancePerDay);
    const lastTime = Math.max(Date.parse(vehicle.installedAt), startOfDay(Date.now(), -daysSinceLast));
    const row: MaintenanceRow = {
      plateno: vehicle.record.plateNo,
      currentOdometer: String(odometer),
      lastmaintenance: String(odometer - distanceSinceLast),
      lastmaintenancetime: formatTimestamp(lastTime),
      duekilometer: String(distanceUntilNext),
      status: distanceUntilNext < 1000 ? 'Due soon' : 'Fine',
    };
    return [row];
  });
}

/**
 * Returns the period that a report covers. `fromDate` defaults to today, and `toDate` to the same day as `fromDate`.
 * Without times, the period covers whole days.
 */
function parsePeriod(request: ReportRequest) {
  const { fromDate = formatDate(new Date()), fromTime, toDate = fromDate, toTime } = request;
  return {
    from: fromTime ? Date.parse(`${fromDate}T${fromTime}`) : startOfDate(fromDate),
    to: toTime ? Date.parse(`${toDate}T${toTime}`) : startOfNextDay(startOfDate(toDate)),
  };
}

/** Returns the start time of each day in a period. Leaves out days in the future. */
function listDayStarts(from: number, to: number) {
  const dayStarts: number[] = [];
  const end = Math.min(to, Date.now());
  for (let dayStart = startOfDay(from); dayStart < end; dayStart = startOfNextDay(dayStart)) dayStarts.push(dayStart);
  return dayStarts;
}

const formatKilometres = (metres: number) => (metres / 1000).toFixed(1);
const formatTimestamp = (time: number) => formatDateTime(new Date(time));

function formatLatLng(point: Point) {
  const { lat, lng } = toPosition(point);
  return { lat: lat.toFixed(6), lng: lng.toFixed(6) };
}

/** Formats a point as "latitude,longitude". */
function formatPosition(point: Point) {
  const { lat, lng } = formatLatLng(point);
  return `${lat},${lng}`;
}
