import type { Page } from '@playwright/test';
import { filter, logInDealer, openPage } from '../e2e/fixtures.ts';
import { openPaths } from '../src/app/services/server/open-paths.ts';
import { newPage, noting, openBare, report, type Setting, type Wanted } from './measure.ts';

/** Their amounts are mixed, and the last one is the smallest. */
const amount = (i: number) => (((i + 1) * 7919) % 200_000).toFixed(2);

/** Some years of a large business. */
const invoices = Array.from({ length: 200_000 }, (_, i) => ({
  headerid: i,
  dealerid: `dealer${i % 5000}`,
  invoiceno: `SI-${100_000 + i}`,
  invoicedate: new Date(Date.UTC(2020, 0, 1 + Math.floor(i / 100))).toISOString().slice(0, 10),
  noofunits: String(1 + (i % 90)),
  invoiceamount: amount(i),
  totalamountreceived: '0.00',
  balanceamount: amount(i),
}));

/** The milliseconds for which the page takes no key and no click. */
interface Figures {
  open: number;
  sort: number;
  filter: number;
}

const wanted: Wanted<Figures>[] = [
  ['The list opens', 'open', 'ms', (_, ratio) => ratio <= 2, 'twice at most'],
  ['It is sorted by an amount', 'sort', 'ms', (_, ratio) => ratio <= 4, '4 times at most'],
  ['It is filtered', 'filter', 'ms', (_, ratio) => ratio <= 4, '4 times at most'],
];

async function measure(page: Page, names: { amount: string; number: string }, open: () => Promise<unknown>) {
  const busy = async (run: () => Promise<unknown>, first: string) => {
    const { tasks } = await noting(page, async () => {
      await run();
      await page.locator('.ag-row[row-index="0"]', { hasText: first }).waitFor();
      // Long tasks are told a moment later.
      await page.waitForTimeout(500);
    });
    return tasks.reduce((sum, time) => sum + time, 0);
  };
  const figures: Figures = {
    open: await busy(open, 'SI-100000'),
    sort: await busy(() => page.getByRole('columnheader', { name: names.amount }).click(), 'SI-299999'),
    filter: await busy(() => filter(page, names.number).fill('SI-150000'), 'SI-150000'),
  };
  await page.close();
  return figures;
}

/** A list of all that a large business has ever invoiced. */
export default async function longList(setting: Setting) {
  setting.server.demo.answer(openPaths.salesInvoices, invoices);
  const page = await newPage(setting);
  await logInDealer(page, 'qenta-sa');
  const app = await measure(page, { amount: 'Invoice Amount', number: 'Invoice No' }, () =>
    openPage(page, 'Invoice sales'),
  );

  const bare = await openBare(setting, 'bare-list.html', 'ag-grid-community/dist/ag-grid-community.min.js');
  const path = `/fleettracking${openPaths.salesInvoices}`;
  const alone = await measure(bare, { amount: 'Invoiceamount', number: 'Invoiceno' }, () =>
    bare.evaluate(path => (window as unknown as { openList: (path: string) => Promise<void> }).openList(path), path),
  );
  report(`A list of ${invoices.length} records`, wanted, app, alone);
}
