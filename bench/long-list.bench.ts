import type { Page } from '@playwright/test';
import { columnFilter, logInDealer, openPage } from '../e2e/fixtures.ts';
import { provisionalPaths } from '../src/app/services/server/provisional-paths.ts';
import { newPage, openBarePage, printResults, recordMainThread, type BenchmarkContext, type Goal } from './measure.ts';

const invoiceCount = 200_000;
/** Returns a different amount for each invoice, in no particular order. The last invoice has the smallest one. */
const createAmount = (i: number) => (((i + 1) * 7919) % invoiceCount).toFixed(2);

/** As many invoices as a large business has after some years. */
const invoices = Array.from({ length: invoiceCount }, (_, i) => ({
  headerid: i,
  dealerid: `dealer${i % 5000}`,
  invoiceno: `SI-${100_000 + i}`,
  invoicedate: new Date(Date.UTC(2020, 0, 1 + Math.floor(i / 100))).toISOString().slice(0, 10),
  noofunits: String(1 + (i % 90)),
  invoiceamount: createAmount(i),
  totalamountreceived: '0.00',
  balanceamount: createAmount(i),
}));

/** The milliseconds for which each step blocks the page, so that it doesn't respond to keys and clicks. */
interface Figures {
  opening: number;
  sorting: number;
  filtering: number;
}

const goals: Goal<Figures>[] = [
  { figure: 'opening', label: 'Opening', unit: 'ms', goal: 'ratio 2 at most', isMet: (_, ratio) => ratio <= 2 },
  {
    figure: 'sorting',
    label: 'Sorting by an amount',
    unit: 'ms',
    goal: 'ratio 4 at most',
    isMet: (_, ratio) => ratio <= 4,
  },
  { figure: 'filtering', label: 'Filtering', unit: 'ms', goal: 'ratio 4 at most', isMet: (_, ratio) => ratio <= 4 },
];

interface ColumnNames {
  amount: string;
  invoiceNo: string;
}

async function measurePage(page: Page, columns: ColumnNames, openList: () => Promise<unknown>): Promise<Figures> {
  /** Runs a step until the expected invoice is in the first row. */
  const measureBlocking = async (runStep: () => Promise<unknown>, expectedInvoiceNo: string) => {
    const { longTasks } = await recordMainThread(page, async () => {
      await runStep();
      await page.locator('.ag-row[row-index="0"]', { hasText: expectedInvoiceNo }).waitFor();
      // The browser reports long tasks with a short delay.
      await page.waitForTimeout(500);
    });
    return longTasks.reduce((sum, time) => sum + time, 0);
  };
  const sortByAmount = () => page.getByRole('columnheader', { name: columns.amount }).click();
  const filterByInvoiceNo = () => columnFilter(page, columns.invoiceNo).fill('SI-150000');
  const figures = {
    opening: await measureBlocking(openList, 'SI-100000'),
    sorting: await measureBlocking(sortByAmount, 'SI-299999'),
    filtering: await measureBlocking(filterByInvoiceNo, 'SI-150000'),
  };
  await page.close();
  return figures;
}

// Defined in bare-list.html.
declare function openList(path: string): Promise<void>;

/** Measures the list of all invoices. */
export default async function measureLongList(context: BenchmarkContext) {
  context.server.demo.respondWith(provisionalPaths.salesInvoices, invoices);
  const appPage = await newPage(context);
  await logInDealer(appPage, 'qenta-sa');
  const appFigures = await measurePage(appPage, { amount: 'Invoice Amount', invoiceNo: 'Invoice No' }, () =>
    openPage(appPage, 'Invoice sales'),
  );

  const library = 'ag-grid-community/dist/ag-grid-community.min.js';
  const barePage = await openBarePage(context, 'bare-list.html', library);
  const path = `/fleettracking${provisionalPaths.salesInvoices}`;
  const bareFigures = await measurePage(barePage, { amount: 'Invoiceamount', invoiceNo: 'Invoiceno' }, () =>
    barePage.evaluate(path => openList(path), path),
  );
  printResults(`A list of ${invoiceCount} records`, goals, appFigures, bareFigures);
}
