import { setTimeout as sleep } from 'node:timers/promises';
import { setSessionValues } from '../e2e/fixtures.ts';
import {
  measureHeap,
  messagesPerSecond,
  openApp,
  printResults,
  vehicleCount,
  type BenchmarkContext,
  type Goal,
} from './measure.ts';

interface Figures {
  /** Additional megabytes in use after each minute. */
  memoryGrowth: number;
}

const goals: Goal<Figures>[] = [
  {
    figure: 'memoryGrowth',
    label: 'Memory growth per minute',
    unit: 'MB',
    // The trail behind the vehicle grows while it moves.
    goal: 'under 2',
    isMet: size => size < 2,
  },
];

/** Measures the live track of a vehicle that reports four times per second, which is four times as often as usual. */
export default async function measureLiveTrack(context: BenchmarkContext) {
  const { server, seconds } = context;
  const fleet = server.world().fleet('bench');
  const vehicle = fleet.find(({ record }) => record.status === 'Running')!;
  const page = await openApp(context);
  await setSessionValues(page, { selectedVin: JSON.stringify(vehicle.record) });
  await page.evaluate(`location.hash = '#/livetrack/vin'`);
  // A tracked vehicle reports as soon as it has been silent for a second.
  const reportTimer = setInterval(() => (vehicle.secondsSinceReport = 1), 250);
  await sleep(10_000);

  const devtools = await page.context().newCDPSession(page);
  const heapBefore = await measureHeap(devtools);
  await sleep(1000 * seconds);
  const heapGrowth = (await measureHeap(devtools)) - heapBefore;
  clearInterval(reportTimer);
  printResults(
    `One of ${vehicleCount} vehicles on the live track, ${messagesPerSecond} messages per second, ${seconds} seconds`,
    goals,
    { memoryGrowth: heapGrowth / (seconds / 60) },
  );
}
