import { isoDate, formatAmPmTime, parseDateTime } from '@app/services/dates';
import { get, post } from '@app/services/server/request';
import type { TimeRange } from './track';

/** The times at which a vehicle left and came to rest, in the server's words. */
export interface Segment {
  vin: string;
  from: string;
  to?: string;
}

const halfDayMoment = (date: Date) => `${isoDate(date)} ${formatAmPmTime(date)}`;

export const buildSegmentsRequest = (vin: string, { from, to }: TimeRange) =>
  post('/trackHistory/trackhistoryVTS', {
    vin,
    fromDate: isoDate(from),
    toDate: isoDate(to),
    fromTime: formatAmPmTime(from),
    toTime: formatAmPmTime(to),
  });

export function parseSegment(vin: string, text: string): Segment {
  const [from, to] = text.split('#');
  return { vin, from, to };
}

export const buildTrackRequest = (vin: string, { from, to }: TimeRange) =>
  post('/device/trackhistory', { vin, fromDate: halfDayMoment(from), toDate: halfDayMoment(to) });

export const getSegmentRange = ({ from, to }: Segment, asked: TimeRange): TimeRange => ({
  from: parseDateTime(from),
  to: to ? parseDateTime(to) : asked.to,
});

export const buildKmlRequest = (vin: string, plateNo: string, { from, to }: TimeRange, company?: string, userName?: string) =>
  get('/trackHistory/generateKMLServlet', {
    name: 'BackTracking',
    selectedVehicle: vin,
    fromDate: halfDayMoment(from),
    toDate: halfDayMoment(to),
    compName: company,
    brnchName: company,
    userName,
    selectedVehiPlateNo: plateNo,
  });

export const buildZonesRequest = (vin: string, company: string) =>
  get('/mobile/prefersingle', { compId: company, branchId: company, area: 'prefer', vechicle: vin });
