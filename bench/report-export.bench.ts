import { reportPaths } from '../src/app/services/server/open-paths.ts';
import { chooseReport } from '../e2e/fixtures.ts';
import { noting, openApp, openBare, report, type Setting, type Wanted } from './measure.ts';

const fields = ['plateNo', 'date', 'consumePrice', 'odometer', 'fuelType', 'price', 'consumeQuantity', 'mileage'];
/** A year of a thousand vehicles, without the days on which they rest. */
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

interface Figures {
  /** Milliseconds from the answer of the server until the first rows are on screen. */
  show?: number;
  /** Milliseconds until the file is there. */
  write: number;
  longestTask?: number;
}

const wanted: Wanted<Figures>[] = [
  ['First rows on screen', 'show', 'ms', time => time < 2000, 'under 2000'],
  ['The PDF is written', 'write', 'ms', (_, ratio) => ratio <= 1.2, '1.2 times at most'],
  ['Longest task of the page meanwhile', 'longestTask', 'ms', time => time < 1000, 'under 1000'],
];

/** A long report, and its PDF. */
export default async function reportExport(setting: Setting) {
  setting.server.demo.answer(
    reportPaths.fuel,
    rows.map(row => Object.fromEntries(row.map((value, i) => [fields[i], value]))),
  );
  const page = await openApp(setting);
  await page.getByRole('button', { name: 'Reports', exact: true }).click();
  await chooseReport(page, 'Fuel consumption report');
  await page.getByLabel('Range').selectOption('Last 7 days');
  await page.getByRole('button', { name: 'Show', exact: true }).click();
  await page.getByRole('gridcell', { name: 'KA01TX1000' }).first().waitFor();
  const show = await page.evaluate(path => {
    const [answer] = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith(path));
    return performance.now() - (answer as PerformanceResourceTiming).responseEnd;
  }, reportPaths.fuel);

  const begin = performance.now();
  const { tasks } = await noting(page, async () => {
    const download = page.waitForEvent('download', { timeout: 600_000 });
    await page.getByRole('button', { name: 'PDF', exact: true }).click();
    await download;
  });
  const app = { show, write: performance.now() - begin, longestTask: Math.max(0, ...tasks) };
  await page.close();

  const libraries = ['jspdf/dist/jspdf.umd.min.js', 'jspdf-autotable/dist/jspdf.plugin.autotable.min.js'];
  const bare = await openBare(setting, 'bare-pdf.html', ...libraries);
  const write = await bare.evaluate(
    ([head, body]) => {
      const start = performance.now();
      (window as unknown as { write: (head: string[], body: string[][]) => number }).write(head, body);
      return performance.now() - start;
    },
    [fields, rows] as const,
  );
  report(`A report of ${rows.length} rows, and its PDF`, wanted, app, { write });
}
