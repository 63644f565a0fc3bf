import type { TrackPoint } from '../../src/app/components/vts-trackhistory/track.ts';
import { toPosition, type Point } from '../city/streets.ts';
import { escapeHtml } from '../escape-html.ts';
import { Content, type Routes } from '../routes.ts';
import { formatTime, formatDate, formatDateTime } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listDetailedActivities, listActivities } from '../world/driving.ts';

/** Returns the routes that vehicles took in the past. */
export function addTrackHistoryRoutes({ web }: Routes, world: World) {
  const buildResponse = (vin: string, from: string, to: string) => {
    const vehicle = world.visibleVehicle(vin);
    return { routeGeometry: vehicle ? buildTrack(vehicle, Date.parse(from), Date.parse(to)) : [] };
  };

  web.post<'vin' | 'fromDate' | 'toDate' | 'fromTime' | 'toTime'>('/trackHistory/trackhistoryVTS', ({ body }) => {
    const vehicle = world.visibleVehicle(body.vin);
    if (!vehicle) return [];
    const from = Date.parse(`${body.fromDate} ${body.fromTime}`);
    const to = Date.parse(`${body.toDate} ${body.toTime}`);
    return findTrackSegments(vehicle, from, to).map(
      ([begin, end]) => `${formatDateTime(new Date(begin))}#${formatDateTime(new Date(end))}`,
    );
  });

  web.get('/device/trackhistory', ({ query: { vehicleNo, fromDate, fromtime, totime } }) =>
    buildResponse(vehicleNo, `${fromDate} ${fromtime}`, `${fromDate} ${totime}`),
  );

  web.post<'vin' | 'fromDate' | 'toDate'>('/device/trackhistory', ({ body }) =>
    buildResponse(body.vin, body.fromDate, body.toDate),
  );

  web.get('/trackHistory/generateKMLServlet', ({ query }) => {
    const { routeGeometry } = buildResponse(query.selectedVehicle, query.fromDate, query.toDate);
    const coordinates = routeGeometry
      .filter(({ latitude }) => latitude)
      .map(({ latitude, longitude }) => `${longitude},${latitude},0`);
    return new Content(
      'text/plain; charset=utf-8',
      `<?xml version="1.0" encoding="UTF-8"?>
<kml xmlns="http://www.opengis.net/kml/2.2"><Document><name>${escapeHtml(query.selectedVehiPlateNo)}</name>
<Placemark><LineString><coordinates>${coordinates.join(' ')}</coordinates></LineString></Placemark></Document></kml>`,
    );
  });
}

const longestPause = 45 * 60_000;

/** Finds the periods in which a vehicle was driven. Pauses of less than 45 minutes are part of them. */
export function findTrackSegments(vehicle: Vehicle, from: number, to: number) {
  const segments: [begin: number, end: number][] = [];
  for (const { status, begin, end } of listActivities(vehicle, from, to)) {
    const isEngineOn = status === 'Running' || status === 'Overspeed' || status === 'Idle';
    if (!isEngineOn) continue;
    const previous = segments.at(-1);
    if (previous && begin - previous[1] < longestPause) previous[1] = end;
    else segments.push([begin, end]);
  }
  return segments;
}

/** A driving vehicle reports its position every ten seconds, a standing one only once. */
const reportInterval = 10_000;

/** Builds the positions that a vehicle has reported. */
export function buildTrack(vehicle: Vehicle, from: number, to: number) {
  const points: TrackPoint[] = [];
  let drivenMetres = 0;
  let reportedMetres = 0;

  const addPoint = (time: number, position: Point, status: string, speed: number) => {
    const { lat, lng } = toPosition(position);
    // Some devices have no satellite signal when their vehicle leaves. They report the position 0, 0.
    const isLeaving = speed > 0 && points.at(-1)?.vehicleStatus === 'Idle';
    const hasNoSignal = isLeaving && Math.floor(time / 1000) % 4 === 0;
    const roundedMetres = Math.round(drivenMetres);
    points.push({
      latitude: hasNoSignal ? 0 : Number(lat.toFixed(6)),
      longitude: hasNoSignal ? 0 : Number(lng.toFixed(6)),
      speed,
      vehicleStatus: status,
      timeStamp: formatTwelveHourTime(time),
      odometer: roundedMetres - reportedMetres,
    });
    reportedMetres = roundedMetres;
  };

  const driven = listDetailedActivities(vehicle, from, to);
  for (const { status, begin, end, metres, speed, from: start, to: destination } of driven) {
    const pointCount = speed ? Math.ceil((end - begin) / reportInterval) : 1;
    for (let i = 0; i < pointCount; i++) {
      const share = i / pointCount;
      const position = {
        x: start.x + (destination.x - start.x) * share,
        y: start.y + (destination.y - start.y) * share,
      };
      addPoint(begin + (end - begin) * share, position, status, speed);
      drivenMetres += metres / pointCount;
    }
  }
  const last = driven.at(-1);
  if (last) addPoint(last.end, last.to, last.status, 0);
  return points;
}

/** Formats a time as "2026-01-05 07:30:00 PM". */
function formatTwelveHourTime(time: number) {
  const date = new Date(time);
  const [hours, minutes, seconds] = formatTime(date).split(':');
  const hour = String(Number(hours) % 12 || 12).padStart(2, '0');
  return `${formatDate(date)} ${hour}:${minutes}:${seconds} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}
