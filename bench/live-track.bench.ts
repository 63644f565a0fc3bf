import { setTimeout as sleep } from 'node:timers/promises';
import { setSessionValues } from '../e2e/fixtures.ts';
import {
  measureHeap,
  messagesPerSecond,
  openApp,
  printResults,
  under,
  vehicleCount,
  type BenchmarkContext,
  type FigureRow,
} from './measure.ts';

interface Figures {
  /** Heap growth in megabytes per minute. */
  memoryGrowth: number;
}

const figureRows: FigureRow<Figures>[] = [
  // The vehicle's trail gets longer as it drives, so some growth is normal.
  { figure: 'memoryGrowth', label: 'Memory growth per minute', unit: 'MB', goal: under(2) },
];

/**
 * Measures memory growth while live-tracking a vehicle that reports four times a second, which is four times the usual
 * rate.
 */
export default async function measureLiveTrack(context: BenchmarkContext) {
  const { server, measuringSeconds } = context;
  const fleet = server.world().fleet('bench');
  const vehicle = fleet.find(({ record }) => record.status === 'Running')!;
  const page = await openApp(context);
  await setSessionValues(page, { selectedVin: JSON.stringify(vehicle.record) });
  await page.evaluate(`location.hash = '#/livetrack/vin'`);
  // The demo server waits a second between reports from a tracked vehicle. Pretend that the second is up, so the next
  // report is due right away.
  const makeReportDue = () => (vehicle.secondsSinceReport = 1);
  const reportsPerSecond = 4;
  const reportTimer = setInterval(makeReportDue, 1000 / reportsPerSecond);
  const warmUpTime = 10_000;
  await sleep(warmUpTime);

  const devtools = await page.context().newCDPSession(page);
  const heapBefore = await measureHeap(devtools);
  await sleep(1000 * measuringSeconds);
  const heapGrowth = (await measureHeap(devtools)) - heapBefore;
  clearInterval(reportTimer);
  printResults(
    `One of ${vehicleCount} vehicles on the live track, ${messagesPerSecond} messages per second, ${measuringSeconds} seconds`,
    figureRows,
    { memoryGrowth: heapGrowth / (measuringSeconds / 60) },
  );
}
