import { isoDate, formatAmPmTime, parseDateTime } from '@app/services/dates';
import { get, post } from '@app/services/server/request';
import type { TimeRange } from './track';

/** Times at which a vehicle started and stopped, as the server writes them. */
export interface Segment {
  vin: string;
  from: string;
  /** `undefined` or '' if the vehicle has not stopped yet. */
  to?: string;
}

const formatWithAmPm = (date: Date) => `${isoDate(date)} ${formatAmPmTime(date)}`;

export const buildSegmentsRequest = (vin: string, { from, to }: TimeRange) =>
  post('/trackHistory/trackhistoryVTS', {
    vin,
    fromDate: isoDate(from),
    toDate: isoDate(to),
    fromTime: formatAmPmTime(from),
    toTime: formatAmPmTime(to),
  });

/** Parses "start#stop". */
export function parseSegment(vin: string, text: string): Segment {
  const [from, to] = text.split('#');
  return { vin, from, to };
}

export const buildTrackRequest = (vin: string, { from, to }: TimeRange) =>
  post('/device/trackhistory', { vin, fromDate: formatWithAmPm(from), toDate: formatWithAmPm(to) });

/** Returns the times of a segment. One that has not ended yet lasts until the end of the requested range. */
export const getSegmentRange = ({ from, to }: Segment, requestedRange: TimeRange): TimeRange => ({
  from: parseDateTime(from),
  to: to ? parseDateTime(to) : requestedRange.to,
});

export const buildKmlRequest = (
  vin: string,
  plateNo: string,
  { from, to }: TimeRange,
  company?: string,
  userName?: string,
) =>
  get('/trackHistory/generateKMLServlet', {
    name: 'BackTracking',
    selectedVehicle: vin,
    fromDate: formatWithAmPm(from),
    toDate: formatWithAmPm(to),
    compName: company,
    brnchName: company,
    userName,
    selectedVehiPlateNo: plateNo,
  });

export const buildZonesRequest = (vin: string, company: string) =>
  get('/mobile/prefersingle', { compId: company, branchId: company, area: 'prefer', vechicle: vin });
