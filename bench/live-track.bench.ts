import { setTimeout } from 'node:timers/promises';
import { writeSession } from '../e2e/fixtures.ts';
import { heap, messagesPerSecond, openApp, report, vehicles, type Setting, type Wanted } from './measure.ts';

interface Figures {
  /** Megabytes that stay, for each minute. */
  growth: number;
}

const wanted: Wanted<Figures>[] = [
  ['Memory that stays, for each minute', 'growth', 'MB', value => value < 2, 'the trail'],
];

/** The live track of a vehicle that reports four times as often as devices do, so that its trail grows as fast. */
export default async function liveTrack(setting: Setting) {
  const { server, seconds } = setting;
  const fleet = server.world().fleet('bench');
  const vehicle = fleet.find(({ record }) => record.status === 'Running')!;
  const page = await openApp(setting);
  await writeSession(page, { selectedVin: JSON.stringify(vehicle.record) });
  await page.evaluate(`location.hash = '#/livetrack/vin'`);
  const clock = setInterval(() => (vehicle.secondsSinceReport = 1), 250);
  await setTimeout(10_000);

  const devtools = await page.context().newCDPSession(page);
  const before = await heap(devtools);
  await setTimeout(1000 * seconds);
  const growth = ((await heap(devtools)) - before) / (seconds / 60);
  clearInterval(clock);
  const title = `One of ${vehicles} vehicles followed, ${messagesPerSecond} messages a second, ${seconds} seconds`;
  report(title, wanted, { growth });
}
