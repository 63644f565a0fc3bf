import { isoDate, formatAmPmTime, parseDateTime } from '@app/services/dates';
import { get, post } from '@app/services/server/request';
import type { Range } from './track';

/** The times at which a vehicle left and came to rest, in the server's words. */
export interface Segment {
  vin: string;
  from: string;
  to?: string;
}

const halfDayMoment = (date: Date) => `${isoDate(date)} ${formatAmPmTime(date)}`;

export const segmentsRequest = (vin: string, { from, to }: Range) =>
  post('/trackHistory/trackhistoryVTS', {
    vin,
    fromDate: isoDate(from),
    toDate: isoDate(to),
    fromTime: formatAmPmTime(from),
    toTime: formatAmPmTime(to),
  });

export function readSegment(vin: string, text: string): Segment {
  const [from, to] = text.split('#');
  return { vin, from, to };
}

export const pointsRequest = (vin: string, { from, to }: Range) =>
  post('/device/trackhistory', { vin, fromDate: halfDayMoment(from), toDate: halfDayMoment(to) });

export const rangeOfSegment = ({ from, to }: Segment, asked: Range): Range => ({
  from: parseDateTime(from),
  to: to ? parseDateTime(to) : asked.to,
});

export const kmlRequest = (vin: string, plateNo: string, { from, to }: Range, company?: string, userName?: string) =>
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

export const zonesRequest = (vin: string, company: string) =>
  get('/mobile/prefersingle', { compId: company, branchId: company, area: 'prefer', vechicle: vin });
