import { setTimeout } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import type { TrackPoint } from '../src/app/components/vts-trackhistory/track.ts';
import { startOfDay } from '../demo-server/stamp.ts';
import { buildTrack } from '../demo-server/fleet/track-history.ts';
import { writeSession } from '../e2e/fixtures.ts';
import { heap, middle, noting, openApp, report, type Setting, type Wanted } from './measure.ts';

const points = 20_000;

interface Figures {
  /** Milliseconds from the answer of the server until the way is on screen. */
  draw: number;
  longestTask: number;
  /** Megabytes that stay, for each minute of playback. */
  growth: number;
}

const wanted: Wanted<Figures>[] = [
  ['From the answer to the drawn way', 'draw', 'ms', time => time < 300, 'under 300'],
  ['Longest task of the playback at full speed', 'longestTask', 'ms', time => time <= 50, '50 at most'],
  ['Memory that stays, for each minute', 'growth', 'MB', value => value < 2, 'the trail'],
];

/** The same way, told more often. */
function densely(track: TrackPoint[]): TrackPoint[] {
  const placed = track.filter(({ latitude }) => latitude);
  return Array.from({ length: points }, (_, i) => {
    const at = (i / points) * (placed.length - 1);
    const [from, to] = [placed[Math.floor(at)], placed[Math.floor(at) + 1]];
    const between = (a: number | string, b: number | string) => Number(a) + (Number(b) - Number(a)) * (at % 1);
    const place = {
      latitude: between(from.latitude, to.latitude),
      longitude: between(from.longitude, to.longitude),
    };
    return { ...from, ...place, speed: from.speed || 1, odometer: 5 };
  });
}

/** Chooses another outing, and resolves with the milliseconds from its arrival until it is on screen. */
const timeToWay = (page: Page, outing: number) =>
  page.evaluate(async at => {
    const frame = () => new Promise(requestAnimationFrame);
    const isReady = () => !document.querySelector<HTMLButtonElement>('[aria-label=Play]')!.disabled;
    performance.clearResourceTimings();
    document.querySelectorAll<HTMLInputElement>('input[name=segment]')[at].click();
    while (isReady()) await frame();
    while (!isReady()) await frame();
    await frame();
    const [answer] = performance
      .getEntriesByType('resource')
      .filter(({ name }) => name.includes('/device/trackhistory'));
    return performance.now() - (answer as PerformanceResourceTiming).responseEnd;
  }, outing);

/** A long day, drawn and driven again. */
export default async function trackHistory(setting: Setting) {
  const { server, seconds } = setting;
  const vehicle = server.world().fleet('acme')[0];
  const now = Date.now();
  const way = densely(buildTrack(vehicle, startOfDay(now, -14), now).filter(({ speed }) => speed));
  const outings = [1, 2].map(day => `2026-03-0${day} 08:00:00#2026-03-0${day} 20:00:00`);
  server.demo.answer('/trackHistory/trackhistoryVTS', outings);
  server.demo.answer('/device/trackhistory', { routeGeometry: way });

  const page = await openApp(setting);
  await writeSession(page, { selectedVin: JSON.stringify(vehicle.record) });
  await page.evaluate(`location.hash = '#/trackhistory'`);
  await page.getByRole('button', { name: 'Play' }).and(page.locator(':enabled')).waitFor();
  const openings = [];
  for (let i = 1; i <= 7; i++) {
    openings.push(await timeToWay(page, i % 2));
    await setTimeout(500);
  }

  const devtools = await page.context().newCDPSession(page);
  await page.getByLabel('Speed', { exact: true }).fill('1000');
  await page.getByRole('button', { name: 'Play' }).click();
  await setTimeout(10_000);
  const before = await heap(devtools);
  const { tasks } = await noting(page, () => setTimeout(1000 * seconds));
  const growth = ((await heap(devtools)) - before) / (seconds / 60);
  report(`A way of ${points} points, driven again for ${seconds} seconds`, wanted, {
    draw: middle(openings),
    longestTask: Math.max(0, ...tasks),
    growth,
  });
}
