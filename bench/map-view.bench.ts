import { setTimeout } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import {
  median,
  messagesPerSecond,
  openApp,
  openBarePageWithFleet,
  openTabScript,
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
  panningFrames: number;
  zoomingFrames: number;
  longestTask: number;
  longestTaskWhileMoving: number;
}

/** Runs code that opens the map. Returns the milliseconds until the map shows the size of a group of vehicles. */
const measureOpening = (page: Page, openMap: string) =>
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
  }, openMap);

/** Moves the map for four seconds, step by step. Returns the frames per second. */
async function measureFrames(page: Page, moveMap: (step: number) => Promise<void>) {
  const framesPerSecond = page.evaluate(async () => {
    const start = performance.now();
    let frames = 0;
    for (; performance.now() - start < 4000; frames++) await new Promise(requestAnimationFrame);
    return (1000 * frames) / (performance.now() - start);
  });
  let isFinished = false;
  void framesPerSecond.then(() => (isFinished = true));
  for (let step = 0; !isFinished; step++) await moveMap(step);
  return framesPerSecond;
}

/** `openMap` and `closeMap` are code that runs in the page. Without `closeMap`, opening replaces the former map. */
async function measurePage(page: Page, seconds: number, openMap: string, closeMap?: string): Promise<Figures> {
  const openingTimes = [];
  const openingCount = 8;
  for (let i = 0; i < openingCount; i++) {
    openingTimes.push(await measureOpening(page, openMap));
    await setTimeout(1500);
    const isLast = i === openingCount - 1;
    if (!closeMap || isLast) continue;
    await page.evaluate(closeMap);
    await setTimeout(1000);
  }
  const workAtRest = await recordMainThread(page, () => setTimeout(1000 * seconds));

  let panningFrames = 0;
  let zoomingFrames = 0;
  const workWhileMoving = await recordMainThread(page, async () => {
    await page.mouse.move(700, 450);
    await page.mouse.down();
    panningFrames = await measureFrames(page, step =>
      page.mouse.move(700 + 200 * Math.sin(step / 20), 450 + 200 * Math.cos(step / 20)),
    );
    await page.mouse.up();
    zoomingFrames = await measureFrames(page, async step => {
      // Ten steps in, ten steps out.
      await page.mouse.wheel(0, step % 20 < 10 ? -100 : 100);
      await setTimeout(50);
    });
  });
  return {
    // Ignores the first time, because it includes loading the code.
    openingTime: median(openingTimes.slice(1)),
    panningFrames,
    zoomingFrames,
    longestTask: Math.max(0, ...workAtRest.longTasks),
    longestTaskWhileMoving: Math.max(0, ...workWhileMoving.longTasks),
  };
}

/** The app may be slower than the bare page by this factor. */
const tolerance = 1.3;
/** Accepts a lower frame rate if that of the bare page is low too, as on a slow machine. */
const isSmooth = (framesPerSecond: number, ratio: number) => framesPerSecond > 57 || ratio > 1 / tolerance;

const goals: Goal<Figures>[] = [
  {
    figure: 'openingTime',
    label: 'Time until the first groups',
    unit: 'ms',
    goal: 'under 1000',
    isMet: (time, ratio) => time < 1000 && ratio < tolerance,
  },
  { figure: 'panningFrames', label: 'Frames per second while panning', goal: '60', isMet: isSmooth },
  { figure: 'zoomingFrames', label: 'Frames per second while zooming', goal: '60', isMet: isSmooth },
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
    goal: '50 at most',
    isMet: (time, ratio) => time <= 50 || ratio < 1,
  },
];

/** Measures the map view. */
export default async function measureMapView(context: BenchmarkContext) {
  const { seconds } = context;
  const appFigures = await measurePage(
    await openApp(context),
    seconds,
    openTabScript('mapview/All'),
    openTabScript('members/dashboard'),
  );
  const bareFigures = await measurePage(
    await openBarePageWithFleet(context, 'bare-map.html', 'ol/dist/ol.js'),
    seconds,
    'openMap()',
  );
  printResults(
    `${vehicleCount} vehicles on the map, ${messagesPerSecond} messages per second, ${seconds} seconds`,
    goals,
    appFigures,
    bareFigures,
  );
}
