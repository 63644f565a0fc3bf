import { reportPaths } from '../src/app/services/server/provisional-paths.ts';
import { chooseReport } from '../e2e/fixtures.ts';
import { openApp, openBarePage, printResults, recordMainThread, type BenchmarkContext, type Goal } from './measure.ts';

const fields = ['plateNo', 'date', 'consumePrice', 'odometer', 'fuelType', 'price', 'consumeQuantity', 'mileage'];
/** One row a day for each of 1,000 vehicles. */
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

/** Times are in milliseconds. The bare page only writes the file. */
interface Figures {
  /** Time from the end of the response until the first rows are on screen. */
  renderingTime?: number;
  exportTime: number;
  longestTask?: number;
}

const goals: Goal<Figures>[] = [
  {
    figure: 'renderingTime',
    label: 'Time until the first rows',
    unit: 'ms',
    goal: 'under 2000',
    isMet: time => time < 2000,
  },
  {
    figure: 'exportTime',
    label: 'Time until the PDF is written',
    unit: 'ms',
    goal: 'ratio 1.2 at most',
    isMet: (_, ratio) => ratio <= 1.2,
  },
  {
    figure: 'longestTask',
    label: 'Longest task during the export',
    unit: 'ms',
    goal: 'under 1000',
    isMet: time => time < 1000,
  },
];

// Defined in bare-pdf.html.
declare function writePdf(head: string[], body: string[][]): void;

/** Measures a long report and its export as PDF. */
export default async function measureReportExport(context: BenchmarkContext) {
  const records = rows.map(row => Object.fromEntries(row.map((value, i) => [fields[i], value])));
  context.server.demo.respondWith(reportPaths.fuel, records);
  const appPage = await openApp(context);
  await appPage.getByRole('button', { name: 'Reports', exact: true }).click();
  await chooseReport(appPage, 'Fuel consumption report');
  await appPage.getByLabel('Range').selectOption('Last 7 days');
  await appPage.getByRole('button', { name: 'Show', exact: true }).click();
  await appPage.getByRole('gridcell', { name: 'KA01TX1000' }).first().waitFor();
  const renderingTime = await appPage.evaluate(path => {
    const [request] = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith(path));
    return performance.now() - (request as PerformanceResourceTiming).responseEnd;
  }, reportPaths.fuel);

  const exportStart = performance.now();
  const { longTasks } = await recordMainThread(appPage, async () => {
    const download = appPage.waitForEvent('download', { timeout: 600_000 });
    await appPage.getByRole('button', { name: 'PDF', exact: true }).click();
    await download;
  });
  const exportTime = performance.now() - exportStart;
  const appFigures = { renderingTime, exportTime, longestTask: Math.max(0, ...longTasks) };
  await appPage.close();

  const libraries = ['jspdf/dist/jspdf.umd.min.js', 'jspdf-autotable/dist/jspdf.plugin.autotable.min.js'];
  const barePage = await openBarePage(context, 'bare-pdf.html', ...libraries);
  const bareExportTime = await barePage.evaluate(
    ([head, body]) => {
      const start = performance.now();
      writePdf(head, body);
      return performance.now() - start;
    },
    [fields, rows] as const,
  );
  printResults(`A report with ${rows.length} rows, and its PDF`, goals, appFigures, { exportTime: bareExportTime });
}
