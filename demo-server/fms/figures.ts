import type { Figures, TripFigures } from '@app/fms/overview/fms-dashboard/figures';
import type { EntryReport, GroupReport, GroupRow, TripReportRow } from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/provisional-paths.ts';
import type { StringFields, Routes } from '../routes.ts';
import {
  formatAmount,
  balanceInCents,
  entriesBetween,
  entriesOfTrip,
  onlyExpenses,
  onlyIncomes,
  toListedEntry,
  toListedTrip,
  formatSignedAmount,
  summarize,
  tripsBetween,
} from '../world/books.ts';
import type { Entry, World } from '../world.ts';

const colours = ['#2f6f9f', '#e0a03a', '#4f9d69', '#b5546a', '#7a6bb0', '#3aa3a3', '#c9733d', '#7d8791'];
/** The quotes are part of the text. */
const noData = '"No Data"';

/** Creates charts and reports from the expenses and incomes that hauliers have entered. */
export function addHaulierFigureRoutes(routes: Routes, world: World) {
  addChartRoutes(routes, world);
  addReportRoutes(routes, world);
}

const getGroupName = ({ group }: Entry) => group.name;
const getPlateNo = ({ plateNo }: Entry) => plateNo;

/** Groups the entries by a name, such as the plate of their vehicle. Returns pairs of a name and its entries. */
function groupEntries(entries: readonly Entry[], getName: (entry: Entry) => string) {
  const entriesByName = new Map<string, Entry[]>();
  for (const entry of entries) {
    const name = getName(entry);
    entriesByName.set(name, [...(entriesByName.get(name) ?? []), entry]);
  }
  return [...entriesByName];
}

/** A slice of a pie chart, with its amount in the smallest coin of the currency. */
type Slice = [name: string, cents: number];

function addChartRoutes({ fms }: Routes, world: World) {
  const addChart = (path: string, buildSlices: (entries: Entry[]) => Slice[]) =>
    fms.get(`/dashboard/${path}`, ({ query }): Figures | string => {
      const slices = buildSlices(entriesBetween(world, query.companyid, query.fdate, query.tdate))
        .filter(([, cents]) => cents !== 0)
        .sort(([, a], [, b]) => Math.abs(b) - Math.abs(a));
      if (!slices.length) return noData;
      return {
        color: slices.map((_, i) => colours[i % colours.length]),
        type: slices.map(([name, cents]) => [name, Number(formatAmount(cents))]),
      };
    });
  const sumByName = (entries: readonly Entry[], getName: (entry: Entry) => string) =>
    groupEntries(entries, getName).map(([name, entriesWithName]): Slice => [name, balanceInCents(entriesWithName)]);

  addChart('getFmsOverAllExpense', entries => sumByName(onlyExpenses(entries), getGroupName));
  addChart('getFmsVehicleExpense', entries => sumByName(onlyExpenses(entries), getPlateNo));
  addChart('getFmsFuelExpense', entries => {
    const fuelExpenses = onlyExpenses(entries).filter(({ group }) => /fuel|diesel|petrol/i.test(group.name));
    return sumByName(fuelExpenses, getPlateNo);
  });
  addChart('getFmsOverAllIncome', entries => sumByName(onlyIncomes(entries), getGroupName));
  addChart('getFmsVehicleIncome', entries => sumByName(onlyIncomes(entries), getPlateNo));
  addChart('getFmsProfitVehicle', entries => sumByName(entries, getPlateNo).filter(([, cents]) => cents > 0));
  addChart('getFmsLossVehicle', entries => sumByName(entries, getPlateNo).filter(([, cents]) => cents < 0));

  fms.get('/dashboard/getTripChart', ({ query }): TripFigures | string => {
    const trips = tripsBetween(world, query.companyid, query.fdate, query.tdate);
    if (!trips.length) return noData;
    const openCount = trips.filter(({ end }) => !end.time).length;
    const completedCount = trips.length - openCount;
    return {
      color: colours.slice(0, 2),
      type: [
        ['Completed', completedCount],
        ['Open', openCount],
      ],
      count: [{ open: openCount, close: completedCount }],
    };
  });

  fms.get('/dashboard/getOverAllIncomeAndExpense', ({ query }) => {
    const entries = entriesBetween(world, query.companyid, query.fdate, query.tdate);
    return entries.length ? [summarize(entries)] : noData;
  });
}

interface ReportRequest extends StringFields {
  /** A plate, the VIN of a vehicle that was selected on the map, or "All". */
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
  /** Returns the entries for the requested vehicle and period, oldest first. */
  const findEntries = (request: ReportRequest) =>
    entriesBetween(world, request.companyId, request.fromDate, request.toDate)
      .filter(({ plateNo }) => isRequestedVehicle(request, plateNo))
      .sort((a, b) => a.time.localeCompare(b.time));

  addReport(reportPaths.haulierTrips, request =>
    tripsBetween(world, request.companyId, request.fromDate, request.toDate)
      .filter(({ plateNo }) => isRequestedVehicle(request, plateNo))
      .map((trip): TripReportRow => {
        const entries = entriesOfTrip(world, trip);
        return {
          ...toListedTrip(world, trip),
          income: formatAmount(balanceInCents(onlyIncomes(entries))),
          expense: formatAmount(balanceInCents(onlyExpenses(entries))),
        };
      }),
  );

  addReport(reportPaths.entries, (request): EntryReport => {
    const { tripname: requestedTrip } = request;
    const entries = findEntries(request).filter(({ tripName }) => !requestedTrip || tripName === requestedTrip);
    return {
      entries: entries.map(entry => ({ ...toListedEntry(entry), transaction: entry.group.transaction })),
      summary: summarize(entries),
    };
  });

  addReport(reportPaths.entryGroups, (request): GroupReport => {
    const entries = findEntries(request);
    const groups = groupEntries([...onlyIncomes(entries), ...onlyExpenses(entries)], getGroupName);
    const buildVehicleRows = (entriesOfGroup: Entry[]) =>
      groupEntries(entriesOfGroup, getPlateNo).map(([plateNo, entriesOfVehicle]): GroupRow => [
        plateNo,
        formatAmount(balanceInCents(entriesOfVehicle)),
        entriesOfVehicle.length,
      ]);
    const { List: profitOrLoss, value } = summarize(entries);
    return [
      Object.fromEntries(groups.map(([name, entriesOfGroup]) => [name, buildVehicleRows(entriesOfGroup)])),
      Object.fromEntries(
        groups.map(([name, entriesOfGroup]) => [name, formatSignedAmount(balanceInCents(entriesOfGroup))]),
      ),
      {
        'Total Income': formatAmount(balanceInCents(onlyIncomes(entries))),
        'Total Expense': formatAmount(balanceInCents(onlyExpenses(entries))),
        [profitOrLoss]: value,
      },
    ];
  });
}
