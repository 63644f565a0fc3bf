import { setTimeout } from 'node:timers/promises';
import type { CDPSession, Page } from '@playwright/test';
import {
  heap,
  messagesPerSecond,
  middle,
  noting,
  openApp,
  openBareFleet,
  report,
  vehicles,
  type Setting,
  type Wanted,
} from './measure.ts';

interface Figures {
  /** Milliseconds until the vehicles at hand are on screen. The app opens a whole page meanwhile. */
  open: number;
  /** Milliseconds of the handler of a message, in the middle. */
  handler: number;
  /** Milliseconds of the main thread for everything that a message sets off, drawing included. */
  message: number;
  longestTask: number;
  framesPerSecond: number;
  /** Megabytes that stay, for each minute of messages. */
  growth: number;
}

/** Resolves with the milliseconds until `start` has brought a row of a vehicle to the screen. */
async function timeToRows(page: Page, start: string) {
  return page.evaluate(async code => {
    const begin = performance.now();
    (0, eval)(code);
    const frame = () => new Promise(requestAnimationFrame);
    do await frame();
    while (!document.querySelector('.ag-row .ag-cell'));
    await frame();
    return performance.now() - begin;
  }, start);
}

/** Scrolls on with every frame, and counts the frames. */
const scroll = (page: Page) =>
  page.evaluate(async () => {
    const room = (element: Element) => element.scrollHeight - element.clientHeight;
    const list = [...document.querySelectorAll('[class*=ag-] *')].reduce((a, b) => (room(b) > room(a) ? b : a));
    const begin = performance.now();
    let frames = 0;
    while (performance.now() - begin < 4000) {
      await new Promise(requestAnimationFrame);
      list.scrollTop += 120;
      frames++;
    }
    return (1000 * frames) / (performance.now() - begin);
  });

async function busy(devtools: CDPSession) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value;
}

/** `open` draws the grid, and `leave` takes it away again; the first drawing, which loads code, does not count. */
async function measure(page: Page, seconds: number, open: string, leave?: string): Promise<Figures> {
  const devtools = await page.context().newCDPSession(page);
  // Of the processor, so that a busy machine does not count.
  await devtools.send('Performance.setTimeDomain', { timeDomain: 'threadTicks' });
  await devtools.send('Performance.enable');
  const openings = [];
  for (let i = 0; i < 4; i++) {
    openings.push(await timeToRows(page, open));
    await setTimeout(1500);
    if (!leave || i === 3) continue;
    await page.evaluate(leave);
    await page.waitForSelector('.ag-row', { state: 'detached' });
    await setTimeout(500);
  }
  const before = { heap: await heap(devtools), busy: await busy(devtools) };
  const { handlers, tasks } = await noting(page, () => setTimeout(1000 * seconds));
  const spent = (await busy(devtools)) - before.busy;
  return {
    open: middle(openings.slice(1)),
    handler: middle(handlers),
    message: spent / handlers.length,
    longestTask: Math.max(0, ...tasks),
    growth: ((await heap(devtools)) - before.heap) / (seconds / 60),
    framesPerSecond: await scroll(page),
  };
}

const wanted: Wanted<Figures>[] = [
  ['Vehicles at hand on screen', 'open', 'ms', value => value < 1000, 'under 1000'],
  ['Handler of a message, median', 'handler', 'ms', value => value < 2, 'under 2'],
  ['Main thread for a message, all in all', 'message', 'ms', value => value < 2, 'under 2'],
  ['Longest task during the stream', 'longestTask', 'ms', value => value <= 50, '50 at most'],
  ['Frames a second while scrolling', 'framesPerSecond', '', value => value > 57, '60'],
  ['Memory that stays, for each minute', 'growth', 'MB', value => value < 2, 'none'],
];

/** The vehicle grid. */
export default async function liveGrid(setting: Setting) {
  const { seconds } = setting;
  const [grid, dashboard] = ['gridview/All', 'members/dashboard'].map(page => `location.hash = '#/tabs/${page}'`);
  const app = await measure(await openApp(setting), seconds, grid, dashboard);
  const library = 'ag-grid-community/dist/ag-grid-community.min.js';
  const bare = await measure(await openBareFleet(setting, 'bare-grid.html', library), seconds, 'openGrid()');
  report(
    `${vehicles} vehicles in the grid, ${messagesPerSecond} messages a second, ${seconds} seconds`,
    // Caches that fill at the start would pass for a leak in less time.
    wanted.filter(([, figure]) => figure !== 'growth' || seconds >= 60),
    app,
    bare,
  );
}
