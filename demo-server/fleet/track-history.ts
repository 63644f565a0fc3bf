import type { TrackPoint } from '../../src/app/components/vts-trackhistory/track.ts';
import { pointBetween, toPosition, type Point } from '../city/streets.ts';
import { escapeHtml } from '../escape-html.ts';
import { Content, type Routes } from '../routes.ts';
import { formatTime, formatDate, formatDateTime } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listDetailedActivities, listActivities } from '../world/driving.ts';
import type { Activity } from '../world/simulated-days.ts';

/** Endpoints for the track history, i.e. where vehicles have driven in the past. */
export function addTrackHistoryRoutes({ web }: Routes, world: World) {
  const buildTrackResponse = (vin: string, from: string, to: string) => {
    const vehicle = world.visibleVehicle(vin);
    return { routeGeometry: vehicle ? buildTrack(vehicle, Date.parse(from), Date.parse(to)) : [] };
  };

  web.post<'vin' | 'fromDate' | 'toDate' | 'fromTime' | 'toTime'>('/trackHistory/trackhistoryVTS', ({ body }) => {
    const vehicle = world.visibleVehicle(body.vin);
    if (!vehicle) return [];
    const from = Date.parse(`${body.fromDate} ${body.fromTime}`);
    const to = Date.parse(`${body.toDate} ${body.toTime}`);
    // Send each segment as a single string, e.g. "2026-01-05 07:30:00#2026-01-05 09:10:00".
    return findTrackSegments(vehicle, from, to).map(
      ({ begin, end }) => `${formatDateTime(new Date(begin))}#${formatDateTime(new Date(end))}`,
    );
  });

  web.get('/device/trackhistory', ({ query: { vehicleNo, fromDate, fromtime, totime } }) =>
    buildTrackResponse(vehicleNo, `${fromDate} ${fromtime}`, `${fromDate} ${totime}`),
  );

  web.post<'vin' | 'fromDate' | 'toDate'>('/device/trackhistory', ({ body }) =>
    buildTrackResponse(body.vin, body.fromDate, body.toDate),
  );

  web.get('/trackHistory/generateKMLServlet', ({ query }) => {
    const { routeGeometry } = buildTrackResponse(query.selectedVehicle, query.fromDate, query.toDate);
    return new Content('text/plain; charset=utf-8', buildKmlFile(query.selectedVehiPlateNo, routeGeometry));
  });
}

function buildKmlFile(plateNo: string, track: TrackPoint[]) {
  const coordinates = track
    // Without a satellite signal, devices report the position 0, 0, so leave those points out.
    .filter(({ latitude }) => latitude !== 0)
    .map(({ latitude, longitude }) => `${longitude},${latitude},0`);
  return `<?xml version="1.0" encoding="UTF-8"?>
<kml xmlns="http://www.opengis.net/kml/2.2"><Document><name>${escapeHtml(plateNo)}</name>
<Placemark><LineString><coordinates>${coordinates.join(' ')}</coordinates></LineString></Placemark></Document></kml>`;
}

/** Milliseconds */
const maxPause = 45 * 60_000;

/** Finds the periods in which a vehicle's engine was on. Breaks of less than 45 minutes don't split a period. */
export function findTrackSegments(vehicle: Vehicle, from: number, to: number) {
  const segments: { begin: number; end: number }[] = [];
  for (const { status, begin, end } of listActivities(vehicle, from, to)) {
    const isEngineOn = status === 'Running' || status === 'Overspeed' || status === 'Idle';
    if (!isEngineOn) continue;
    const previousSegment = segments.at(-1);
    const continuesPrevious = previousSegment && begin - previousSegment.end < maxPause;
    if (continuesPrevious) previousSegment.end = end;
    else segments.push({ begin, end });
  }
  return segments;
}

/**
 * Maximum time between two reported positions while a vehicle is moving, in milliseconds. While it's standing still,
 * there may be longer gaps.
 */
const reportInterval = 10_000;

interface PositionReport {
  time: number;
  point: Point;
  status: string;
  speed: number;
  /** Distance travelled since the first report. */
  metres: number;
}

/** Returns the positions that a vehicle reported in a period, oldest first. */
export function buildTrack(vehicle: Vehicle, from: number, to: number) {
  const reports = listPositionReports(listDetailedActivities(vehicle, from, to));
  return reports.map(({ time, point, status, speed, metres }, i): TrackPoint => {
    const previousReport = i > 0 ? reports[i - 1] : undefined;
    const isDrivingOff = speed > 0 && previousReport?.status === 'Idle';
    const hasNoSignal = isDrivingOff && lacksSignalAtDeparture(time);
    const { lat, lng } = hasNoSignal ? { lat: 0, lng: 0 } : toPosition(point);
    return {
      latitude: Number(lat.toFixed(6)),
      longitude: Number(lng.toFixed(6)),
      speed,
      vehicleStatus: status,
      timeStamp: formatTwelveHourTime(time),
      odometer: Math.round(metres) - Math.round(previousReport?.metres ?? 0),
    };
  });
}

/**
 * Some devices don't have a satellite signal yet when the vehicle drives off, so they report the position 0, 0. We
 * simulate this for about one in four departures.
 */
const lacksSignalAtDeparture = (time: number) => Math.floor(time / 1000) % 4 === 0;

function listPositionReports(activities: Activity[]) {
  const reports: PositionReport[] = [];
  let metres = 0;
  for (const { status, begin, end, metres: activityMetres, speed, from: start, to: destination } of activities) {
    const reportCount = speed ? Math.ceil((end - begin) / reportInterval) : 1;
    for (let i = 0; i < reportCount; i++) {
      const fraction = i / reportCount;
      const time = begin + (end - begin) * fraction;
      reports.push({ time, point: pointBetween(start, destination, fraction), status, speed, metres });
      metres += activityMetres / reportCount;
    }
  }
  const lastActivity = activities.at(-1);
  if (lastActivity) {
    const { end, to: destination, status } = lastActivity;
    reports.push({ time: end, point: destination, status, speed: 0, metres });
  }
  return reports;
}

/** Formats a time as "2026-01-05 07:30:00 PM". */
function formatTwelveHourTime(time: number) {
  const date = new Date(time);
  const [hours, minutes, seconds] = formatTime(date).split(':');
  const hour = String(Number(hours) % 12 || 12).padStart(2, '0');
  return `${formatDate(date)} ${hour}:${minutes}:${seconds} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}
