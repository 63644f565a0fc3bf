import type { PieData, TripPieData } from '@app/fms/overview/fms-dashboard/figures';
import type { EntryReport, GroupReport, GroupRow, TripReportRow } from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/server-paths.ts';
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
/** The double quotes are part of the response. */
const noData = '"No Data"';

/** Endpoints for charts and reports about hauliers' trips, income and expenses. */
export function addHaulierFigureRoutes(routes: Routes, world: World) {
  addChartRoutes(routes, world);
  addReportRoutes(routes, world);
}

const getGroupName = ({ group }: Entry) => group.name;
const getPlateNo = ({ plateNo }: Entry) => plateNo;

/**
 * Groups entries by the name that `getName` returns, e.g. the vehicle's plate number. Returns `[name, entries]` pairs.
 */
function groupEntries(entries: readonly Entry[], getName: (entry: Entry) => string) {
  const entriesByName = new Map<string, Entry[]>();
  for (const entry of entries) {
    const name = getName(entry);
    entriesByName.set(name, [...(entriesByName.get(name) ?? []), entry]);
  }
  return [...entriesByName];
}

/** A pie chart slice. `cents` is in hundredths of the currency unit, and negative if expenses exceed income. */
type Slice = [name: string, cents: number];

function addChartRoutes({ fms }: Routes, world: World) {
  const addChart = (path: string, buildSlices: (entries: Entry[]) => Slice[]) =>
    fms.get(`/dashboard/${path}`, ({ query }): PieData | string => {
      const slices = buildSlices(listEntriesBetween(world, query.companyid, query.fdate, query.tdate))
        .filter(([, cents]) => cents !== 0)
        .sort(([, a], [, b]) => Math.abs(b) - Math.abs(a));
      if (!slices.length) return noData;
      return {
        color: slices.map((_, i) => colours[i % colours.length]),
        type: slices.map(([name, cents]) => [name, Number(formatUnsignedAmount(cents))]),
      };
    });
  const sumByName = (entries: readonly Entry[], getName: (entry: Entry) => string) =>
    groupEntries(entries, getName).map(([name, entriesWithName]): Slice => [
      name,
      calculateBalanceInCents(entriesWithName),
    ]);

  addChart('getFmsOverAllExpense', entries => sumByName(selectExpenses(entries), getGroupName));
  addChart('getFmsVehicleExpense', entries => sumByName(selectExpenses(entries), getPlateNo));
  addChart('getFmsFuelExpense', entries => {
    const fuelExpenses = selectExpenses(entries).filter(({ group }) => /fuel|diesel|petrol/i.test(group.name));
    return sumByName(fuelExpenses, getPlateNo);
  });
  addChart('getFmsOverAllIncome', entries => sumByName(selectIncomes(entries), getGroupName));
  addChart('getFmsVehicleIncome', entries => sumByName(selectIncomes(entries), getPlateNo));
  addChart('getFmsProfitVehicle', entries => sumByName(entries, getPlateNo).filter(([, cents]) => cents > 0));
  addChart('getFmsLossVehicle', entries => sumByName(entries, getPlateNo).filter(([, cents]) => cents < 0));

  fms.get('/dashboard/getTripChart', ({ query }): TripPieData | string => {
    const trips = listTripsBetween(world, query.companyid, query.fdate, query.tdate);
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
    const entries = listEntriesBetween(world, query.companyid, query.fdate, query.tdate);
    return entries.length ? [summarizeEntries(entries)] : noData;
  });
}

interface ReportRequest extends StringFields {
  /** A plate number or a VIN, depending on where the report was opened. "All" stands for the whole fleet. */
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
    const { tripname: requestedTrip } = request;
    const entries = findEntries(request).filter(({ tripName }) => !requestedTrip || tripName === requestedTrip);
    return {
      entries: entries.map(entry => ({ ...toListedEntry(entry), transaction: entry.group.transaction })),
      summary: summarizeEntries(entries),
    };
  });

  addReport(reportPaths.entryGroups, (request): GroupReport => {
    const entries = findEntries(request);
    const groups = groupEntries([...selectIncomes(entries), ...selectExpenses(entries)], getGroupName);
    const buildVehicleRows = (entriesOfGroup: Entry[]) =>
      groupEntries(entriesOfGroup, getPlateNo).map(([plateNo, entriesOfVehicle]): GroupRow => [
        plateNo,
        formatUnsignedAmount(calculateBalanceInCents(entriesOfVehicle)),
        entriesOfVehicle.length,
      ]);
    const { List: profitOrLoss, value } = summarizeEntries(entries);
    return [
      Object.fromEntries(groups.map(([name, entriesOfGroup]) => [name, buildVehicleRows(entriesOfGroup)])),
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
