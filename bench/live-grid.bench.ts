import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from '@playwright/test';
import {
  atMost,
  buildNavigationScript,
  measureHeap,
  measureMedianOpeningTime,
  median,
  messagesPerSecond,
  openApp,
  openReferencePageWithFleet,
  over,
  printResults,
  recordMainThread,
  under,
  vehicleCount,
  type BenchmarkContext,
  type FigureRow,
} from './measure.ts';

/** Times are in milliseconds. */
interface Figures {
  /** How long the grid takes to show its first rows. Excludes loading the fleet. */
  openingTime: number;
  /** Median duration of the page's message handler. */
  handlerTime: number;
  /** Main-thread CPU time per message, including rendering. */
  processorTimePerMessage: number;
  longestTask: number;
  framesPerSecond: number;
  /** Heap growth in megabytes per minute of live messages. */
  memoryGrowth: number;
}

/** Scripts to run in the page. Leave out `closeGridScript` if `openGridScript` replaces the previous grid. */
interface GridScripts {
  openGridScript: string;
  closeGridScript?: string;
}

/** Opens the grid and returns how many milliseconds it takes for the first row to appear. */
const measureGridOpening = (page: Page, openGridScript: string) =>
  page.evaluate(async script => {
    // An indirect call to `eval` runs the script in the global scope.
    const runGlobally = eval;
    const waitForNextFrame = () => new Promise(requestAnimationFrame);
    const hasRows = () => !!document.querySelector('.ag-row .ag-cell');

    const start = performance.now();
    runGlobally(script);
    do await waitForNextFrame();
    while (!hasRows());
    await waitForNextFrame();
    return performance.now() - start;
  }, openGridScript);

async function closeGrid(page: Page, closeGridScript: string) {
  await page.evaluate(closeGridScript);
  await page.waitForSelector('.ag-row', { state: 'detached' });
  await sleep(500);
}

/** Scrolls the grid on every frame for four seconds and returns the frame rate. */
const measureScrolling = (page: Page) =>
  page.evaluate(async () => {
    const getScrollableHeight = (element: Element) => element.scrollHeight - element.clientHeight;
    const gridElements = [...document.querySelectorAll('[class*=ag-] *')];
    const [scrollArea] = gridElements.sort((a, b) => getScrollableHeight(b) - getScrollableHeight(a));

    const duration = 4000;
    const pixelsPerFrame = 120;
    const start = performance.now();
    let frameCount = 0;
    while (performance.now() - start < duration) {
      await new Promise(requestAnimationFrame);
      scrollArea.scrollTop += pixelsPerFrame;
      frameCount++;
    }
    const seconds = (performance.now() - start) / 1000;
    return frameCount / seconds;
  });

/**
 * Returns how much CPU time the main thread has used so far, in milliseconds. To measure a period, take the difference
 * between two calls.
 */
async function measureProcessorTime(devtools: CDPSession) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  const seconds = metrics.find(({ name }) => name === 'TaskDuration')!.value;
  return 1000 * seconds;
}

async function measurePage(
  page: Page,
  measuringSeconds: number,
  { openGridScript, closeGridScript }: GridScripts,
): Promise<Figures> {
  const devtools = await page.context().newCDPSession(page);
  // Measure CPU time instead of elapsed time, so other programs on the machine don't skew the result.
  const processorTime = { timeDomain: 'threadTicks' } as const;
  await devtools.send('Performance.setTimeDomain', processorTime);
  await devtools.send('Performance.enable');
  const openingTime = await measureMedianOpeningTime({
    count: 4,
    measureOpening: () => measureGridOpening(page, openGridScript),
    close: async () => {
      if (closeGridScript) await closeGrid(page, closeGridScript);
    },
  });

  const heapBefore = await measureHeap(devtools);
  const processorTimeBefore = await measureProcessorTime(devtools);
  const { handlerTimes, longestTask } = await recordMainThread(page, () => sleep(1000 * measuringSeconds));
  const usedProcessorTime = (await measureProcessorTime(devtools)) - processorTimeBefore;
  const heapGrowth = (await measureHeap(devtools)) - heapBefore;

  return {
    openingTime,
    handlerTime: median(handlerTimes),
    processorTimePerMessage: usedProcessorTime / handlerTimes.length,
    longestTask,
    framesPerSecond: await measureScrolling(page),
    memoryGrowth: heapGrowth / (measuringSeconds / 60),
  };
}

const figureRows: FigureRow<Figures>[] = [
  { figure: 'openingTime', label: 'Time until the first rows', unit: 'ms', goal: under(1000) },
  { figure: 'handlerTime', label: 'Message handler, median', unit: 'ms', goal: under(2) },
  { figure: 'processorTimePerMessage', label: 'Main thread per message', unit: 'ms', goal: under(2) },
  { figure: 'longestTask', label: 'Longest task during the messages', unit: 'ms', goal: atMost(50) },
  // A typical screen refreshes 60 times per second, and slightly less still looks smooth.
  { figure: 'framesPerSecond', label: 'Frames per second while scrolling', goal: over(57) },
  { figure: 'memoryGrowth', label: 'Memory growth per minute', unit: 'MB', goal: under(2) },
];

export default async function measureLiveGrid(context: BenchmarkContext) {
  const { measuringSeconds } = context;
  const appFigures = await measurePage(await openApp(context), measuringSeconds, {
    openGridScript: buildNavigationScript('gridview/All'),
    closeGridScript: buildNavigationScript('members/dashboard'),
  });

  const library = 'ag-grid-community/dist/ag-grid-community.min.js';
  const referencePage = await openReferencePageWithFleet(context, 'reference-grid.html', library);
  const referenceFigures = await measurePage(referencePage, measuringSeconds, { openGridScript: 'openGrid()' });

  // In runs of less than a minute, caches that are still filling up would look like a memory leak.
  const canMeasureMemoryGrowth = measuringSeconds >= 60;
  printResults(
    `${vehicleCount} vehicles in the grid, ${messagesPerSecond} messages per second, ${measuringSeconds} seconds`,
    figureRows.filter(({ figure }) => figure !== 'memoryGrowth' || canMeasureMemoryGrowth),
    appFigures,
    referenceFigures,
  );
}
