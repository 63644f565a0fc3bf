import { DestroyRef, inject, Signal } from '@angular/core';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';

/** Limits the stored vehicles, because the browser's storage is small. */
const maxStoredVehicles = 1000;

/**
 * The session's keys for the grid's vehicles and their counts. Nothing in this app reads `maxLength` and
 * `updateGridData`, but code outside of it may rely on them.
 */
const sessionKeys = {
  shownVehicles: 'gridData',
  shownCount: 'gridDataLength',
  matchingCount: 'maxLength',
  hasShownCountChanged: 'updateGridData',
} as const;

/** All vehicles that match the grid's filters, and those of them that are rendered. */
interface GridVehicles {
  matchingVehicles: Signal<LiveRecord[]>;
  shownVehicles: Signal<LiveRecord[]>;
}

/**
 * Stores the grid's vehicles in the session for other screens. Does so only when the user leaves the grid or hides the
 * browser tab, because the vehicles change with every live message.
 */
export function storeVehiclesOnLeave({ matchingVehicles, shownVehicles }: GridVehicles) {
  const session = inject(Session);
  const initialSessionNumber = session.sessionNumber;

  const storeVehicles = () => {
    // A log-out clears the session before this page closes. Don't write the company's data into the next session.
    const hasSessionEnded = session.sessionNumber !== initialSessionNumber;
    if (hasSessionEnded) return;

    const shownCount = String(shownVehicles().length);
    const hasShownCountChanged = shownCount !== session.getText(sessionKeys.shownCount);
    if (hasShownCountChanged) session.write(sessionKeys.hasShownCountChanged, 'true');
    session.write(sessionKeys.shownCount, shownCount);
    session.write(sessionKeys.matchingCount, String(matchingVehicles().length));
    session.write(sessionKeys.shownVehicles, shownVehicles().slice(0, maxStoredVehicles));
  };
  const handleVisibilityChange = () => {
    if (document.hidden) storeVehicles();
  };

  document.addEventListener('visibilitychange', handleVisibilityChange);
  inject(DestroyRef).onDestroy(() => {
    document.removeEventListener('visibilitychange', handleVisibilityChange);
    storeVehicles();
  });
}
