import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import type { TrackPoint } from '../src/app/components/vts-trackhistory/track.ts';
import { startOfDay } from '../demo-server/dates.ts';
import { buildTrack } from '../demo-server/fleet/track-history.ts';
import { setSessionValues } from '../e2e/fixtures.ts';
import {
  atMost,
  measureHeap,
  median,
  openApp,
  printResults,
  recordMainThread,
  under,
  type BenchmarkContext,
  type FigureRow,
} from './measure.ts';

const pointCount = 20_000;

/** Times are in milliseconds. */
interface Figures {
  /** Time from the end of the response until the track is on screen. */
  drawingTime: number;
  longestTask: number;
  /** Heap growth in megabytes per minute of playback. */
  memoryGrowth: number;
}

const figureRows: FigureRow<Figures>[] = [
  { figure: 'drawingTime', label: 'Time until the track is drawn', unit: 'ms', goal: under(300) },
  { figure: 'longestTask', label: 'Longest task of the playback at full speed', unit: 'ms', goal: atMost(50) },
  // The vehicle's trail gets longer as it drives, so some growth is normal.
  { figure: 'memoryGrowth', label: 'Memory growth per minute', unit: 'MB', goal: under(2) },
];

/** Interpolates a track so that it has `pointCount` points, with the vehicle moving at each of them. */
function createLongTrackWithoutStops(track: TrackPoint[]): TrackPoint[] {
  // The playback skips points where the speed is 0.
  const minMovingSpeed = 1;
  // A track point's `odometer` is the distance from the previous point. Any value will do here.
  const metresSincePreviousPoint = 5;
  const locatedPoints = track.filter(({ latitude }) => latitude);
  return Array.from({ length: pointCount }, (_, i) => {
    const fractionalIndex = (i / pointCount) * (locatedPoints.length - 1);
    const index = Math.floor(fractionalIndex);
    const fraction = fractionalIndex - index;
    const [previous, next] = locatedPoints.slice(index, index + 2);
    const interpolate = (from: number | string, to: number | string) =>
      Number(from) + (Number(to) - Number(from)) * fraction;
    return {
      ...previous,
      latitude: interpolate(previous.latitude, next.latitude),
      longitude: interpolate(previous.longitude, next.longitude),
      speed: previous.speed || minMovingSpeed,
      odometer: metresSincePreviousPoint,
    };
  });
}

/**
 * Selects another segment of the track (the drive between two stops). Returns how many milliseconds it takes from the
 * server's response until the segment is on screen.
 */
const measureDrawing = (page: Page, segmentIndex: number) =>
  page.evaluate(async index => {
    const waitForNextFrame = () => new Promise(requestAnimationFrame);
    const isDrawn = () => !document.querySelector<HTMLButtonElement>('[aria-label=Play]')!.disabled;
    performance.clearResourceTimings();
    document.querySelectorAll<HTMLInputElement>('input[name=segment]')[index].click();
    // The previous segment stays on screen for a moment, so wait for it to disappear first.
    while (isDrawn()) await waitForNextFrame();
    while (!isDrawn()) await waitForNextFrame();
    await waitForNextFrame();
    const [request] = performance
      .getEntriesByType('resource')
      .filter(({ name }) => name.includes('/device/trackhistory'));
    return performance.now() - (request as PerformanceResourceTiming).responseEnd;
  }, segmentIndex);

/** Plays the track at full speed. Returns the duration of the longest task, and the memory growth per minute. */
async function measurePlayback(page: Page, measuringSeconds: number) {
  const devtools = await page.context().newCDPSession(page);
  const maxSpeed = '1000';
  await page.getByLabel('Speed', { exact: true }).fill(maxSpeed);
  await page.getByRole('button', { name: 'Play' }).click();
  const warmUpTime = 10_000;
  await sleep(warmUpTime);

  const heapBefore = await measureHeap(devtools);
  const { longestTask } = await recordMainThread(page, () => sleep(1000 * measuringSeconds));
  const heapGrowth = (await measureHeap(devtools)) - heapBefore;
  return { longestTask, memoryGrowth: heapGrowth / (measuringSeconds / 60) };
}

/** Measures how well the app draws and plays back a very long track. */
export default async function measureTrackHistory(context: BenchmarkContext) {
  const { server, measuringSeconds } = context;
  const vehicle = server.world().fleet('acme')[0];
  const now = Date.now();
  const drivenPoints = buildTrack(vehicle, startOfDay(now, -14), now).filter(({ speed }) => speed);
  server.demo.respondWith('/device/trackhistory', { routeGeometry: createLongTrackWithoutStops(drivenPoints) });
  const segments = ['2026-03-01 08:00:00#2026-03-01 20:00:00', '2026-03-02 08:00:00#2026-03-02 20:00:00'];
  server.demo.respondWith('/trackHistory/trackhistoryVTS', segments);

  const page = await openApp(context);
  await setSessionValues(page, { selectedVin: JSON.stringify(vehicle.record) });
  await page.evaluate(`location.hash = '#/trackhistory'`);
  await page.getByRole('button', { name: 'Play' }).and(page.locator(':enabled')).waitFor();
  const drawingTimes = [];
  for (let i = 1; i <= 7; i++) {
    // Alternate between the two segments, because the app doesn't redraw the selected one.
    const otherSegmentIndex = i % 2;
    drawingTimes.push(await measureDrawing(page, otherSegmentIndex));
    await sleep(500);
  }

  printResults(`A track of ${pointCount} points, played back for ${measuringSeconds} seconds`, figureRows, {
    drawingTime: median(drawingTimes),
    ...(await measurePlayback(page, measuringSeconds)),
  });
}
