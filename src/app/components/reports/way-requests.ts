import { formatTime, isoDate, parseDateTime } from '@app/services/dates';
import { get } from '@app/services/server/request';

/** A request names one day. Of a longer way the first and the last day are asked for. */
export function buildRouteRequests(vin: string, from: string, to: string) {
  const [start, end] = [from, to].map(text => ({
    day: isoDate(parseDateTime(text)),
    time: formatTime(parseDateTime(text)),
  }));
  const request = (fromDate: string, fromtime: string, totime: string) =>
    get('/device/trackhistory', { vehicleNo: vin, fromDate, fromtime, totime });
  if (start.day === end.day) return [request(start.day, start.time, end.time)];
  return [request(start.day, start.time, '23:59:59'), request(end.day, '00:00:00', end.time)];
}
