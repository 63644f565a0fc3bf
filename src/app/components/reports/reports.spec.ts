import { describe, expect, it } from 'vitest';
import { allReports } from './catalogue';
import { findOfferedReports } from './offered-reports';
import { parseReportedPosition } from './row-location';
import { getPresetRange, getPresets } from './preset-ranges';
import { buildReportBody, createDefaultParameters } from './report-request';
import { buildRouteRequests } from './route-requests';

const findReport = (title: string) => allReports.find(report => report.title === title)!;

it('the report list has the reports of the menu, in its order and without duplicates', () => {
  const menuNames = ['Movement_Report', 'Grid view', 'Ac_Report', 'Movement_Report'];
  const titles = findOfferedReports(menuNames, allReports).map(({ title }) => title);
  expect(titles).toEqual(['Movement report', 'AC report']);
});

it.each([
  ['yesterday', '2024-03-10', '2024-03-09', '2024-03-09'],
  ['last7days', '2024-03-10', '2024-03-03', '2024-03-09'],
  ['thisMonth', '2024-02-10', '2024-02-01', '2024-02-29'],
  ['customRange', '2024-02-10', '', ''],
])('report form: the range "%s" on %s is from %s to %s', (preset, today, fromDate, toDate) => {
  expect(getPresetRange(preset, new Date(`${today}T12:00`))).toMatchObject({ fromDate, toDate });
});

it('report form: "this month" ends yesterday if the report covers only past days', () => {
  expect(getPresetRange('thisMonth', new Date('2024-02-10T12:00'), { pastDaysOnly: true })).toMatchObject({
    fromDate: '2024-02-01',
    toDate: '2024-02-09',
  });
  const offersThisMonth = (day: string, pastDaysOnly?: boolean) =>
    getPresets(new Date(`${day}T12:00`), { pastDaysOnly }).some(({ name }) => name === 'thisMonth');
  expect(offersThisMonth('2024-03-01', true)).toBe(false);
  expect(offersThisMonth('2024-03-02', true)).toBe(true);
  expect(offersThisMonth('2024-03-01')).toBe(true);
});

it('a report request has only the fields that the form shows, and times with seconds', () => {
  const parameters = {
    ...createDefaultParameters(new Date()),
    fromDate: '2024-03-01',
    toDate: '2024-03-02',
    toTime: '08:30',
  };
  expect(buildReportBody(findReport('AC report'), 'V1', parameters)).toEqual({
    vin: 'V1',
    fromDate: '2024-03-01',
    toDate: '2024-03-02',
  });
  expect(buildReportBody(findReport('Trip summary report'), 'V1', parameters)).toMatchObject({
    fromTime: '00:00:00',
    toTime: '08:30:00',
  });
});

it.each([
  ['2021-01-01 22:00:00', '2021-01-01 23:30:00', ['2021-01-01 22:00:00–23:30:00']],
  ['01-01-2021 22:00:00', '01-01-2021 23:30:00', ['2021-01-01 22:00:00–23:30:00']],
  ['2021-01-01 22:00:00', '2021-01-03 01:30:00', ['2021-01-01 22:00:00–23:59:59', '2021-01-03 00:00:00–01:30:00']],
])('the route of a row from %s to %s is requested day by day', (from, to, expectedRanges) => {
  const ranges = buildRouteRequests('V1', from, to).map(({ url }) => {
    const query = new URLSearchParams(url.split('?')[1]);
    return `${query.get('fromDate')} ${query.get('fromtime')}–${query.get('totime')}`;
  });
  expect(ranges).toEqual(expectedRanges);
});

describe('the response to a report request', () => {
  it('is rejected unless it is a list of records', () => {
    const { parse } = findReport('AC report');
    expect(parse([])?.rows).toEqual([]);
    for (const response of [null, 'Error', {}, ['a']]) expect(parse(response)).toBeUndefined();
  });

  it('may name its own columns', () => {
    const { parse } = findReport('Student Alert Report');
    const data = parse({ header: ['Id', 'Name', 'Boarded'], data: [{ Id: '1', Name: 'Asha', Boarded: 'notsent' }] })!;
    expect(data.columns.map(({ title }) => title)).toEqual(['Id', 'Name', 'Boarded']);
    expect(data.columns[2].text!(data.rows[0])).toBe('✗');
    expect(parse([])).toBeUndefined();
  });

  it('may have lists of cells below its header', () => {
    const response = { header: ['Id', 'Boarded'], data: [['1', 'sent']] };
    const { rows, columns } = findReport('Student Alert Report').parse(response)!;
    expect(rows).toEqual([{ Id: '1', Boarded: 'sent' }]);
    expect(columns.map(({ field }) => field)).toEqual(['Id', 'Boarded']);
  });

  it.each(['Engine Hours summary report', 'Driver behaviour report', 'Attendance report'])(
    'may have unknown fields, which get columns of their own: %s',
    title => {
      const { columns } = findReport(title).parse([{ hours: 2, plateNo: 'K1' }, { driver: 'Asha' }])!;
      expect(columns.map(({ title }) => title)).toEqual([expect.stringMatching(/Plate No|Bus/), 'hours', 'driver']);
    },
  );
});

it('a report shows no map for a row without a position', () => {
  const { getMapLocation } = findReport('Status summary report');
  expect(getMapLocation!({ 'Begin At': '13.05,80.27' })?.position).toEqual({ lat: 13.05, lng: 80.27 });
  for (const row of [{ 'Begin At': null }, {}]) expect(getMapLocation!(row)).toBeUndefined();
});

it('a report shows no route for a row whose times have no date', () => {
  const { getMapLocation } = findReport('Overspeed duration report');
  const [start, end] = ['2026-03-05 23:59:10', '2026-03-06 00:04:00'];
  expect(getMapLocation!({ plateNo: 'K1', start, end })?.route).toEqual({ plateNo: 'K1', from: start, to: end });
  expect(getMapLocation!({ plateNo: 'K1', start, end: '00:04:00' })).toBeUndefined();
});

it('the temperature report has as many sensor columns as its rows need, and leaves rows without readings out of the PDF', () => {
  const sensor = { name: 'zone1', min: '20', max: '40' };
  const withoutSensors = { PlateNo: 'K1', TimeStamp: '' };
  const withFirst = { ...withoutSensors, TEMPERATURESENSOR1: sensor, TEMPERATURESENSOR1value: '29.1' };
  const withBoth = { ...withFirst, TEMPERATURESENSOR2: sensor, TEMPERATURESENSOR2value: '30' };
  const withSecond = { ...withBoth, TEMPERATURESENSOR1: undefined };
  const report = findReport('Temprature report');
  const { rows, columns } = report.parse([withBoth, withFirst, withoutSensors, withSecond])!;
  expect(columns.map(({ title }) => title).slice(2)).toEqual(['Temprature Sensor 1', 'Temprature Sensor 2']);
  expect(rows[1]).toMatchObject({ sensor1: 'Name:zone1, Min:20, Max:40, Value:29.1' });
  expect(rows.map(report.pdf!.omitsRow!)).toEqual([false, false, true, false]);
});

it('the temperature report sorts its sensor columns by the reading', () => {
  const rows = ['9.5', '29.1', '-4', undefined].map(TEMPERATURESENSOR1value => ({
    TEMPERATURESENSOR1: { name: 'zone1', min: '20', max: '40' },
    TEMPERATURESENSOR1value,
  }));
  const data = findReport('Temprature report').parse(rows)!;
  expect(data.rows.map(data.columns[2].sortValue!)).toEqual([9.5, 29.1, -4, -Infinity]);
});

it.each([
  ['12.97, 77.59', { lat: 12.97, lng: 77.59 }],
  ['0, 77.59', { lat: 0, lng: 77.59 }],
  ['0.0,0.0', undefined],
  ['12.97', undefined],
  [undefined, undefined],
])('a report row with the position "%s" is at %o', (text, position) => {
  expect(parseReportedPosition(text)).toEqual(position);
});
