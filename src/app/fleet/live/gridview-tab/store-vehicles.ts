import { DestroyRef, inject, Signal } from '@angular/core';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';

/** Caps the number of stored vehicles, because browser storage is limited. */
const maxStoredVehicles = 1000;

/**
 * Session keys for the grid's vehicles and their counts. Nothing in this app reads `maxLength` or `updateGridData`, but
 * external code may rely on them.
 */
const sessionKeys = {
  shownVehicles: 'gridData',
  shownCount: 'gridDataLength',
  matchingCount: 'maxLength',
  hasShownCountChanged: 'updateGridData',
} as const;

/**
 * The vehicles that match the grid's filters, and those that the current view shows: all of them in the table, but only
 * the cards rendered so far in the card view.
 */
interface GridVehicles {
  matchingVehicles: Signal<LiveRecord[]>;
  shownVehicles: Signal<LiveRecord[]>;
}

/**
 * Saves the grid's vehicles to the session, where the map view reads them. We only do this when the user leaves the
 * grid or hides the browser tab, because the vehicles change with every live message.
 */
export function storeVehiclesOnLeave({ matchingVehicles, shownVehicles }: GridVehicles) {
  const session = inject(Session);
  const initialSessionNumber = session.sessionNumber;

  const storeVehicles = () => {
    // Logging out clears the session before this page is destroyed. Don't write the company's data into the next
    // session.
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
