import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import {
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
  /** Time until the first groups of vehicles are on screen. The fleet is already loaded. */
  openingTime: number;
  panningFrameRate: number;
  zoomingFrameRate: number;
  longestTask: number;
  longestTaskWhileMoving: number;
}

/** Runs code that opens the map. Returns the milliseconds until the map shows the size of a group of vehicles. */
const measureOpening = (page: Page, openMapScript: string) =>
  page.evaluate(async code => {
    const { prototype } = CanvasRenderingContext2D;
    const { fillText } = prototype;
    const start = performance.now();
    await new Promise<void>(resolve => {
      prototype.fillText = function (...args) {
        // Ignores the charts of the previous page.
        const isOnMap = this.canvas.closest('.ol-layers');
        if (isOnMap) resolve();
        fillText.apply(this, args);
      };
      (0, eval)(code);
    });
    prototype.fillText = fillText;
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }, openMapScript);

/** Moves the map for four seconds, step by step. Returns the frames per second. */
async function measureFrameRate(page: Page, moveMap: (step: number) => Promise<void>) {
  let isFinished = false;
  const measurement = page
    .evaluate(async () => {
      const start = performance.now();
      let frames = 0;
      while (performance.now() - start < 4000) {
        await new Promise(requestAnimationFrame);
        frames++;
      }
      return (1000 * frames) / (performance.now() - start);
    })
    .finally(() => (isFinished = true));
  for (let step = 0; !isFinished; step++) await moveMap(step);
  return measurement;
}

/** Both scripts run in the page. Without `closeMapScript`, opening the map replaces the previous one. */
async function measurePage(
  page: Page,
  seconds: number,
  { openMapScript, closeMapScript }: { openMapScript: string; closeMapScript?: string },
): Promise<Figures> {
  const openingTimes = [];
  const openingCount = 8;
  for (let i = 0; i < openingCount; i++) {
    openingTimes.push(await measureOpening(page, openMapScript));
    await sleep(1500);
    // The rest is measured with an open map.
    const isLast = i === openingCount - 1;
    if (closeMapScript && !isLast) {
      await page.evaluate(closeMapScript);
      await sleep(1000);
    }
  }
  // The first time includes loading the code.
  const [, ...warmOpeningTimes] = openingTimes;

  const workAtRest = await recordMainThread(page, () => sleep(1000 * seconds));

  let panningFrameRate = 0;
  let zoomingFrameRate = 0;
  const workWhileMoving = await recordMainThread(page, async () => {
    await page.mouse.move(700, 450);
    await page.mouse.down();
    panningFrameRate = await measureFrameRate(page, step =>
      page.mouse.move(700 + 200 * Math.sin(step / 20), 450 + 200 * Math.cos(step / 20)),
    );
    await page.mouse.up();
    zoomingFrameRate = await measureFrameRate(page, async step => {
      // Ten steps in, ten steps out.
      await page.mouse.wheel(0, step % 20 < 10 ? -100 : 100);
      await sleep(50);
    });
  });
  return {
    openingTime: median(warmOpeningTimes),
    panningFrameRate,
    zoomingFrameRate,
    longestTask: Math.max(0, ...workAtRest.longTasks),
    longestTaskWhileMoving: Math.max(0, ...workWhileMoving.longTasks),
  };
}

/** The app may be slower than the bare page by this factor. */
const maxRatio = 1.3;
/** Accepts a lower frame rate if that of the bare page is low too, as on a slow machine. */
const isSmooth = (framesPerSecond: number, ratio: number) => framesPerSecond > 57 || ratio > 1 / maxRatio;

const goals: Goal<Figures>[] = [
  {
    figure: 'openingTime',
    label: 'Time until the first groups',
    unit: 'ms',
    goal: 'under 1000, ratio under 1.3',
    isMet: (time, ratio) => time < 1000 && ratio < maxRatio,
  },
  {
    figure: 'panningFrameRate',
    label: 'Frames per second while panning',
    goal: '60, or ratio over 0.77',
    isMet: isSmooth,
  },
  {
    figure: 'zoomingFrameRate',
    label: 'Frames per second while zooming',
    goal: '60, or ratio over 0.77',
    isMet: isSmooth,
  },
  {
    figure: 'longestTask',
    label: 'Longest task during the messages',
    unit: 'ms',
    goal: '50 at most',
    isMet: time => time <= 50,
  },
  {
    figure: 'longestTaskWhileMoving',
    label: 'Longest task while moving the map',
    unit: 'ms',
    goal: '50 at most, or ratio under 1',
    isMet: (time, ratio) => time <= 50 || ratio < 1,
  },
];

/** Measures the map view. */
export default async function measureMapView(context: BenchmarkContext) {
  const { seconds } = context;
  const appFigures = await measurePage(await openApp(context), seconds, {
    openMapScript: buildNavigationScript('mapview/All'),
    closeMapScript: buildNavigationScript('members/dashboard'),
  });
  const bareFigures = await measurePage(
    await openBarePageWithFleet(context, 'bare-map.html', 'ol/dist/ol.js'),
    seconds,
    { openMapScript: 'openMap()' },
  );
  printResults(
    `${vehicleCount} vehicles on the map, ${messagesPerSecond} messages per second, ${seconds} seconds`,
    goals,
    appFigures,
    bareFigures,
  );
}
