import type { Chart } from '@app/blocks/chart/chart';
import { toIsoDateUtc } from '@app/services/dates';
import { statusColor } from '@app/services/live/vehicle-outlines';
import { parseWholeNumber, parseLeadingNumber } from '@app/services/numbers';
import { normalizeName } from '@app/services/normalize-name';
import { splitList } from '@app/services/server/choices';
import { get, post, type Request } from '@app/services/server/request';

/** Defines a chart of fleet activity: the request for its figures, and how to plot them. */
export interface FleetChart {
  title: string;
  /** Periods that the user can choose from, starting with the default. */
  periods: readonly string[];
  buildRequest: (dateRange: DateRange, user: { userId?: string; companyId?: string }) => Request;
  buildChart: (figures: never, period: string) => ChartWithVehicles;
}

export interface ChartWithVehicles extends Chart {
  /** VINs of the vehicles in each category. Without them, clicking a category does nothing. */
  vinsByCategory?: string[][];
}

interface DateRange {
  fromDate: string;
  toDate: string;
}

const millisecondsPerDay = 86_400_000;

/** Returns the UTC date range for a period such as "Yesterday". Unknown periods are treated like "1 Month". */
export function getDateRange(period: string, now = new Date()): DateRange {
  const daysAgo = (days: number) => toIsoDateUtc(new Date(now.getTime() - days * millisecondsPerDay));
  const today = toIsoDateUtc(now);
  if (period === 'Current') return { fromDate: today, toDate: today };
  if (period === 'Yesterday') return { fromDate: daysAgo(1), toDate: daysAgo(1) };
  if (period === 'Last 7 Days') return { fromDate: daysAgo(6), toDate: today };
  const oneMonthAgo = toIsoDateUtc(subtractMonth(now));
  return { fromDate: oneMonthAgo, toDate: today };
}

/** Returns the same day in the previous month, or the last day of that month if it has no such day. */
function subtractMonth(date: Date) {
  const monthAgo = new Date(date);
  monthAgo.setUTCMonth(date.getUTCMonth() - 1);
  // If a date doesn't exist, `Date` rolls over to the next month: 31 February ends up in March.
  const isPreviousMonthShorter = monthAgo.getUTCDate() !== date.getUTCDate();
  if (isPreviousMonthShorter) monthAgo.setUTCDate(0);
  return monthAgo;
}

const pastPeriods = ['Yesterday', 'Last 7 Days', '1 Month'] as const;
const periodsWithToday = ['Current', 'Yesterday', 'Last 7 Days'] as const;

/**
 * Whether a response is chart data rather than an error. Errors can be records too, but they don't contain any numbers.
 */
export function hasFigures(response: object) {
  const values = Object.values(response) as ({ count?: unknown } | null)[];
  // An empty record isn't an error. The server sends one if it has no data for the fleet.
  if (!values.length) return true;
  const figures = values.map(value => value?.count ?? value);
  return figures.some(figure => !Number.isNaN(parseFloat(String(figure))));
}

interface Measure {
  unit: string;
  parseFigure: (figure: string) => number;
}

const inWholeNumbers = (unit: string): Measure => ({ unit, parseFigure: parseWholeNumber });
const withDecimals = (unit: string): Measure => ({ unit, parseFigure: parseLeadingNumber });

/** Drops the minutes from a duration, so "12:40" becomes "12". Other figures stay as they are. */
const omitMinutes = (figure: unknown) => String(figure).split(':')[0];

/** Sorts vehicles by figure, highest first. If two are tied, the one that was later in the list comes first. */
const sortByFigure = <T extends { figure: string }>(vehicles: T[]) =>
  vehicles.toReversed().sort((a, b) => parseLeadingNumber(b.figure) - parseLeadingNumber(a.figure));

/** Defines a bar chart with one bar per vehicle, highest figure first. */
function topVehiclesChart(title: string, requestMode: string, colour: string, getMeasure: (period: string) => Measure) {
  return {
    title,
    periods: pastPeriods,
    buildRequest: (dateRange, { userId }) => post('/report/gettop5data', { userId, ...dateRange, mode: requestMode }),
    buildChart: (figures: Record<string, string>, period) => {
      const { unit, parseFigure } = getMeasure(period);
      const vehicles = sortByFigure(
        Object.entries(figures).map(([plateNo, figure]) => ({ plateNo, figure: omitMinutes(figure) })),
      );
      return {
        kind: 'bars',
        categories: vehicles.map(({ plateNo }) => plateNo),
        series: [{ name: title, values: vehicles.map(({ figure }) => parseFigure(figure)) }],
        colours: [colour],
        unit,
      };
    },
  } satisfies FleetChart;
}

export type VehiclesByRange = Record<string, { count: number | string; vehicle: string | string[] }>;

/** Renames ranges to match the defaults, because some servers send "40-80 km" instead of "40-80". */
function unifyRangeNames(vehiclesByRange: VehiclesByRange, defaultRanges: string[]): VehiclesByRange {
  const hasSameStart = (range: string, otherRange: string) => parseInt(range) === parseInt(otherRange);
  const renamedEntries = Object.entries(vehiclesByRange).map(([receivedName, vehicles]) => {
    const defaultName = defaultRanges.find(defaultRange => hasSameStart(defaultRange, receivedName));
    return [defaultName ?? receivedName, vehicles] as const;
  });
  return Object.fromEntries(renamedEntries);
}

/**
 * Defines a column chart that counts the vehicles in each range, such as "0-40". Ranges are in hours, kilometres or
 * km/h. The `defaultRanges` are shown even if the server leaves them out.
 */
function vehicleCountChart(title: string, requestMode: string, options: Partial<Chart>, defaultRanges: string[] = []) {
  return {
    title,
    periods: periodsWithToday,
    buildRequest: (dateRange, { userId }) =>
      post('/report/ChartSummaryData', { userId, ...dateRange, mode: requestMode }),
    buildChart: (receivedVehicles: VehiclesByRange) => {
      const vehiclesByRange = unifyRangeNames(receivedVehicles, defaultRanges);
      const ranges = [...new Set([...defaultRanges, ...Object.keys(vehiclesByRange)])];
      ranges.sort((a, b) => parseLeadingNumber(a) - parseLeadingNumber(b));
      return {
        kind: 'columns',
        categories: ranges.map(range => range.toUpperCase()),
        series: [{ name: 'Vehicles', values: ranges.map(range => parseWholeNumber(vehiclesByRange[range]?.count)) }],
        vinsByCategory: ranges.map(range => splitList(vehiclesByRange[range]?.vehicle)),
        tooltip: 'off',
        ...options,
      };
    },
  } satisfies FleetChart;
}

const alertChart = {
  title: 'Alert Count Summery',
  periods: periodsWithToday,
  buildRequest: (dateRange, { userId }) => get('/alert/alertcounts', { userId, ...dateRange }),
  buildChart: (counts: Record<string, number | string>) => ({
    kind: 'columns',
    categories: Object.keys(counts).map(type => (type === 'PreventiveMaintenance' ? 'PM' : type.toUpperCase())),
    series: [{ name: 'Alerts', values: Object.values(counts).map(parseWholeNumber) }],
    colours: ['#f7b921'],
  }),
} satisfies FleetChart;

/** Looks up the colour of a status, or grey if it's unknown. Spelling variants such as "No_transmission" work too. */
const getStatusColour = (status: string) =>
  Object.entries(statusColor).find(([name]) => normalizeName(name) === normalizeName(status))?.[1] ?? '#8b94a3';

const distributionChart = {
  title: 'Distribution Summary',
  periods: pastPeriods,
  buildRequest: (dateRange, { userId, companyId }) =>
    post('/report/totalHrsDistribution', {
      vin: 'All',
      companyId,
      branchId: companyId,
      currentDate: 'No',
      userId,
      ...dateRange,
    }),
  buildChart: (hoursByStatus: Record<string, number | string>, period) => {
    const hours = Object.values(hoursByStatus).map(parseLeadingNumber);
    const totalHours = hours.reduce((sum, value) => sum + value, 0);
    const toPercentage = (value: number) => {
      if (totalHours === 0) return 0;
      const tenthsOfPercent = Math.round((1000 * value) / totalHours);
      return tenthsOfPercent / 10;
    };
    const periodTexts: Record<string, string> = {
      Yesterday: 'YESTERDAY\nSTATUS',
      'Last 7 Days': 'LAST\n7 DAYS',
      '1 Month': 'LAST\n1 MONTH',
    };
    return {
      kind: 'ring',
      categories: Object.keys(hoursByStatus).map(status => status.toUpperCase()),
      series: [{ name: 'Percentage ', values: hours.map(toPercentage) }],
      unit: '%',
      colours: Object.keys(hoursByStatus).map(getStatusColour),
      centreText: periodTexts[period],
    };
  },
} satisfies FleetChart;

/** The charts that all fleet dashboards share, in display order. */
export const fleetCharts: FleetChart[] = [
  vehicleCountChart('Unused Vehicles Summary', 'unUsedAssetSummary', {
    colours: ['#8e4eeb'],
    categoryTitle: 'Hours',
    valueTitle: 'Vehicle Count',
  }),
  alertChart,
  vehicleCountChart(
    'Odometer Summary',
    'odometerSummary',
    { colours: ['#27aae2'], categoryTitle: 'Odometer (km)', valueTitle: 'Vehicles' },
    ['0-40', '40-80', '80-120', '120-160', '160-200', '200-240', '240-280', '280-320'],
  ),
  vehicleCountChart('Speedometer Summary', 'speedometerSummary', {
    colours: ['#009933'],
    categoryTitle: 'Speedometer (km/h)',
    valueTitle: 'Vehicles',
  }),
  distributionChart,
  topVehiclesChart('Top 5 Overspeed Vehicles', 'overSpeed', '#f58220', () => inWholeNumbers(' kmph')),
  topVehiclesChart('Top 5 Unused Assets', 'unUsedAsset', '#8e4eeb', period =>
    period === 'Yesterday' ? inWholeNumbers(' hours') : withDecimals(' days'),
  ),
  topVehiclesChart('Top 5 Engine Hours', 'engineHrs', '#1198aa', () => withDecimals(' hours')),
  topVehiclesChart('Top 5 Odometer Vehicles', 'odometer', '#27aae2', () => inWholeNumbers(' km')),
  topVehiclesChart('Top 5 Power Fail', 'powerFail', '#412525', () => inWholeNumbers(' Times')),
  topVehiclesChart('Top 5 Door Open', 'doorCount', '#FF851B', () => inWholeNumbers(' Times')),
];
