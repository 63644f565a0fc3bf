import type { Page } from '@playwright/test';
import { columnFilter, logInBackOffice, openPage } from '../e2e/fixtures.ts';
import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  atMost,
  newPage,
  openReferencePage,
  printResults,
  ratioToReference,
  recordMainThread,
  type BenchmarkContext,
  type FigureRow,
} from './measure.ts';

const invoiceCount = 200_000;
/**
 * Returns a different amount for each invoice. Multiplying by a prime shuffles the amounts, and the last invoice ends
 * up with the smallest one.
 */
const createAmount = (index: number) => {
  const prime = 7919;
  return (((index + 1) * prime) % invoiceCount).toFixed(2);
};

const getInvoiceNo = (index: number) => `SI-${100_000 + index}`;

/** About as many invoices as a large business accumulates over several years. */
const invoices = Array.from({ length: invoiceCount }, (_, i) => ({
  headerid: i,
  dealerid: `dealer${i % 5000}`,
  invoiceno: getInvoiceNo(i),
  invoicedate: new Date(Date.UTC(2020, 0, 1 + Math.floor(i / 100))).toISOString().slice(0, 10),
  noofunits: String(1 + (i % 90)),
  invoiceamount: createAmount(i),
  totalamountreceived: '0.00',
  balanceamount: createAmount(i),
}));

/** How long each step keeps the page from responding to keys and clicks, in milliseconds. */
interface Figures {
  opening: number;
  sorting: number;
  filtering: number;
}

const figureRows: FigureRow<Figures>[] = [
  { figure: 'opening', label: 'Opening', unit: 'ms', goal: ratioToReference(atMost(2)) },
  { figure: 'sorting', label: 'Sorting by an amount', unit: 'ms', goal: ratioToReference(atMost(4)) },
  { figure: 'filtering', label: 'Filtering', unit: 'ms', goal: ratioToReference(atMost(4)) },
];

/** Column headings, which differ between the app and the reference page. */
interface ColumnNames {
  amount: string;
  invoiceNo: string;
}

async function measurePage(page: Page, columns: ColumnNames, openList: () => Promise<unknown>): Promise<Figures> {
  /**
   * Runs a step and waits for the expected invoice to appear in the first row. Returns how many milliseconds the page
   * was blocked in total.
   */
  const measureBlockedTime = async (runStep: () => Promise<unknown>, expectedInvoiceNo: string) => {
    const { longTasks } = await recordMainThread(page, async () => {
      await runStep();
      await page.locator('.ag-row[row-index="0"]', { hasText: expectedInvoiceNo }).waitFor();
      const delayOfLongTaskReports = 500;
      await page.waitForTimeout(delayOfLongTaskReports);
    });
    return longTasks.reduce((sum, time) => sum + time, 0);
  };
  const firstInvoiceNo = getInvoiceNo(0);
  const invoiceNoWithSmallestAmount = getInvoiceNo(invoiceCount - 1);
  const searchedInvoiceNo = getInvoiceNo(50_000);
  const sortByAmount = () => page.getByRole('columnheader', { name: columns.amount }).click();
  const filterByInvoiceNo = () => columnFilter(page, columns.invoiceNo).fill(searchedInvoiceNo);
  const figures = {
    opening: await measureBlockedTime(openList, firstInvoiceNo),
    sorting: await measureBlockedTime(sortByAmount, invoiceNoWithSmallestAmount),
    filtering: await measureBlockedTime(filterByInvoiceNo, searchedInvoiceNo),
  };
  await page.close();
  return figures;
}

// Defined in reference-list.html.
declare function openList(path: string): Promise<void>;

/** Measures how long the page is blocked by opening, sorting and filtering a very long list. */
export default async function measureLongList(context: BenchmarkContext) {
  context.server.demo.respondWith(serverPaths.salesInvoices, invoices);
  const appPage = await newPage(context);
  await logInBackOffice(appPage);
  const appFigures = await measurePage(appPage, { amount: 'Invoice Amount', invoiceNo: 'Invoice No' }, () =>
    openPage(appPage, 'Invoice sales'),
  );

  const library = 'ag-grid-community/dist/ag-grid-community.min.js';
  const referencePage = await openReferencePage(context, 'reference-list.html', library);
  const path = `/fleettracking${serverPaths.salesInvoices}`;
  const referenceFigures = await measurePage(referencePage, { amount: 'Invoiceamount', invoiceNo: 'Invoiceno' }, () =>
    referencePage.evaluate(path => openList(path), path),
  );
  printResults(`A list of ${invoiceCount} records`, figureRows, appFigures, referenceFigures);
}
