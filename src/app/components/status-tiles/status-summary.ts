import { computed, inject } from '@angular/core';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Session } from '@app/services/session/session';
import { statusColor, vehicleStatuses } from '@app/services/live/vehicle-outlines';

const defaultColours = vehicleStatuses.map(status => ({ [status]: statusColor[status] }));

/** Returns the number of vehicles in each status, for the statuses, order and colours that the company has set up. */
export function createStatusSummary() {
  const fleet = inject(LiveFleet);
  const session = inject(Session);
  return computed(
    () => {
      const counts = fleet.counts();
      const colours: Record<string, string>[] = session.getData('appSettings')?.statusColor ?? defaultColours;
      return colours
        .flatMap(colour => Object.entries(colour))
        .map(([type, color]) => ({ type, label: type.replaceAll('_', ' '), count: counts[type] ?? 0, color }));
    },
    // Live messages arrive all the time. Update the page only if a number has changed.
    { equal: (previous, current) => JSON.stringify(previous) === JSON.stringify(current) },
  );
}
