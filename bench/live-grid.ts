/**
 * How the vehicle grid keeps up with a large fleet, beside a bare page with the grid library, the same vehicles and
 * the same messages. On a busy machine the ratios still hold, the other figures don't.
 *
 *   npm run bench               about a minute
 *   npm run bench -- --long     ten minutes of messages, for the memory
 */
import { existsSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { chromium, type Browser, type CDPSession, type Page } from '@playwright/test';
import { startServer } from '../demo-server/server.ts';
import { findBrowser } from '../tools/browser.js';

const { long } = parseArgs({ options: { long: { type: 'boolean' } } }).values;
const project = resolve(import.meta.dirname, '..');
const vehicles = 10_000;
const messagesPerSecond = 100;
const seconds = long ? 600 : 15;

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

/** Runs in the page before its own code, and notes what its main thread does. */
function watch() {
  const notes = { handlers: [] as number[], tasks: [] as number[] };
  Object.assign(window, { notes });
  new PerformanceObserver(list => notes.tasks.push(...list.getEntries().map(({ duration }) => duration))).observe({
    type: 'longtask',
  });
  const { set } = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage')!;
  Object.defineProperty(WebSocket.prototype, 'onmessage', {
    set(this: WebSocket, handle: (event: MessageEvent) => void) {
      set!.call(this, (event: MessageEvent) => {
        const start = performance.now();
        handle(event);
        notes.handlers.push(performance.now() - start);
      });
    },
  });
}
declare const notes: { handlers: number[]; tasks: number[] };
declare function follow(company: string): void;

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

async function heap(devtools: CDPSession) {
  await devtools.send('HeapProfiler.collectGarbage');
  return (await devtools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
}

async function busy(devtools: CDPSession) {
  const { metrics } = await devtools.send('Performance.getMetrics');
  return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value;
}

/** `open` draws the grid, and `leave` takes it away again; the first drawing, which loads code, does not count. */
async function measure(page: Page, open: string, leave?: string): Promise<Figures> {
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
  await page.evaluate(() => Object.assign(notes, { handlers: [], tasks: [] }));
  const before = { heap: await heap(devtools), busy: await busy(devtools) };
  await page.evaluate(() => Object.assign(notes, { handlers: [], tasks: [] }));
  await setTimeout(1000 * seconds);
  const spent = (await busy(devtools)) - before.busy;
  const { handlers, tasks } = await page.evaluate(() => notes);
  return {
    open: middle(openings.slice(1)),
    handler: middle(handlers),
    message: spent / handlers.length,
    longestTask: Math.max(0, ...tasks),
    growth: ((await heap(devtools)) - before.heap) / (seconds / 60),
    framesPerSecond: await scroll(page),
  };
}

const middle = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

async function ours(browser: Browser, address: string) {
  const page = await newPage(browser);
  await page.goto(address);
  await page.getByLabel('User id').fill('u1');
  await page.getByLabel('Company id').fill('bench');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.keyboard.press('Enter');
  await page.getByText(String(vehicles)).first().waitFor();
  return measure(page, `location.hash = '#/tabs/gridview/All'`, `location.hash = '#/tabs/members/dashboard'`);
}

async function bare(browser: Browser, address: string) {
  const page = await newPage(browser);
  // The page has to come from the server, or the browser keeps it from the socket.
  await page.goto(`${address}/settings.json`);
  await page.setContent(readFileSync(resolve(import.meta.dirname, 'bare.html'), 'utf8'));
  await page.addScriptTag({ path: resolve(project, 'node_modules/ag-grid-community/dist/ag-grid-community.min.js') });
  await page.evaluate(() => follow('bench'));
  await page.waitForFunction('vehicles');
  return measure(page, 'openGrid()');
}

async function newPage(browser: Browser) {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await page.addInitScript(watch);
  return page;
}

const wanted: [name: string, figure: keyof Figures, unit: string, isGood: (value: number) => boolean, goal: string][] =
  [
    ['Vehicles at hand on screen', 'open', 'ms', value => value < 1000, 'under 1000'],
    ['Handler of a message, median', 'handler', 'ms', value => value < 2, 'under 2'],
    ['Main thread for a message, all in all', 'message', 'ms', value => value < 2, 'under 2'],
    ['Longest task during the stream', 'longestTask', 'ms', value => value <= 50, '50 at most'],
    ['Frames a second while scrolling', 'framesPerSecond', '', value => value > 57, '60'],
    ['Memory that stays, for each minute', 'growth', 'MB', value => value < 2, 'none'],
  ];

if (!existsSync(resolve(project, 'dist/index.html'))) throw new Error('Build the app first: npm run build');
const server = await startServer();
server.demo.bench(vehicles, messagesPerSecond);
const step = 1 / messagesPerSecond;
const clock = setInterval(() => server.world().events.emit('time', step), 1000 * step);
const browser = await chromium.launch({ executablePath: findBrowser() });
try {
  const app = await ours(browser, server.address);
  const library = await bare(browser, server.address);
  console.log(`${vehicles} vehicles, ${messagesPerSecond} messages a second, ${seconds} seconds`);
  console.table(
    Object.fromEntries(
      wanted.map(([name, figure, unit, isGood, goal]) => [
        name,
        {
          app: `${app[figure].toFixed(2)} ${unit}`,
          'library alone': `${library[figure].toFixed(2)} ${unit}`,
          ratio: library[figure] ? (app[figure] / library[figure]).toFixed(2) : '–',
          goal,
          '': isGood(app[figure]) ? '✓' : '✗',
        },
      ]),
    ),
  );
} finally {
  clearInterval(clock);
  await browser.close();
  await server.close();
}
