import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Browser, CDPSession, Page } from '@playwright/test';
import { Content } from '../demo-server/routes.ts';
import type { startServer } from '../demo-server/server.ts';

const projectFolder = resolve(import.meta.dirname, '..');
/** Number of vehicles in the "bench" company's fleet. */
export const vehicleCount = 10_000;
export const messagesPerSecond = 100;

export interface BenchmarkContext {
  browser: Browser;
  server: Awaited<ReturnType<typeof startServer>>;
  /** How long to measure a page while live messages come in. */
  measuringSeconds: number;
}

export type Benchmark = (context: BenchmarkContext) => Promise<void>;

/** Recorded activity of the page's main thread. All durations are in milliseconds. */
interface MainThreadWork {
  /** How long each call to the socket's message handler took. */
  handlerTimes: number[];
  /** Durations of tasks that took more than 50 ms. */
  longTasks: number[];
}

// These globals only exist in the page. `observeMainThread` defines `mainThreadWork`, and the reference pages for the
// grid and the map define `followFleet`.
declare const mainThreadWork: MainThreadWork;
declare function followFleet(companyId: string): void;

/**
 * Pretends that the browser's data saver is on, so the app doesn't preload the rest of its pages after the login. Runs
 * before the page's own scripts.
 */
const preventPreloading = () => void Object.defineProperty(navigator, 'connection', { value: { saveData: true } });

/** Starts recording main-thread activity. Runs in the page, before the page's own scripts. */
function observeMainThread() {
  const work: MainThreadWork = { handlerTimes: [], longTasks: [] };
  Object.assign(window, { mainThreadWork: work });

  const recordLongTasks = () => {
    const observer = new PerformanceObserver(list =>
      work.longTasks.push(...list.getEntries().map(({ duration }) => duration)),
    );
    observer.observe({ type: 'longtask' });
  };

  /** Wraps every `onmessage` handler that the page assigns to a socket, and times each call. */
  const recordHandlerTimes = () => {
    const { set: setMessageHandler } = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage')!;
    Object.defineProperty(WebSocket.prototype, 'onmessage', {
      set(this: WebSocket, handleMessage: (event: MessageEvent) => void) {
        const handleAndMeasure = (event: MessageEvent) => {
          const start = performance.now();
          handleMessage(event);
          work.handlerTimes.push(performance.now() - start);
        };
        setMessageHandler!.call(this, handleAndMeasure);
      },
    });
  };

  recordLongTasks();
  recordHandlerTimes();
}

/**
 * Runs an action while recording the page's main thread. Returns the action's result along with the recorded durations.
 */
export async function recordMainThread<Result>(page: Page, action: () => Promise<Result>) {
  await page.evaluate(() => Object.assign(mainThreadWork, { handlerTimes: [], longTasks: [] }));
  const result = await action();
  const { handlerTimes, longTasks } = await page.evaluate(() => mainThreadWork);
  return { result, handlerTimes, longTasks, longestTask: Math.max(0, ...longTasks) };
}

export async function newPage({ browser, server }: BenchmarkContext) {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, baseURL: server.address });
  await page.addInitScript(preventPreloading);
  await page.addInitScript(observeMainThread);
  return page;
}

/**
 * Replaces the demo server's SVG map tiles with a PNG, because real map servers usually send bitmaps. The browser would
 * re-render SVG tiles on every frame, and that takes ten times as long as everything else.
 */
export async function usePngTiles({ browser, server }: BenchmarkContext) {
  const page = await browser.newPage({ viewport: { width: 256, height: 256 } });
  await page.goto(`${server.address}/tiles/vt/lyrs=m&x=23447&y=15193&z=15`);
  server.demo.respondWith('/tiles', new Content('image/png', await page.screenshot()));
  await page.close();
}

/** Logs in to the "bench" company and waits for its fleet to load. */
export async function openApp(context: BenchmarkContext) {
  const page = await newPage(context);
  await page.goto('/');
  await page.getByLabel('User id').fill('bench');
  await page.getByLabel('Company id').fill('bench');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.keyboard.press('Enter');
  await page.getByText(String(vehicleCount)).first().waitFor();
  return page;
}

/** Builds a script that opens a page under `#/tabs/` without reloading the app. */
export const buildNavigationScript = (path: string) => `location.hash = '#/tabs/${path}'`;

/**
 * Opens a reference page: an HTML file in this folder that does the same job as the app, but only with the third-party
 * libraries and none of the app's code.
 */
export async function openReferencePage(context: BenchmarkContext, file: string, ...libraries: string[]) {
  const page = await newPage(context);
  // Start from a URL on the demo server, since most reference pages load their data from their own origin.
  await page.goto('/settings.json');
  await page.setContent(readFileSync(resolve(import.meta.dirname, file), 'utf8'));
  for (const library of libraries) await page.addScriptTag({ path: resolve(projectFolder, 'node_modules', library) });
  return page;
}

/** Opens a reference page and waits for the "bench" company's fleet to load. */
export async function openReferencePageWithFleet(context: BenchmarkContext, file: string, library: string) {
  const page = await openReferencePage(context, file, library);
  await page.evaluate(() => followFleet('bench'));
  await page.waitForFunction('vehicles');
  return page;
}

/** Runs a garbage collection and returns how many megabytes of the heap are still in use. */
export async function measureHeap(devtools: CDPSession) {
  await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  return usedSize / 2 ** 20;
}

interface OpeningSteps {
  count: number;
  /** Opens the part of the page that we're measuring, and returns how many milliseconds that took. */
  measureOpening: () => Promise<number>;
  close: () => Promise<void>;
}

/**
 * Opens part of a page `count` times and leaves it open at the end. Returns the median opening time in milliseconds,
 * ignoring the first run, when the app still has to load code.
 */
export async function measureMedianOpeningTime({ count, measureOpening, close }: OpeningSteps) {
  const settlingTime = 1500;
  const openingTimes = [];
  for (let i = 0; i < count; i++) {
    if (i > 0) await close();
    openingTimes.push(await measureOpening());
    await sleep(settlingTime);
  }
  const [, ...timesWithLoadedCode] = openingTimes;
  return median(timesWithLoadedCode);
}

export const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

/**
 * A condition that one of the app's figures should meet. `ratio` is the app's figure divided by the reference page's,
 * or `NaN` if the latter is missing or 0.
 */
interface Goal {
  /** Describes the condition in the results table, e.g. "under 2". */
  text: string;
  isMet: (value: number, ratio: number) => boolean;
}

export const under = (limit: number): Goal => ({ text: `under ${limit}`, isMet: value => value < limit });
export const atMost = (limit: number): Goal => ({ text: `at most ${limit}`, isMet: value => value <= limit });
export const over = (limit: number): Goal => ({ text: `over ${limit}`, isMet: value => value > limit });

/** Applies a goal to the ratio between the app and the reference page instead of to the app's own figure. */
export const ratioToReference = ({ text, isMet }: Goal): Goal => ({
  text: `ratio ${text}`,
  isMet: (_, ratio) => isMet(ratio, ratio),
});

export const bothOf = (first: Goal, second: Goal): Goal => ({
  text: `${first.text}, and ${second.text}`,
  isMet: (value, ratio) => first.isMet(value, ratio) && second.isMet(value, ratio),
});
export const eitherOf = (first: Goal, second: Goal): Goal => ({
  text: `${first.text}, or ${second.text}`,
  isMet: (value, ratio) => first.isMet(value, ratio) || second.isMet(value, ratio),
});

/** A row in the results table. */
export interface FigureRow<Figures> {
  figure: keyof Figures;
  label: string;
  unit?: string;
  goal: Goal;
}

const formatValue = (value = NaN, unit = '') => (Number.isNaN(value) ? '–' : `${value.toFixed(2)} ${unit}`.trim());

/** Prints a table of the app's figures, next to those of the reference page if there is one. */
export function printResults<Figures extends object>(
  title: string,
  figureRows: FigureRow<Figures>[],
  appFigures: Figures,
  referenceFigures?: Figures,
) {
  const tableRows = figureRows.map(({ figure, label, unit = '', goal }) => {
    const appValue = appFigures[figure] as number;
    const referenceValue = referenceFigures?.[figure] as number | undefined;
    const ratio = referenceValue ? appValue / referenceValue : NaN;

    const cells = {
      app: formatValue(appValue, unit),
      'library alone': formatValue(referenceValue, unit),
      ratio: formatValue(ratio),
      goal: goal.text,
      result: goal.isMet(appValue, ratio) ? '✓' : '✗',
    };
    return [label, cells];
  });
  console.log(title);
  console.table(Object.fromEntries(tableRows));
}
