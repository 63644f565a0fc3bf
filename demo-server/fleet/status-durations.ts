import type { Status } from '@app/services/live/live-record';
import { formatDuration } from '../dates.ts';

/**
 * Formats how long a vehicle was running, idling, stopped and towed, as "days:hours:minutes:seconds". Overspeed counts
 * as running.
 */
export const formatStatusDurations = ({
  Running = 0,
  Overspeed = 0,
  Idle = 0,
  Stop = 0,
  Towed = 0,
}: Partial<Record<Status, number>>) => ({
  running: formatDuration(Running + Overspeed),
  idle: formatDuration(Idle),
  stop: formatDuration(Stop),
  towed: formatDuration(Towed),
});
