import { setTimeout } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import {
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
  panning: number;
  zooming: number;
  longestTask: number;
  /** The longest one that the user's moving the map takes. */
  longestStep: number;
}

/** Resolves with the milliseconds until `start` has brought the size of a group to the screen. */
const timeToGroups = (page: Page, start: string) =>
  page.evaluate(async code => {
    const { prototype } = CanvasRenderingContext2D;
    const { fillText } = prototype;
    const begin = performance.now();
    await new Promise<void>(drawn => {
      prototype.fillText = function (...given) {
        // The charts of the page before write too.
        if (this.canvas.closest('.ol-layers')) drawn();
        fillText.apply(this, given);
      };
      (0, eval)(code);
    });
    prototype.fillText = fillText;
    await new Promise(requestAnimationFrame);
    return performance.now() - begin;
  }, start);

/** Frames a second while the user moves the map. */
async function frames(page: Page, move: (step: number) => Promise<void>) {
  const counting = page.evaluate(async () => {
    const begin = performance.now();
    let frames = 0;
    for (; performance.now() - begin < 4000; frames++) await new Promise(requestAnimationFrame);
    return (1000 * frames) / (performance.now() - begin);
  });
  let isCounting = true;
  void counting.then(() => (isCounting = false));
  for (let step = 0; isCounting; step++) await move(step);
  return counting;
}

async function measure(page: Page, seconds: number, open: string, leave?: string): Promise<Figures> {
  const openings = [];
  for (let i = 0; i < 8; i++) {
    openings.push(await timeToGroups(page, open));
    await setTimeout(1500);
    if (!leave || i === 7) continue;
    await page.evaluate(leave);
    await setTimeout(1000);
  }
  const { tasks } = await noting(page, () => setTimeout(1000 * seconds));
  let [panning, zooming] = [0, 0];
  const moved = await noting(page, async () => {
    await page.mouse.move(700, 450);
    await page.mouse.down();
    panning = await frames(page, step =>
      page.mouse.move(700 + 200 * Math.sin(step / 20), 450 + 200 * Math.cos(step / 20)),
    );
    await page.mouse.up();
    zooming = await frames(page, async step => {
      await page.mouse.wheel(0, step % 20 < 10 ? -100 : 100);
      await setTimeout(50);
    });
  });
  return {
    open: middle(openings.slice(1)),
    panning,
    zooming,
    longestTask: Math.max(0, ...tasks),
    longestStep: Math.max(0, ...moved.tasks),
  };
}

const nearly = 1.3;

const wanted: Wanted<Figures>[] = [
  ['Vehicles at hand on screen', 'open', 'ms', (time, ratio) => time < 1000 && ratio < nearly, 'under 1000'],
  ['Frames a second while panning', 'panning', '', (count, ratio) => count > 57 || ratio > 1 / nearly, '60'],
  ['Frames a second while zooming', 'zooming', '', (count, ratio) => count > 57 || ratio > 1 / nearly, '60'],
  ['Longest task during the stream', 'longestTask', 'ms', time => time <= 50, '50 at most'],
  ['Longest task while moving the map', 'longestStep', 'ms', (time, ratio) => time <= 50 || ratio < 1, '50 at most'],
];

/** The map view. */
export default async function mapView(setting: Setting) {
  const { seconds } = setting;
  const [map, dashboard] = ['mapview/All', 'members/dashboard'].map(page => `location.hash = '#/tabs/${page}'`);
  const app = await measure(await openApp(setting), seconds, map, dashboard);
  const bare = await measure(await openBareFleet(setting, 'bare-map.html', 'ol/dist/ol.js'), seconds, 'openMap()');
  report(
    `${vehicles} vehicles on the map, ${messagesPerSecond} messages a second, ${seconds} seconds`,
    wanted,
    app,
    bare,
  );
}
