import { computed, inject } from '@angular/core';
import { LiveFleet } from '@app/services/live/live-fleet';
import { Session } from '@app/services/session/session';
import { statusColor, vehicleStatuses } from '@app/services/live/vehicle-outlines';

const usual = vehicleStatuses.map(status => ({ [status]: statusColor[status] }));

/** How many vehicles have each status that the company wants to see, in its order and colours. */
export function statusSummary() {
  const fleet = inject(LiveFleet);
  const session = inject(Session);
  return computed(
    () => {
      const counts = fleet.counts();
      const colours: Record<string, string>[] = session.data('appSettings')?.statusColor ?? usual;
      return colours
        .flatMap(colour => Object.entries(colour))
        .map(([type, color]) => ({ type, label: type.replaceAll('_', ' '), count: counts[type] ?? 0, color }));
    },
    { equal: (before, now) => JSON.stringify(before) === JSON.stringify(now) },
  );
}
