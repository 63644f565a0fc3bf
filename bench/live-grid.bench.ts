import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from '@playwright/test';
import {
  measureHeap,
  median,
  messagesPerSecond,
  openApp,
  openBarePageWithFleet,
  buildNavigationScript,
  printResults,
  recordMainThread,
  vehicleCount,
  type BenchmarkContext,
  type Goal,
} from './measure.ts';

/** Times are in milliseconds. */
interface Figures {
  /** Time until the first rows are on screen. The fleet is already loaded. */
  openingTime: number;
  /** Median time that the page's code spends on a message. */
  handlerTime: number;
  /** Time that the main thread spends on a message, including the rendering. */
  workPerMessage: number;
  longestTask: number;
  framesPerSecond: number;
  /** Additional megabytes in use after each minute of messages. */
  memoryGrowth: number;
}

/** Runs code that opens the grid. Returns the milliseconds until the first row is on screen. */
async function measureOpening(page: Page, openGridScript: string) {
  return page.evaluate(async code => {
    const start = performance.now();
    (0, eval)(code);
    const nextFrame = () => new Promise(requestAnimationFrame);
    do await nextFrame();
    while (!document.querySelector('.ag-row .ag-cell'));
    await nextFrame();
    return performance.now() - start;
  }, openGridScript);
}

/** Scrolls the grid with every frame for four seconds. Returns the frames per second. */
const measureScrolling = (page: Page) =>
  page.evaluate(async () => {
    const hiddenHeight = (element: Element) => element.scrollHeight - element.clientHeight;
    const gridElements = [...document.querySelectorAll('[class*=ag-] *')];
    const scrollArea = gridElements.reduce((a, b) => (hiddenHeight(b) > hiddenHeight(a) ? b : a));
    const start = performance.now();
    let frames = 0;
    while (performance.now() - start < 4000) {
      await new Promise(requestAnimationFrame);
      scrollArea.scrollTop += 120;
      frames++;
    }
    return (1000 * frames) / (performance.now() - start);
  });

/** Returns the milliseconds that the main thread has worked since the page was opened. */
async function measureTotalWork(devtools: CDPSession) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value;
}

/** Both scripts run in the page. Without `closeGridScript`, opening the grid replaces the previous one. */
async function measurePage(
  page: Page,
  seconds: number,
  { openGridScript, closeGridScript }: { openGridScript: string; closeGridScript?: string },
): Promise<Figures> {
  const devtools = await page.context().newCDPSession(page);
  // Measures processor time, so that other programs on the machine don't affect the result.
  await devtools.send('Performance.setTimeDomain', { timeDomain: 'threadTicks' });
  await devtools.send('Performance.enable');

  const openingTimes = [];
  const openingCount = 4;
  for (let i = 0; i < openingCount; i++) {
    openingTimes.push(await measureOpening(page, openGridScript));
    await sleep(1500);
    // The messages are measured with an open grid.
    const isLast = i === openingCount - 1;
    if (closeGridScript && !isLast) {
      await page.evaluate(closeGridScript);
      await page.waitForSelector('.ag-row', { state: 'detached' });
      await sleep(500);
    }
  }
  // The first time includes loading the code.
  const [, ...warmOpeningTimes] = openingTimes;

  const heapBefore = await measureHeap(devtools);
  const workBefore = await measureTotalWork(devtools);
  const { handlerTimes, longTasks } = await recordMainThread(page, () => sleep(1000 * seconds));
  const work = (await measureTotalWork(devtools)) - workBefore;
  const heapGrowth = (await measureHeap(devtools)) - heapBefore;
  return {
    openingTime: median(warmOpeningTimes),
    handlerTime: median(handlerTimes),
    workPerMessage: work / handlerTimes.length,
    longestTask: Math.max(0, ...longTasks),
    framesPerSecond: await measureScrolling(page),
    memoryGrowth: heapGrowth / (seconds / 60),
  };
}

const goals: Goal<Figures>[] = [
  {
    figure: 'openingTime',
    label: 'Time until the first rows',
    unit: 'ms',
    goal: 'under 1000',
    isMet: time => time < 1000,
  },
  { figure: 'handlerTime', label: 'Message handler, median', unit: 'ms', goal: 'under 2', isMet: time => time < 2 },
  { figure: 'workPerMessage', label: 'Main thread per message', unit: 'ms', goal: 'under 2', isMet: time => time < 2 },
  {
    figure: 'longestTask',
    label: 'Longest task during the messages',
    unit: 'ms',
    goal: '50 at most',
    isMet: time => time <= 50,
  },
  { figure: 'framesPerSecond', label: 'Frames per second while scrolling', goal: '60', isMet: count => count > 57 },
  { figure: 'memoryGrowth', label: 'Memory growth per minute', unit: 'MB', goal: 'none', isMet: size => size < 2 },
];

/** Measures the vehicle grid. */
export default async function measureLiveGrid(context: BenchmarkContext) {
  const { seconds } = context;
  const appFigures = await measurePage(await openApp(context), seconds, {
    openGridScript: buildNavigationScript('gridview/All'),
    closeGridScript: buildNavigationScript('members/dashboard'),
  });
  const library = 'ag-grid-community/dist/ag-grid-community.min.js';
  const bareFigures = await measurePage(await openBarePageWithFleet(context, 'bare-grid.html', library), seconds, {
    openGridScript: 'openGrid()',
  });
  printResults(
    `${vehicleCount} vehicles in the grid, ${messagesPerSecond} messages per second, ${seconds} seconds`,
    // In less than a minute, caches that are still filling would look like a memory leak.
    goals.filter(({ figure }) => figure !== 'memoryGrowth' || seconds >= 60),
    appFigures,
    bareFigures,
  );
}
