import type { Figures, TripFigures } from '@app/fms/overview/fms-dashboard/figures';
import type { EntryReport, GroupReport, GroupRow, TripReportRow } from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/provisional-paths.ts';
import type { StringFields, Routes } from '../routes.ts';
import {
  formatUnsignedAmount,
  calculateBalanceInCents,
  listEntriesBetween,
  listTripEntries,
  selectExpenses,
  selectIncomes,
  toListedEntry,
  toListedTrip,
  formatSignedAmount,
  summarizeEntries,
  listTripsBetween,
} from '../world/books.ts';
import type { Entry, World } from '../world.ts';

const colours = ['#2f6f9f', '#e0a03a', '#4f9d69', '#b5546a', '#7a6bb0', '#3aa3a3', '#c9733d', '#7d8791'];
const noData = '"No Data"';

/** Creates charts and reports from the entries of hauliers. */
export function figures(routes: Routes, world: World) {
  addChartRoutes(routes, world);
  addReportRoutes(routes, world);
}

const groupNameOf = ({ group }: Entry) => group.name;
const plateNoOf = ({ plateNo }: Entry) => plateNo;

/** Groups the entries by a name, such as that of their vehicle. Returns pairs of a name and its entries. */
function groupEntries(entries: readonly Entry[], nameOf: (entry: Entry) => string) {
  const groups = new Map<string, Entry[]>();
  for (const entry of entries) {
    const name = nameOf(entry);
    groups.set(name, [...(groups.get(name) ?? []), entry]);
  }
  return [...groups];
}

/** A slice of a pie chart. Its value is in the smallest coin, such as cents. */
type Slice = [name: string, coins: number];

function addChartRoutes({ fms }: Routes, world: World) {
  const addChart = (path: string, buildSlices: (entries: Entry[]) => Slice[]) =>
    fms.get(`/dashboard/${path}`, ({ query }): Figures | string => {
      const slices = buildSlices(listEntriesBetween(world, query.companyid, query.fdate, query.tdate))
        .filter(([, coins]) => coins)
        .sort(([, a], [, b]) => Math.abs(b) - Math.abs(a));
      if (!slices.length) return noData;
      return {
        color: slices.map((_, i) => colours[i % colours.length]),
        type: slices.map(([name, coins]) => [name, Number(formatUnsignedAmount(coins))]),
      };
    });
  const sumEntries = (entries: readonly Entry[], nameOf: (entry: Entry) => string) =>
    groupEntries(entries, nameOf).map(([name, entriesOfName]): Slice => [name, calculateBalanceInCents(entriesOfName)]);

  addChart('getFmsOverAllExpense', entries => sumEntries(selectExpenses(entries), groupNameOf));
  addChart('getFmsVehicleExpense', entries => sumEntries(selectExpenses(entries), plateNoOf));
  addChart('getFmsFuelExpense', entries => {
    const fuelExpenses = selectExpenses(entries).filter(({ group }) => /fuel|diesel|petrol/i.test(group.name));
    return sumEntries(fuelExpenses, plateNoOf);
  });
  addChart('getFmsOverAllIncome', entries => sumEntries(selectIncomes(entries), groupNameOf));
  addChart('getFmsVehicleIncome', entries => sumEntries(selectIncomes(entries), plateNoOf));
  addChart('getFmsProfitVehicle', entries => sumEntries(entries, plateNoOf).filter(([, coins]) => coins > 0));
  addChart('getFmsLossVehicle', entries => sumEntries(entries, plateNoOf).filter(([, coins]) => coins < 0));

  fms.get('/dashboard/getTripChart', ({ query }): TripFigures | string => {
    const trips = listTripsBetween(world, query.companyid, query.fdate, query.tdate);
    if (!trips.length) return noData;
    const open = trips.filter(({ end }) => !end.time).length;
    const completed = trips.length - open;
    return {
      color: colours.slice(0, 2),
      type: [
        ['Completed', completed],
        ['Open', open],
      ],
      count: [{ open, close: completed }],
    };
  });

  fms.get('/dashboard/getOverAllIncomeAndExpense', ({ query }) => {
    const entries = listEntriesBetween(world, query.companyid, query.fdate, query.tdate);
    return entries.length ? [summarizeEntries(entries)] : noData;
  });
}

interface ReportRequest extends StringFields {
  /** A plate, the VIN of a vehicle that was chosen on the map, or "All". */
  vin: string;
  companyId: string;
  fromDate: string;
  toDate: string;
}

function addReportRoutes({ web, fms }: Routes, world: World) {
  const addReport = (path: string, buildReport: (request: ReportRequest) => unknown) => {
    web.post<ReportRequest>(path, ({ body }) => buildReport(body));
    fms.post<ReportRequest>(path, ({ body }) => buildReport(body));
  };

  const isRequestedVehicle = ({ vin }: ReportRequest, plateNo: string) =>
    vin === 'All' || vin === plateNo || world.vehicle(vin)?.record.plateNo === plateNo;
  /** Oldest entries first. */
  const findEntries = (request: ReportRequest) =>
    listEntriesBetween(world, request.companyId, request.fromDate, request.toDate)
      .filter(({ plateNo }) => isRequestedVehicle(request, plateNo))
      .sort((a, b) => a.time.localeCompare(b.time));

  addReport(reportPaths.haulierTrips, request =>
    listTripsBetween(world, request.companyId, request.fromDate, request.toDate)
      .filter(({ plateNo }) => isRequestedVehicle(request, plateNo))
      .map((trip): TripReportRow => {
        const entries = listTripEntries(world, trip);
        return {
          ...toListedTrip(world, trip),
          income: formatUnsignedAmount(calculateBalanceInCents(selectIncomes(entries))),
          expense: formatUnsignedAmount(calculateBalanceInCents(selectExpenses(entries))),
        };
      }),
  );

  addReport(reportPaths.entries, (request): EntryReport => {
    const { tripname } = request;
    const entries = findEntries(request).filter(({ tripName }) => !tripname || tripName === tripname);
    return {
      entries: entries.map(entry => ({ ...toListedEntry(entry), transaction: entry.group.transaction })),
      summary: summarizeEntries(entries),
    };
  });

  addReport(reportPaths.entryGroups, (request): GroupReport => {
    const entries = findEntries(request);
    const groups = groupEntries([...selectIncomes(entries), ...selectExpenses(entries)], groupNameOf);
    const buildRows = (entriesOfGroup: Entry[]) =>
      groupEntries(entriesOfGroup, plateNoOf).map(([plateNo, entriesOfVehicle]): GroupRow => [
        plateNo,
        formatUnsignedAmount(calculateBalanceInCents(entriesOfVehicle)),
        entriesOfVehicle.length,
      ]);
    const { List: profitOrLoss, value } = summarizeEntries(entries);
    return [
      Object.fromEntries(groups.map(([name, entriesOfGroup]) => [name, buildRows(entriesOfGroup)])),
      Object.fromEntries(
        groups.map(([name, entriesOfGroup]) => [name, formatSignedAmount(calculateBalanceInCents(entriesOfGroup))]),
      ),
      {
        'Total Income': formatUnsignedAmount(calculateBalanceInCents(selectIncomes(entries))),
        'Total Expense': formatUnsignedAmount(calculateBalanceInCents(selectExpenses(entries))),
        [profitOrLoss]: value,
      },
    ];
  });
}
