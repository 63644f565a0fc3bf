import type { TrackPoint } from '../../src/app/components/vts-trackhistory/track.ts';
import { toPosition } from '../city/streets.ts';
import { escapeHtml } from '../escape-html.ts';
import { Content, type Routes } from '../routes.ts';
import { formatTime, formatDate, formatDateTime } from '../dates.ts';
import type { Vehicle, World } from '../world.ts';
import { listDetailedActivities, listActivities } from '../world/driving.ts';

/** Where a vehicle went on past days. */
export function trackHistory({ web }: Routes, world: World) {
  const track = (vin: string, from: string, to: string) => {
    const vehicle = world.visibleVehicle(vin);
    return { routeGeometry: vehicle ? trackOf(vehicle, Date.parse(from), Date.parse(to)) : [] };
  };

  web.post<'vin' | 'fromDate' | 'toDate' | 'fromTime' | 'toTime'>('/trackHistory/trackhistoryVTS', ({ body }) => {
    const vehicle = world.visibleVehicle(body.vin);
    const [from, to] = [`${body.fromDate} ${body.fromTime}`, `${body.toDate} ${body.toTime}`].map(Date.parse);
    return vehicle
      ? outings(vehicle, from, to).map(outing => outing.map(time => formatDateTime(new Date(time))).join('#'))
      : [];
  });

  web.get('/device/trackhistory', ({ query: { vehicleNo, fromDate, fromtime, totime } }) =>
    track(vehicleNo, `${fromDate} ${fromtime}`, `${fromDate} ${totime}`),
  );

  web.post<'vin' | 'fromDate' | 'toDate'>('/device/trackhistory', ({ body }) =>
    track(body.vin, body.fromDate, body.toDate),
  );

  web.get('/trackHistory/generateKMLServlet', ({ query }) => {
    const { routeGeometry } = track(query.selectedVehicle, query.fromDate, query.toDate);
    const places = routeGeometry
      .filter(({ latitude }) => latitude)
      .map(point => `${point.longitude},${point.latitude},0`);
    return new Content(
      'text/plain; charset=utf-8',
      `<?xml version="1.0" encoding="UTF-8"?>
<kml xmlns="http://www.opengis.net/kml/2.2"><Document><name>${escapeHtml(query.selectedVehiPlateNo)}</name>
<Placemark><LineString><coordinates>${places.join(' ')}</coordinates></LineString></Placemark></Document></kml>`,
    );
  });
}

/** From leaving until standing for long. Shorter stops are part of the way. */
export function outings(vehicle: Vehicle, from: number, to: number) {
  const list: [begin: number, end: number][] = [];
  for (const { status, begin, end } of listActivities(vehicle, from, to)) {
    if (!['Running', 'Overspeed', 'Idle'].includes(status)) continue;
    const last = list.at(-1);
    if (last && begin - last[1] < 45 * 60_000) last[1] = end;
    else list.push([begin, end]);
  }
  return list;
}

/** How often a driving vehicle tells where it is. A standing one does so once. */
const interval = 10_000;

export function trackOf(vehicle: Vehicle, from: number, to: number) {
  const points: TrackPoint[] = [];
  let [driven, told] = [0, 0];
  const tell = (time: number, { x, y }: { x: number; y: number }, status: string, speed: number) => {
    const { lat, lng } = toPosition({ x, y });
    const hasStarted = speed > 0 && points.at(-1)?.vehicleStatus === 'Idle';
    // Now and then a device has lost sight of the satellites when its vehicle leaves.
    const isLost = hasStarted && Math.floor(time / 1000) % 4 === 0;
    points.push({
      latitude: isLost ? 0 : Number(lat.toFixed(6)),
      longitude: isLost ? 0 : Number(lng.toFixed(6)),
      speed,
      vehicleStatus: status,
      timeStamp: clockOfTwelve(time),
      odometer: Math.round(driven) - told,
    });
    told = Math.round(driven);
  };

  const driving = listDetailedActivities(vehicle, from, to);
  for (const { status, begin, end, metres, speed, from: start, to: next } of driving) {
    const count = speed ? Math.ceil((end - begin) / interval) : 1;
    for (let i = 0; i < count; i++) {
      const share = i / count;
      const at = { x: start.x + (next.x - start.x) * share, y: start.y + (next.y - start.y) * share };
      tell(begin + (end - begin) * share, at, status, speed);
      driven += metres / count;
    }
  }
  const last = driving.at(-1);
  if (last) tell(last.end, last.to, last.status, 0);
  return points;
}

function clockOfTwelve(time: number) {
  const date = new Date(time);
  const [hours, ...rest] = formatTime(date).split(':');
  return `${formatDate(date)} ${[String(Number(hours) % 12 || 12).padStart(2, '0'), ...rest].join(':')} ${Number(hours) < 12 ? 'AM' : 'PM'}`;
}
