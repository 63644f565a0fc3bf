import { formatDateTime } from '@app/services/dates';
import { Entries, Report } from './report';

export const emptyEntries = (now: Date): Entries => ({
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

export const fieldsOf = (entries: Entries) => Object.keys(entries) as (keyof Entries)[];

/** What a report is asked for with: its vehicle, or "All", and the fields that its form shows. */
export const bodyOf = ({ fields }: Report, vin: string, entries: Entries) => ({
  vin,
  ...Object.fromEntries(
    fieldsOf(entries)
      .filter(name => fields.includes(name))
      .map(name => [name, name.endsWith('Time') ? withSeconds(entries[name]) : entries[name]]),
  ),
});

/** Browsers leave out seconds that are zero. */
const withSeconds = (time: string) => (time.length === 5 ? `${time}:00` : time);
