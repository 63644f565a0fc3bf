import { describe, expect, it } from 'vitest';
import { catalogue } from './catalogue';
import { findOfferedReports } from './offered-reports';
import { parsePosition } from './place';
import { getPresetRange, getPresets } from './preset-ranges';
import { buildReportBody, createDefaultParameters } from './report-request';
import { buildRouteRequests } from './way-requests';

const named = (title: string) => catalogue.find(report => report.title === title)!;

it('offers what the login names, in its order and once', () => {
  const titles = findOfferedReports(['Movement_Report', 'Grid view', 'Ac_Report', 'Movement_Report'], catalogue).map(
    r => r.title,
  );
  expect(titles).toEqual(['Movement report', 'AC report']);
});

it.each([
  ['yesterday', '2024-03-10', '2024-03-09', '2024-03-09'],
  ['last7days', '2024-03-10', '2024-03-03', '2024-03-09'],
  ['thisMonth', '2024-02-10', '2024-02-01', '2024-02-29'],
  ['customRange', '2024-02-10', '', ''],
])('takes %s on %s for %s to %s', (preset, today, fromDate, toDate) => {
  expect(getPresetRange(preset, new Date(`${today}T12:00`))).toMatchObject({ fromDate, toDate });
});

it('leaves today out of this month for reports that end yesterday', () => {
  expect(getPresetRange('thisMonth', new Date('2024-02-10T12:00'), true)).toMatchObject({
    fromDate: '2024-02-01',
    toDate: '2024-02-09',
  });
  const offered = (day: string, isOfPast?: boolean) =>
    getPresets(new Date(`${day}T12:00`), isOfPast).some(([preset]) => preset === 'thisMonth');
  expect([offered('2024-03-01', true), offered('2024-03-02', true), offered('2024-03-01')]).toEqual([
    false,
    true,
    true,
  ]);
});

it('sends what the form shows, and times with their seconds', () => {
  const entries = { ...createDefaultParameters(new Date()), fromDate: '2024-03-01', toDate: '2024-03-02', toTime: '08:30' };
  expect(buildReportBody(named('AC report'), 'V1', entries)).toEqual({
    vin: 'V1',
    fromDate: '2024-03-01',
    toDate: '2024-03-02',
  });
  expect(buildReportBody(named('Trip summary report'), 'V1', entries)).toMatchObject({
    fromTime: '00:00:00',
    toTime: '08:30:00',
  });
});

it.each([
  ['2021-01-01 22:00:00', '2021-01-01 23:30:00', ['2021-01-01 22:00:00–23:30:00']],
  ['01-01-2021 22:00:00', '01-01-2021 23:30:00', ['2021-01-01 22:00:00–23:30:00']],
  ['2021-01-01 22:00:00', '2021-01-03 01:30:00', ['2021-01-01 22:00:00–23:59:59', '2021-01-03 00:00:00–01:30:00']],
])('asks for the way from %s to %s day by day', (from, to, asked) => {
  const requests = buildRouteRequests('V1', from, to).map(({ url }) => new URLSearchParams(url.split('?')[1]));
  expect(requests.map(query => `${query.get('fromDate')} ${query.get('fromtime')}–${query.get('totime')}`)).toEqual(
    asked,
  );
});

describe('an answer', () => {
  it('is a list of records, and anything else is none', () => {
    const { parse } = named('AC report');
    expect(parse([])?.rows).toEqual([]);
    for (const other of [null, 'Error', {}, ['a']]) expect(parse(other)).toBeUndefined();
  });

  it('may bring its own columns', () => {
    const { parse } = named('Student Alert Report');
    const answer = parse({ header: ['Id', 'Name', 'Boarded'], data: [{ Id: '1', Name: 'Asha', Boarded: 'notsent' }] })!;
    expect(answer.columns.map(({ title }) => title)).toEqual(['Id', 'Name', 'Boarded']);
    expect(answer.columns[2].text!(answer.rows[0])).toBe('✗');
    expect(parse([])).toBeUndefined();
  });

  it('may bring its rows as cells beneath its header', () => {
    const { rows, columns } = named('Student Alert Report').parse({ header: ['Id', 'Boarded'], data: [['1', 'sent']] })!;
    expect([rows, columns.map(({ field }) => field)]).toEqual([[{ Id: '1', Boarded: 'sent' }], ['Id', 'Boarded']]);
  });

  it.each(['Engine Hours summary report', 'Driver behaviour report', 'Attendance report'])(
    'to the %s is shown with all that any row has',
    title => {
      const { columns } = named(title).parse([{ hours: 2, plateNo: 'K1' }, { driver: 'Asha' }])!;
      expect(columns.map(({ title }) => title)).toEqual([expect.stringMatching(/Plate No|Bus/), 'hours', 'driver']);
    },
  );
});

it('has no place on the map for a row without a position', () => {
  const { locate } = named('Status summary report');
  expect(locate!({ 'Begin At': '13.05,80.27' })?.position).toEqual({ lat: 13.05, lng: 80.27 });
  for (const row of [{ 'Begin At': null }, {}]) expect(locate!(row)).toBeUndefined();
});

it('has no way on the map for times without a day', () => {
  const { locate } = named('Overspeed duration report');
  const [start, end] = ['2026-03-05 23:59:10', '2026-03-06 00:04:00'];
  expect(locate!({ plateNo: 'K1', start, end })?.route).toEqual({ plateNo: 'K1', from: start, to: end });
  expect(locate!({ plateNo: 'K1', start, end: '00:04:00' })).toBeUndefined();
});

it('heads as many sensors as the widest row has', () => {
  const sensor = { name: 'zone1', min: '20', max: '40' };
  const row = { PlateNo: 'K1', TimeStamp: '', TEMPERATURESENSOR1: sensor, TEMPERATURESENSOR1value: '29.1' };
  const wide = { ...row, TEMPERATURESENSOR2: sensor, TEMPERATURESENSOR2value: '30' };
  const report = named('Temprature report');
  const second = { ...wide, TEMPERATURESENSOR1: undefined };
  const { rows, columns } = report.parse([wide, row, { PlateNo: 'K1', TimeStamp: '' }, second])!;
  expect(columns.map(({ title }) => title).slice(2)).toEqual(['Temprature Sensor 1', 'Temprature Sensor 2']);
  expect(rows[1]).toMatchObject({ sensor1: 'Name:zone1, Min:20, Max:40, Value:29.1' });
  expect(rows.map(report.pdf!.omitsRow!)).toEqual([false, false, true, false]);
});

it('sorts temperatures by what was measured', () => {
  const rows = ['9.5', '29.1', '-4', undefined].map(TEMPERATURESENSOR1value => ({
    TEMPERATURESENSOR1: { name: 'zone1', min: '20', max: '40' },
    TEMPERATURESENSOR1value,
  }));
  const report = named('Temprature report').parse(rows)!;
  expect(report.rows.map(report.columns[2].sortValue!)).toEqual([9.5, 29.1, -4, -Infinity]);
});

it.each([
  ['12.97, 77.59', { lat: 12.97, lng: 77.59 }],
  ['0, 77.59', { lat: 0, lng: 77.59 }],
  ['0.0,0.0', undefined],
  ['12.97', undefined],
  [undefined, undefined],
])('reads the place "%s"', (text, place) => {
  expect(parsePosition(text)).toEqual(place);
});
