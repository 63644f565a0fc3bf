import { formatTime, toIsoDate, parseDateTime } from '@app/services/dates';
import { get } from '@app/services/server/request';

/**
 * Builds the requests for a vehicle's track. Each request covers a single day, so a route that spans several days takes
 * two: one for the first day and one for the last. The days in between are skipped.
 */
export function buildRouteRequests(vin: string, from: string, to: string) {
  const start = splitDateTime(from);
  const end = splitDateTime(to);
  const buildDayRequest = (day: string, startTime: string, endTime: string) =>
    get('/device/trackhistory', { vehicleNo: vin, fromDate: day, fromtime: startTime, totime: endTime });

  if (start.day === end.day) return [buildDayRequest(start.day, start.time, end.time)];
  return [buildDayRequest(start.day, start.time, '23:59:59'), buildDayRequest(end.day, '00:00:00', end.time)];
}

function splitDateTime(text: string) {
  const date = parseDateTime(text);
  return { day: toIsoDate(date), time: formatTime(date) };
}
