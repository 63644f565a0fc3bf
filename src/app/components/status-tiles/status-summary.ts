import type { StatusCount } from '@app/services/live-record';
import { statusColor, vehicleStatuses } from '@app/services/vehicle-outlines';

const usual = vehicleStatuses.map(status => ({ [status]: statusColor[status] }));

/** The statuses that the company wants to see, in its order and colours. */
export const statusSummary = (counts: StatusCount, colours: Record<string, string>[] = usual) =>
  colours.flatMap(Object.entries<string>).flatMap(([type, color]) => ({
    type,
    label: type.replaceAll('_', ' '),
    count: counts[type] ?? 0,
    color,
  }));
