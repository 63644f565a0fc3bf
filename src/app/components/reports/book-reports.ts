import { FieldColumn } from '@app/blocks/data-grid/column';
import { EntryWithType } from '@app/components/books/entry';
import { reportPaths } from '@app/services/server/server-paths';
import { isRecordList } from '@app/services/server/server';
import { Report, defineReport, toUntypedColumns } from './report';
import { EntryReport, GroupReport, TripReportRow } from './rows';

export const tripReport = defineReport<TripReportRow>({
  menuName: 'fms_tripreport',
  title: 'Fms Trip Report',
  fields: ['plateNo', 'fromDate', 'toDate'],
  path: reportPaths.haulierTrips,
  route: 'fmsTripReport',
  columns: [
    { field: 'vin', title: 'Vehicle No' },
    { field: 'tripname', title: 'Trip Name' },
    { field: 'income', title: 'Income', kind: 'amount' },
    { field: 'expense', title: 'Expense', kind: 'amount' },
    { field: 'cost', title: 'Profit', kind: 'amount' },
    { field: 'startdate', title: 'Start Date', kind: 'date' },
    { field: 'enddate', title: 'End Date', kind: 'date' },
    { field: 'startlocation', title: 'Start Location' },
    { field: 'endlocation', title: 'End Location' },
    { field: 'distance', title: 'Distance', kind: 'number', unit: 'km' },
    { field: 'duration', title: 'Duration' },
    { field: 'status', title: 'Status' },
  ],
  pdf: { name: 'Fms Trip Report' },
});

const entryColumns: FieldColumn<EntryWithType>[] = [
  { field: 'vin', title: 'Vehicle No' },
  { field: 'tripname', title: 'Trip Name' },
  { field: 'transaction', title: 'Type' },
  { field: 'incomeandexpense', title: 'Group' },
  { field: 'cost', title: 'Cost', kind: 'amount' },
  { field: 'transactiondt', title: 'Date', kind: 'date' },
  { field: 'description', title: 'Description' },
];

const entryList = defineReport<EntryWithType>({
  menuName: 'incomeandexpense_report',
  title: 'Income and Expense Report',
  fields: ['plateNo', 'tripname', 'fromDate', 'toDate'],
  path: reportPaths.entries,
  route: 'incomeandexpense',
  columns: entryColumns,
  loadView: () => import('./result/incomeandexpense-report.component').then(m => m.IncomeandexpenseReportComponent),
  pdf: { name: 'Income and Expense Report' },
});

/** Income and expense report. Some servers only send the entries, without a summary. */
export const entryReport: Report = {
  ...entryList,
  parse(response) {
    const report = Array.isArray(response) ? { entries: response } : (response ?? {});
    const { entries, summary } = report as Partial<EntryReport>;
    const data = entryList.parse(entries);
    if (!data) return undefined;
    const { rows, columns } = data;
    return { rows, columns, viewInputs: { expensedetails: { entries: rows, summary }, columns } };
  },
};

/** PDF row with a vehicle's total for one group. */
interface GroupTotal {
  group: string;
  vin: string;
  cost: string;
  entries: number;
}

const groupColumns: FieldColumn<GroupTotal>[] = [
  { field: 'group', title: 'Group' },
  { field: 'vin', title: 'Vehicle No' },
  { field: 'cost', title: 'Cost', kind: 'amount' },
  { field: 'entries', title: 'Entries', kind: 'number' },
];

/**
 * Whether the response has the three parts of a group report, the first of which maps each group to a list of vehicles.
 */
const isGroupReport = (response: unknown): response is GroupReport =>
  isRecordList(response) && response.length >= 3 && Object.values(response[0]).every(Array.isArray);

export const groupReport: Report = {
  menuName: 'Income and Expense Group Report',
  title: 'Income and Expense Group Report',
  fields: ['plateNo', 'fromDate', 'toDate'],
  path: reportPaths.entryGroups,
  route: 'incomeandexpensegroup',
  parse(response) {
    if (!isGroupReport(response)) return undefined;
    const [vehiclesByGroup] = response;
    const rows = Object.entries(vehiclesByGroup).flatMap(([group, vehicles]) =>
      vehicles.map(([vin, cost, entryCount]): GroupTotal => ({ group, vin, cost, entries: entryCount })),
    );
    return {
      rows,
      columns: toUntypedColumns(groupColumns),
      viewInputs: { incomeandexpense: response },
    };
  },
  loadView: () =>
    import('./result/incomeandexpensegroup-report.component').then(m => m.IncomeandexpensegroupReportComponent),
  pdf: { name: 'Income and Expense Group Report' },
};
