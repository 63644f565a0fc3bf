import { formatDateTime } from '@app/services/dates';
import { ReportParameters, Report } from './report';

export const createDefaultParameters = (now: Date): ReportParameters => ({
  fromDate: '',
  fromTime: '00:00:00',
  toDate: '',
  toTime: formatDateTime(now).slice(11),
  speed: '50',
  condition: '>',
  timeExceed: '900',
  sensor: '2',
  routetype: '',
  tripname: '',
});

export const getParameterNames = (entries: ReportParameters) => Object.keys(entries) as (keyof ReportParameters)[];

/** What a report is asked for with: its vehicle, or "All", and the fields that its form shows. */
export const buildReportBody = ({ fields }: Report, vin: string, entries: ReportParameters) => ({
  vin,
  ...Object.fromEntries(
    getParameterNames(entries)
      .filter(name => fields.includes(name))
      .map(name => [name, name.endsWith('Time') ? withSeconds(entries[name]) : entries[name]]),
  ),
});

/** Browsers leave out seconds that are zero. */
const withSeconds = (time: string) => (time.length === 5 ? `${time}:00` : time);
