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
  /** Time until the first groups of vehicles are on screen. The fleet is already loaded. */
  openingTime: number;
  panningFrameRate: number;
  zoomingFrameRate: number;
  longestTask: number;
  longestTaskWhileMoving: number;
}

/** Code that runs in the page. Without `closeMapScript`, opening the map replaces the previous one. */
interface MapScripts {
  openMapScript: string;
  closeMapScript?: string;
}

/** Opens the map. Returns the milliseconds until it shows the first label, which is the size of a group of vehicles. */
const measureMapOpening = (page: Page, openMapScript: string) =>
  page.evaluate(async script => {
    // Called by another name, `eval` runs the script in the global scope.
    const runGlobally = eval;

    /** Waits for the map's first text. Until then, replaces the browser's function that draws texts. */
    const waitForFirstMapLabel = () =>
      new Promise<void>(resolve => {
        const { prototype } = CanvasRenderingContext2D;
        const { fillText: originalFillText } = prototype;
        prototype.fillText = function (...args) {
          // The charts of the previous page may still draw texts, too.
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

/** Moves the map for four seconds, step by step. Returns the frames per second. */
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

/** Zooms ten steps in and ten steps out, again and again. */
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
 * Screens show 60 frames per second. On a slow machine, the app needs only about the frame rate of the reference page.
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
