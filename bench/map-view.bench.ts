import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import {
  atMost,
  bothOf,
  buildNavigationScript,
  eitherOf,
  measureMedianOpeningTime,
  messagesPerSecond,
  openApp,
  openReferencePageWithFleet,
  over,
  printResults,
  ratioToReference,
  recordMainThread,
  under,
  vehicleCount,
  type BenchmarkContext,
  type FigureRow,
} from './measure.ts';

/** Times are in milliseconds. */
interface Figures {
  /** How long the map takes to show the first vehicle clusters. Excludes loading the fleet. */
  openingTime: number;
  panningFrameRate: number;
  zoomingFrameRate: number;
  longestTask: number;
  longestTaskWhileMoving: number;
}

/** Scripts to run in the page. Leave out `closeMapScript` if `openMapScript` replaces the previous map. */
interface MapScripts {
  openMapScript: string;
  closeMapScript?: string;
}

/**
 * Opens the map and returns how many milliseconds it takes for the first label to appear. With this many vehicles,
 * that's the number on a cluster.
 */
const measureMapOpening = (page: Page, openMapScript: string) =>
  page.evaluate(async script => {
    // An indirect call to `eval` runs the script in the global scope.
    const runGlobally = eval;

    /** Waits for the map to draw its first text. To detect this, we temporarily patch the canvas method `fillText`. */
    const waitForFirstMapLabel = () =>
      new Promise<void>(resolve => {
        const { prototype } = CanvasRenderingContext2D;
        const { fillText: originalFillText } = prototype;
        prototype.fillText = function (...args) {
          // Ignore charts on the previous page, which may still be drawing text.
          const isOnMap = this.canvas.closest('.ol-layers');
          if (isOnMap) {
            prototype.fillText = originalFillText;
            resolve();
          }
          originalFillText.apply(this, args);
        };
      });

    const start = performance.now();
    const firstLabel = waitForFirstMapLabel();
    runGlobally(script);
    await firstLabel;
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }, openMapScript);

async function closeMap(page: Page, closeMapScript: string) {
  await page.evaluate(closeMapScript);
  await sleep(1000);
}

/** Calls `moveMap` repeatedly for four seconds and returns the frame rate. */
async function measureFrameRate(page: Page, moveMap: (step: number) => Promise<void>) {
  let isFinished = false;
  const pendingFrameRate = page
    .evaluate(async () => {
      const duration = 4000;
      const start = performance.now();
      let frameCount = 0;
      while (performance.now() - start < duration) {
        await new Promise(requestAnimationFrame);
        frameCount++;
      }
      const seconds = (performance.now() - start) / 1000;
      return frameCount / seconds;
    })
    .finally(() => (isFinished = true));
  for (let step = 0; !isFinished; step++) await moveMap(step);
  return pendingFrameRate;
}

/** Drags the map in circles. */
async function measurePanning(page: Page) {
  const [centreX, centreY, radius] = [700, 450, 200];
  await page.mouse.move(centreX, centreY);
  await page.mouse.down();
  const frameRate = await measureFrameRate(page, step => {
    const angle = step / 20;
    return page.mouse.move(centreX + radius * Math.sin(angle), centreY + radius * Math.cos(angle));
  });
  await page.mouse.up();
  return frameRate;
}

/** Keeps zooming in and out, ten steps at a time. */
const measureZooming = (page: Page) =>
  measureFrameRate(page, async step => {
    const zoomsIn = step % 20 < 10;
    await page.mouse.wheel(0, zoomsIn ? -100 : 100);
    await sleep(50);
  });

async function measurePage(
  page: Page,
  measuringSeconds: number,
  { openMapScript, closeMapScript }: MapScripts,
): Promise<Figures> {
  const openingTime = await measureMedianOpeningTime({
    count: 8,
    measureOpening: () => measureMapOpening(page, openMapScript),
    close: async () => {
      if (closeMapScript) await closeMap(page, closeMapScript);
    },
  });
  const workAtRest = await recordMainThread(page, () => sleep(1000 * measuringSeconds));
  const workWhileMoving = await recordMainThread(page, async () => ({
    panningFrameRate: await measurePanning(page),
    zoomingFrameRate: await measureZooming(page),
  }));
  return {
    openingTime,
    ...workWhileMoving.result,
    longestTask: workAtRest.longestTask,
    longestTaskWhileMoving: workWhileMoving.longestTask,
  };
}

/**
 * Movement counts as smooth if the frame rate is close to a typical screen's 60 frames per second or, for slow
 * machines, not much lower than the reference page's.
 */
const smoothMovement = eitherOf(over(57), ratioToReference(over(0.77)));

const figureRows: FigureRow<Figures>[] = [
  {
    figure: 'openingTime',
    label: 'Time until the first groups',
    unit: 'ms',
    goal: bothOf(under(1000), ratioToReference(under(1.3))),
  },
  { figure: 'panningFrameRate', label: 'Frames per second while panning', goal: smoothMovement },
  { figure: 'zoomingFrameRate', label: 'Frames per second while zooming', goal: smoothMovement },
  { figure: 'longestTask', label: 'Longest task during the messages', unit: 'ms', goal: atMost(50) },
  {
    figure: 'longestTaskWhileMoving',
    label: 'Longest task while moving the map',
    unit: 'ms',
    goal: eitherOf(atMost(50), ratioToReference(under(1))),
  },
];

export default async function measureMapView(context: BenchmarkContext) {
  const { measuringSeconds } = context;
  const appFigures = await measurePage(await openApp(context), measuringSeconds, {
    openMapScript: buildNavigationScript('mapview/All'),
    closeMapScript: buildNavigationScript('members/dashboard'),
  });

  const referencePage = await openReferencePageWithFleet(context, 'reference-map.html', 'ol/dist/ol.js');
  const referenceFigures = await measurePage(referencePage, measuringSeconds, { openMapScript: 'openMap()' });
  printResults(
    `${vehicleCount} vehicles on the map, ${messagesPerSecond} messages per second, ${measuringSeconds} seconds`,
    figureRows,
    appFigures,
    referenceFigures,
  );
}
