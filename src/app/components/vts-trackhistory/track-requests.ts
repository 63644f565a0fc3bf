import { toIsoDate, formatAmPmTime, parseDateTime } from '@app/services/dates';
import { get, post } from '@app/services/server/request';
import type { TimeRange } from './track';

/** Part of a track, usually between two longer stops. The times are in the server's format. */
export interface Segment {
  vin: string;
  from: string;
  /** `undefined` or '' if the vehicle has not stopped yet. */
  to?: string;
}

const formatWithAmPm = (date: Date) => `${toIsoDate(date)} ${formatAmPmTime(date)}`;

export const buildSegmentsRequest = (vin: string, { from, to }: TimeRange) =>
  post('/trackHistory/trackhistoryVTS', {
    vin,
    fromDate: toIsoDate(from),
    toDate: toIsoDate(to),
    fromTime: formatAmPmTime(from),
    toTime: formatAmPmTime(to),
  });

/** Parses a segment, which the server sends as "start#stop". */
export function parseSegment(vin: string, text: string): Segment {
  const [from, to] = text.split('#');
  return { vin, from, to };
}

export const buildTrackRequest = (vin: string, { from, to }: TimeRange) =>
  post('/device/trackhistory', { vin, fromDate: formatWithAmPm(from), toDate: formatWithAmPm(to) });

/** Returns a segment's start and end. If the vehicle hasn't stopped yet, the segment ends with the requested range. */
export const getSegmentRange = ({ from, to }: Segment, requestedRange: TimeRange): TimeRange => ({
  from: parseDateTime(from),
  to: to ? parseDateTime(to) : requestedRange.to,
});

export const buildKmlRequest = (
  vin: string,
  plateNo: string,
  { from, to }: TimeRange,
  { companyId, userId }: { companyId?: string; userId?: string },
) =>
  get('/trackHistory/generateKMLServlet', {
    name: 'BackTracking',
    selectedVehicle: vin,
    fromDate: formatWithAmPm(from),
    toDate: formatWithAmPm(to),
    compName: companyId,
    brnchName: companyId,
    userName: userId,
    selectedVehiPlateNo: plateNo,
  });

export const buildZonesRequest = (vin: string, companyId: string) =>
  get('/mobile/prefersingle', { compId: companyId, branchId: companyId, area: 'prefer', vechicle: vin });
