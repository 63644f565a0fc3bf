import { formatTime } from '@app/services/dates';
import { ReportParameters, Report } from './report';

/** In seconds. */
const fifteenMinutes = '900';

/** Returns the initial values for a report's form. */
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

/**
 * Builds the request body for a report: the vehicle, plus the parameters that the report's form shows. `vin` can also
 * be "All" or, for some haulier reports, a plate number.
 */
export function buildReportBody({ fields }: Report, vin: string, formValue: ReportParameters) {
  const parameters = { ...formValue, fromTime: addSeconds(formValue.fromTime), toTime: addSeconds(formValue.toTime) };
  const shownParameters = parameterNames.filter(name => fields.includes(name)).map(name => [name, parameters[name]]);
  return { vin, ...Object.fromEntries(shownParameters) };
}

/** Adds ":00" if a time has no seconds, because time fields leave them out when they're zero. */
const addSeconds = (time: string) => (/^\d\d:\d\d$/.test(time) ? `${time}:00` : time);
