import type { Page } from '@playwright/test';
import { reportPaths } from '../src/app/services/server/server-paths.ts';
import { chooseReport } from '../e2e/fixtures.ts';
import {
  atMost,
  openApp,
  openReferencePage,
  printResults,
  ratioToReference,
  recordMainThread,
  under,
  type BenchmarkContext,
  type FigureRow,
} from './measure.ts';

const fields = ['plateNo', 'date', 'consumePrice', 'odometer', 'fuelType', 'price', 'consumeQuantity', 'mileage'];
/** One row per day for each of 1,000 vehicles. */
const rows = Array.from({ length: 100_000 }, (_, i) => [
  `KA01TX${1000 + (i % 1000)}`,
  new Date(Date.UTC(2025, 0, 1 + Math.floor(i / 1000))).toISOString().slice(0, 10),
  (300 + (i % 700)).toFixed(2),
  (40 + (i % 90)).toFixed(1),
  'Diesel',
  '92.00',
  (3 + (i % 7)).toFixed(1),
  '14',
]);

/** Times are in milliseconds. The reference page only writes the PDF, so it just has an `exportTime`. */
interface Figures {
  /** Time from the end of the response until the first rows are on screen. */
  renderingTime?: number;
  exportTime: number;
  longestTask?: number;
}

const figureRows: FigureRow<Figures>[] = [
  { figure: 'renderingTime', label: 'Time until the first rows', unit: 'ms', goal: under(2000) },
  { figure: 'exportTime', label: 'Time until the PDF is written', unit: 'ms', goal: ratioToReference(atMost(1.2)) },
  { figure: 'longestTask', label: 'Longest task during the export', unit: 'ms', goal: under(1000) },
];

// Defined in reference-pdf.html.
declare function writePdf(head: string[], body: string[][]): void;

/** Opens the report in the app, and measures how long it takes to render and export. */
async function measureApp(page: Page): Promise<Figures> {
  await page.getByRole('button', { name: 'Reports', exact: true }).click();
  await chooseReport(page, 'Fuel consumption report');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await page.getByRole('button', { name: 'Show', exact: true }).click();
  await page.getByRole('gridcell', { name: 'KA01TX1000' }).first().waitFor();
  const renderingTime = await page.evaluate(path => {
    const [request] = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith(path));
    return performance.now() - (request as PerformanceResourceTiming).responseEnd;
  }, reportPaths.fuel);

  const exportStart = performance.now();
  const { longestTask } = await recordMainThread(page, async () => {
    const download = page.waitForEvent('download', { timeout: 600_000 });
    await page.getByRole('button', { name: 'PDF', exact: true }).click();
    await download;
  });
  const exportTime = performance.now() - exportStart;
  return { renderingTime, exportTime, longestTask };
}

/** Measures how long the library alone takes to write the same rows to a PDF. */
async function measureReferencePage(page: Page): Promise<Figures> {
  const exportTime = await page.evaluate(
    ([head, body]) => {
      const start = performance.now();
      writePdf(head, body);
      return performance.now() - start;
    },
    [fields, rows] as const,
  );
  return { exportTime };
}

/** Measures how fast the app renders a long report and exports it as a PDF. */
export default async function measureReportExport(context: BenchmarkContext) {
  const records = rows.map(row => Object.fromEntries(row.map((value, i) => [fields[i], value])));
  context.server.demo.respondWith(reportPaths.fuel, records);
  const appPage = await openApp(context);
  const appFigures = await measureApp(appPage);
  await appPage.close();

  const libraries = ['jspdf/dist/jspdf.umd.min.js', 'jspdf-autotable/dist/jspdf.plugin.autotable.min.js'];
  const referencePage = await openReferencePage(context, 'reference-pdf.html', ...libraries);
  const referenceFigures = await measureReferencePage(referencePage);
  printResults(`A report with ${rows.length} rows, and its PDF`, figureRows, appFigures, referenceFigures);
}
