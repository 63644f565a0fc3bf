import { formatTime } from '@app/services/dates';
import { ReportParameters, Report } from './report';

/** In seconds. */
const fifteenMinutes = '900';

/** Returns the values that the form of a report starts with. */
export const createDefaultParameters = (now: Date): ReportParameters => ({
  fromDate: '',
  fromTime: '00:00:00',
  toDate: '',
  toTime: formatTime(now),
  speed: '50',
  condition: '>',
  timeExceed: fifteenMinutes,
  sensor: '2',
  routetype: '',
  tripname: '',
});

export const parameterNames = Object.keys(createDefaultParameters(new Date())) as (keyof ReportParameters)[];

/** Builds the body of a report request: the vehicle, or "All", and the parameters that the report's form shows. */
export function buildReportBody({ fields }: Report, vin: string, formValue: ReportParameters) {
  const parameters = { ...formValue, fromTime: addSeconds(formValue.fromTime), toTime: addSeconds(formValue.toTime) };
  const shownParameters = parameterNames.filter(name => fields.includes(name)).map(name => [name, parameters[name]]);
  return { vin, ...Object.fromEntries(shownParameters) };
}

/** Adds the seconds to a time, because time fields leave them out if they are zero. */
const addSeconds = (time: string) => (/^\d\d:\d\d$/.test(time) ? `${time}:00` : time);
