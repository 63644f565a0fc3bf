import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Browser, CDPSession, Page } from '@playwright/test';
import { Content } from '../demo-server/routes.ts';
import type { startServer } from '../demo-server/server.ts';

const project = resolve(import.meta.dirname, '..');
export const vehicles = 10_000;
export const messagesPerSecond = 100;

export interface Setting {
  browser: Browser;
  server: Awaited<ReturnType<typeof startServer>>;
  /** How long the messages are watched. */
  seconds: number;
}

export type Bench = (setting: Setting) => Promise<void>;

/** What the main thread of a page did: the milliseconds of its message handlers and of its long tasks. */
interface Notes {
  handlers: number[];
  tasks: number[];
}
declare const notes: Notes;
declare function follow(company: string): void;

/** Runs in the page before its own code. */
function watch() {
  const notes: Notes = { handlers: [], tasks: [] };
  Object.assign(window, { notes });
  // The app would fetch other pages meanwhile.
  Object.defineProperty(navigator, 'connection', { value: { saveData: true } });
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

/** Watches what the page does meanwhile, and nothing of what it did before. */
export async function noting(page: Page, run: () => Promise<unknown>) {
  await page.evaluate(() => Object.assign(notes, { handlers: [], tasks: [] }));
  await run();
  return page.evaluate(() => notes);
}

export async function newPage({ browser, server }: Setting) {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, baseURL: server.address });
  await page.addInitScript(watch);
  return page;
}

/**
 * Map servers send pictures. The demo server's tiles are drawings, which the browser draws anew for every frame, and
 * that takes ten times as long as all the rest.
 */
export async function showPictures({ browser, server }: Setting) {
  const page = await browser.newPage({ viewport: { width: 256, height: 256 } });
  await page.goto(`${server.address}/tiles/vt/lyrs=m&x=23447&y=15193&z=15`);
  server.demo.answer('/tiles', new Content('image/png', await page.screenshot()));
  await page.close();
}

/** The app with the large fleet at hand, on its start page. */
export async function openApp(setting: Setting) {
  const page = await newPage(setting);
  await page.goto('/');
  await page.getByLabel('User id').fill('bench');
  await page.getByLabel('Company id').fill('bench');
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.keyboard.press('Enter');
  await page.getByText(String(vehicles)).first().waitFor();
  return page;
}

/** A page of this folder with its libraries. */
export async function openBare(setting: Setting, file: string, ...libraries: string[]) {
  const page = await newPage(setting);
  // The page has to come from the server, or the browser keeps it from the socket.
  await page.goto('/settings.json');
  await page.setContent(readFileSync(resolve(import.meta.dirname, file), 'utf8'));
  for (const library of libraries) await page.addScriptTag({ path: resolve(project, 'node_modules', library) });
  return page;
}

/** The same with the large fleet at hand. */
export async function openBareFleet(setting: Setting, file: string, library: string) {
  const page = await openBare(setting, file, library);
  await page.evaluate(() => follow('bench'));
  await page.waitForFunction('vehicles');
  return page;
}

/** Megabytes. */
export async function heap(devtools: CDPSession) {
  await devtools.send('HeapProfiler.collectGarbage');
  return (await devtools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
}

export const middle = (values: number[]) => [...values].sort((a, b) => a - b)[values.length >> 1];

/** `ratio` is that to the bare page. */
export type Wanted<Figures> = [
  name: string,
  figure: keyof Figures,
  unit: string,
  isGood: (value: number, ratio: number) => boolean,
  goal: string,
];

/** Prints the figures of the app, beside those of the bare page where there is one. */
export function report<Figures extends object>(title: string, wanted: Wanted<Figures>[], app: Figures, bare?: Figures) {
  const rows = wanted.map(([name, figure, unit, isGood, goal]) => {
    const value = app[figure] as number;
    const other = bare?.[figure] as number | undefined;
    const ratio = other ? value / other : NaN;
    const compared = other !== undefined && {
      'library alone': `${other.toFixed(2)} ${unit}`,
      ratio: ratio ? ratio.toFixed(2) : '–',
    };
    return [name, { app: `${value.toFixed(2)} ${unit}`, ...compared, goal, '': isGood(value, ratio) ? '✓' : '✗' }];
  });
  console.log(title);
  console.table(Object.fromEntries(rows));
}
