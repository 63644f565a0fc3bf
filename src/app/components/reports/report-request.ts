import { formatDateTime } from '@app/services/dates';
import { ReportParameters, Report } from './report';

/** Returns the values that the form of a report starts with. */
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

export const getParameterNames = (parameters: ReportParameters) =>
  Object.keys(parameters) as (keyof ReportParameters)[];

/** Builds the body of a report request: the vehicle, or "All", and the parameters that the report's form shows. */
export const buildReportBody = ({ fields }: Report, vin: string, parameters: ReportParameters) => ({
  vin,
  ...Object.fromEntries(
    getParameterNames(parameters)
      .filter(name => fields.includes(name))
      .map(name => [name, name.endsWith('Time') ? addSeconds(parameters[name]) : parameters[name]]),
  ),
});

/** Adds the seconds to a time, because time fields leave them out if they are zero. */
const addSeconds = (time: string) => (time.length === 5 ? `${time}:00` : time);
