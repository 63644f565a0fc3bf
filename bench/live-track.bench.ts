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
  /** Additional megabytes in use after each minute. */
  memoryGrowth: number;
}

const figureRows: FigureRow<Figures>[] = [
  // The trail behind the vehicle grows while it moves, so some growth is normal.
  { figure: 'memoryGrowth', label: 'Memory growth per minute', unit: 'MB', goal: under(2) },
];

/** Measures the live track of a vehicle that reports four times per second, which is four times as often as usual. */
export default async function measureLiveTrack(context: BenchmarkContext) {
  const { server, measuringSeconds } = context;
  const fleet = server.world().fleet('bench');
  const vehicle = fleet.find(({ record }) => record.status === 'Running')!;
  const page = await openApp(context);
  await setSessionValues(page, { selectedVin: JSON.stringify(vehicle.record) });
  await page.evaluate(`location.hash = '#/livetrack/vin'`);
  // The demo server waits for a second between two reports of a tracked vehicle. Pretend that this second is over, so
  // that the vehicle reports immediately.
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
