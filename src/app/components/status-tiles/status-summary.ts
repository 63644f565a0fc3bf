import { computed, inject } from '@angular/core';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Session } from '@app/services/session/session';
import { statusColor, vehicleStatuses } from '@app/services/live/vehicle-outlines';

/** Default status colours, in the same format as the company's setting: one object per status. */
const defaultColours = vehicleStatuses.map(status => ({ [status]: statusColor[status] }));

/**
 * Returns a signal with the number of vehicles in each status. The company's settings determine which statuses it
 * includes, their order and their colours.
 */
export function createStatusSummary() {
  const fleet = inject(LiveFleet);
  const session = inject(Session);
  return computed(
    () => {
      const counts = fleet.counts();
      const colourSettings: Record<string, string>[] = session.getData('appSettings')?.statusColor ?? defaultColours;
      return colourSettings
        .flatMap(statusColours => Object.entries(statusColours))
        .map(([status, color]) => ({
          type: status,
          label: status.replaceAll('_', ' '),
          count: counts[status] ?? 0,
          color,
        }));
    },
    // Live messages arrive constantly, so only update the page if something in the summary has changed.
    { equal: (previous, current) => JSON.stringify(previous) === JSON.stringify(current) },
  );
}
