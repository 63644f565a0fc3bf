import type { Figures, TripFigures } from '@app/fms/overview/fms-dashboard/figures';
import type { EntryReport, GroupReport, GroupRow, TripReportRow } from '@app/components/reports/rows';
import { reportPaths } from '../../src/app/services/server/open-paths.ts';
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
const none = '"No Data"';

const byGroup = ({ group }: Entry) => group.name;
const byVehicle = ({ plateNo }: Entry) => plateNo;

function split(entries: readonly Entry[], name: (entry: Entry) => string) {
  const parts = new Map<string, Entry[]>();
  for (const entry of entries) parts.set(name(entry), [...(parts.get(name(entry)) ?? []), entry]);
  return [...parts];
}

/** What the dashboard and the reports of hauliers make of their books. */
export function figures(routes: Routes, world: World) {
  charts(routes, world);
  reports(routes, world);
}

function charts({ fms }: Routes, world: World) {
  const chart = (path: string, slicesOf: (entries: Entry[]) => [string, number][]) =>
    fms.get(`/dashboard/${path}`, ({ query }): Figures | string => {
      const slices = slicesOf(entriesBetween(world, query.companyid, query.fdate, query.tdate))
        .filter(([, coins]) => coins)
        .sort(([, a], [, b]) => Math.abs(b) - Math.abs(a));
      if (!slices.length) return none;
      return {
        color: slices.map((_, i) => colours[i % colours.length]),
        type: slices.map(([name, coins]) => [name, Number(formatAmount(coins))]),
      };
    });
  const slices = (entries: readonly Entry[], name: (entry: Entry) => string) =>
    split(entries, name).map(([name, part]): [string, number] => [name, balanceInCents(part)]);

  chart('getFmsOverAllExpense', entries => slices(onlyExpenses(entries), byGroup));
  chart('getFmsVehicleExpense', entries => slices(onlyExpenses(entries), byVehicle));
  chart('getFmsFuelExpense', entries =>
    slices(
      onlyExpenses(entries).filter(({ group }) => /fuel|diesel|petrol/i.test(group.name)),
      byVehicle,
    ),
  );
  chart('getFmsOverAllIncome', entries => slices(onlyIncomes(entries), byGroup));
  chart('getFmsVehicleIncome', entries => slices(onlyIncomes(entries), byVehicle));
  chart('getFmsProfitVehicle', entries => slices(entries, byVehicle).filter(([, coins]) => coins > 0));
  chart('getFmsLossVehicle', entries => slices(entries, byVehicle).filter(([, coins]) => coins < 0));

  fms.get('/dashboard/getTripChart', ({ query }): TripFigures | string => {
    const trips = tripsBetween(world, query.companyid, query.fdate, query.tdate);
    const open = trips.filter(({ end }) => !end.time).length;
    const close = trips.length - open;
    if (!trips.length) return none;
    return {
      color: colours.slice(0, 2),
      type: [
        ['Completed', close],
        ['Open', open],
      ],
      count: [{ open, close }],
    };
  });

  fms.get('/dashboard/getOverAllIncomeAndExpense', ({ query }) => {
    const entries = entriesBetween(world, query.companyid, query.fdate, query.tdate);
    return entries.length ? [summarize(entries)] : none;
  });
}

/** A vehicle is named by its plate, or chosen on the map by its VIN. */
interface Asked extends StringFields {
  vin: string;
  companyId: string;
  fromDate: string;
  toDate: string;
}

function reports({ web, fms }: Routes, world: World) {
  const report = (path: string, read: (asked: Asked) => unknown) => {
    web.post<Asked>(path, ({ body }) => read(body));
    fms.post<Asked>(path, ({ body }) => read(body));
  };
  const isAbout =
    ({ vin }: Asked) =>
    ({ plateNo }: Pick<Entry, 'plateNo'>) =>
      ['All', plateNo].includes(vin) || world.vehicle(vin)?.record.plateNo === plateNo;
  const entriesFor = (asked: Asked) =>
    entriesBetween(world, asked.companyId, asked.fromDate, asked.toDate)
      .filter(isAbout(asked))
      .sort((a, b) => a.time.localeCompare(b.time));

  report(reportPaths.haulierTrips, asked =>
    tripsBetween(world, asked.companyId, asked.fromDate, asked.toDate)
      .filter(isAbout(asked))
      .map((trip): TripReportRow => {
        const entries = entriesOfTrip(world, trip);
        const [income, expense] = [onlyIncomes(entries), onlyExpenses(entries)].map(part => formatAmount(balanceInCents(part)));
        return { ...toListedTrip(world, trip), income, expense };
      }),
  );

  report(reportPaths.entries, (asked): EntryReport => {
    const entries = entriesFor(asked).filter(({ tripName }) => !asked.tripname || tripName === asked.tripname);
    return {
      entries: entries.map(entry => ({ ...toListedEntry(entry), transaction: entry.group.transaction })),
      summary: summarize(entries),
    };
  });

  report(reportPaths.entryGroups, (asked): GroupReport => {
    const entries = entriesFor(asked);
    const groups = split([...onlyIncomes(entries), ...onlyExpenses(entries)], byGroup);
    const { List, value } = summarize(entries);
    return [
      Object.fromEntries(
        groups.map(([name, group]) => [
          name,
          split(group, byVehicle).map(([vin, part]): GroupRow => [vin, formatAmount(balanceInCents(part)), part.length]),
        ]),
      ),
      Object.fromEntries(groups.map(([name, group]) => [name, formatSignedAmount(balanceInCents(group))])),
      {
        'Total Income': formatAmount(balanceInCents(onlyIncomes(entries))),
        'Total Expense': formatAmount(balanceInCents(onlyExpenses(entries))),
        [List]: value,
      },
    ];
  });
}
