import type { Chart } from '@app/blocks/chart/chart';
import { isoDateUtc } from '@app/services/dates';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { parseCount, parseLeadingNumber } from '@app/services/numbers';
import { normalizeName } from '@app/services/normalize-name';
import { splitNames } from '@app/services/server/choices';
import { get, post, type Request } from '@app/services/server/request';

/** A chart of the fleet's past: what it asks the server for, and how it draws the answer. */
export interface FleetChart {
  title: string;
  /** The first one is shown at the start. */
  periods: readonly string[];
  request: (range: Range, who: { userId?: string; companyId?: string }) => Request;
  draw: (answer: never, period: string) => DrawnChart;
}

export interface DrawnChart extends Chart {
  /** The VINs behind each category, where the chart leads to them. */
  vehicles?: string[][];
}

interface Range {
  fromDate: string;
  toDate: string;
}

/** Any other period is a month. The charts go by the UTC date. */
export function rangeOf(period: string, now = new Date()): Range {
  const daysAgo = (days: number) => isoDateUtc(new Date(now.getTime() - days * 86_400_000));
  const today = isoDateUtc(now);
  if (period === 'Current') return { fromDate: today, toDate: today };
  if (period === 'Yesterday') return { fromDate: daysAgo(1), toDate: daysAgo(1) };
  if (period === 'Last 7 Days') return { fromDate: daysAgo(6), toDate: today };
  const monthAgo = new Date(now);
  monthAgo.setUTCMonth(now.getUTCMonth() - 1);
  // The month before may be shorter.
  if (monthAgo.getUTCDate() !== now.getUTCDate()) monthAgo.setUTCDate(0);
  return { fromDate: isoDateUtc(monthAgo), toDate: today };
}

const days = ['Yesterday', 'Last 7 Days', '1 Month'] as const;
const daysAndToday = ['Current', 'Yesterday', 'Last 7 Days'] as const;

/** Every answer is a record, and so is a refusal; but that holds no figure. */
export function hasFigures(answer: object) {
  const values = Object.values(answer) as ({ count?: unknown } | null)[];
  return !values.length || values.some(value => !Number.isNaN(parseFloat(String(value?.count ?? value))));
}

interface Measure {
  unit: string;
  read: (value: string) => number;
}

/** One bar for each vehicle, the largest first. A value such as "12:40" counts up to its colon. */
function topVehicles(title: string, mode: string, colour: string, measure: Measure | ((period: string) => Measure)) {
  return {
    title,
    periods: days,
    request: (range, { userId }) => post('/report/gettop5data', { userId, ...range, mode }),
    draw: (answer: Record<string, string>, period) => {
      const { unit, read } = typeof measure === 'function' ? measure(period) : measure;
      const vehicles = Object.entries(answer)
        .map(([name, value]) => ({ name, value: String(value).split(':')[0] }))
        .sort((a, b) => parseLeadingNumber(a.value) - parseLeadingNumber(b.value))
        .reverse();
      return {
        kind: 'bars',
        categories: vehicles.map(({ name }) => name),
        series: [{ name: title, values: vehicles.map(({ value }) => read(value)) }],
        colours: [colour],
        unit,
      };
    },
  } satisfies FleetChart;
}

export type Summary = Record<string, { count: number | string; vehicle: string | string[] }>;

/**
 * One column for each class of vehicles, in the order of the numbers that the classes' names begin with. That number
 * tells which of the `usual` classes one is.
 */
function vehicleClasses(title: string, mode: string, look: Partial<Chart>, usual: string[] = []) {
  return {
    title,
    periods: daysAndToday,
    request: (range, { userId }) => post('/report/ChartSummaryData', { userId, ...range, mode }),
    draw: (answer: Summary) => {
      const usualName = (name: string) => usual.find(each => parseInt(each) === parseInt(name)) ?? name;
      const found = Object.fromEntries(Object.entries(answer).map(([name, summary]) => [usualName(name), summary]));
      const classes = [...new Set([...usual, ...Object.keys(found)])].sort(
        (a, b) => parseLeadingNumber(a) - parseLeadingNumber(b),
      );
      return {
        kind: 'columns',
        categories: classes.map(name => name.toUpperCase()),
        series: [{ name: 'Vehicles', values: classes.map(name => parseCount(found[name]?.count)) }],
        vehicles: classes.map(name => splitNames(found[name]?.vehicle)),
        tooltip: 'off',
        ...look,
      };
    },
  } satisfies FleetChart;
}

const alerts = {
  title: 'Alert Count Summery',
  periods: daysAndToday,
  request: (range, { userId }) => get('/alert/alertcounts', { userId, ...range }),
  draw: (answer: Record<string, number | string>) => ({
    kind: 'columns',
    categories: Object.keys(answer).map(type => (type === 'PreventiveMaintenance' ? 'PM' : type.toUpperCase())),
    series: [{ name: 'Alerts', values: Object.values(answer).map(parseCount) }],
    colours: ['#f7b921'],
  }),
} satisfies FleetChart;

/** Some servers write "RUNNING" or "No_transmission". */
const colourOf = (status: string) =>
  Object.entries(statusColor).find(([known]) => normalizeName(known) === normalizeName(status))?.[1] ?? '#8b94a3';

const distribution = {
  title: 'Distribution Summary',
  periods: days,
  request: (range, { userId, companyId }) =>
    post('/report/totalHrsDistribution', {
      vin: 'All',
      companyId,
      branchId: companyId,
      currentDate: 'No',
      userId,
      ...range,
    }),
  draw: (answer: Record<string, number | string>, period) => {
    const hours = Object.values(answer).map(parseLeadingNumber);
    const all = hours.reduce((sum, each) => sum + each, 0) || 1;
    return {
      kind: 'ring',
      categories: Object.keys(answer).map(status => status.toUpperCase()),
      series: [{ name: 'Percentage ', values: hours.map(each => Math.round((1000 * each) / all) / 10) }],
      unit: '%',
      colours: Object.keys(answer).map(colourOf),
      centreText: { Yesterday: 'YESTERDAY\nSTATUS', 'Last 7 Days': 'LAST\n7 DAYS' }[period] ?? 'LAST\n1 MONTH',
    };
  },
} satisfies FleetChart;

/** The charts of both dashboards. */
export const fleetCharts: FleetChart[] = [
  vehicleClasses('Unused Vehicles Summary', 'unUsedAssetSummary', {
    colours: ['#8e4eeb'],
    categoryTitle: 'Hours',
    valueTitle: 'Vehicle Count',
  }),
  alerts,
  vehicleClasses(
    'Odometer Summary',
    'odometerSummary',
    { colours: ['#27aae2'], categoryTitle: 'Odometer (km)', valueTitle: 'Vehicles' },
    ['0-40', '40-80', '80-120', '120-160', '160-200', '200-240', '240-280', '280-320'],
  ),
  vehicleClasses('Speedometer Summary', 'speedometerSummary', {
    colours: ['#009933'],
    categoryTitle: 'Speedometer (km/h)',
    valueTitle: 'Vehicles',
  }),
  distribution,
  topVehicles('Top 5 Overspeed Vehicles', 'overSpeed', '#f58220', { unit: ' kmph', read: parseCount }),
  topVehicles('Top 5 Unused Assets', 'unUsedAsset', '#8e4eeb', period =>
    period === 'Yesterday' ? { unit: ' hours', read: parseCount } : { unit: ' days', read: parseLeadingNumber },
  ),
  topVehicles('Top 5 Engine Hours', 'engineHrs', '#1198aa', { unit: ' hours', read: parseLeadingNumber }),
  topVehicles('Top 5 Odometer Vehicles', 'odometer', '#27aae2', { unit: ' km', read: parseCount }),
  topVehicles('Top 5 Power Fail', 'powerFail', '#412525', { unit: ' Times', read: parseCount }),
  topVehicles('Top 5 Door Open', 'doorCount', '#FF851B', { unit: ' Times', read: parseCount }),
];
