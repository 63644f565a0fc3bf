import { formatTime, isoDate, parseDateTime } from '@app/services/dates';
import { get } from '@app/services/server/request';

/**
 * Builds the requests for the track of a vehicle. Each request covers a single day, so a longer route needs two: for
 * its first and its last day.
 */
export function buildRouteRequests(vin: string, from: string, to: string) {
  const [start, end] = [from, to].map(text => ({
    day: isoDate(parseDateTime(text)),
    time: formatTime(parseDateTime(text)),
  }));
  const buildRequest = (fromDate: string, fromtime: string, totime: string) =>
    get('/device/trackhistory', { vehicleNo: vin, fromDate, fromtime, totime });
  if (start.day === end.day) return [buildRequest(start.day, start.time, end.time)];
  return [buildRequest(start.day, start.time, '23:59:59'), buildRequest(end.day, '00:00:00', end.time)];
}
