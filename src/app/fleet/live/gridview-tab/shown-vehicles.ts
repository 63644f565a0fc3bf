import { DestroyRef, inject, Signal } from '@angular/core';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';

/** Limits the stored vehicles, because the browser's storage is small. */
const maxStoredVehicles = 1000;

/** All vehicles that match the grid's filters, and those of them that are rendered. */
interface Vehicles {
  selected: Signal<LiveRecord[]>;
  shown: Signal<LiveRecord[]>;
}

/**
 * Stores the grid's vehicles in the session for other screens. Does so only when the user leaves the grid or hides the
 * browser tab, because the vehicles change with every live message.
 */
export function keepShownVehicles({ selected, shown }: Vehicles) {
  const session = inject(Session);
  const { sessionNumber } = session;

  const storeVehicles = () => {
    // A log-out clears the session before this page closes. Don't write the company's data into the next session.
    if (session.sessionNumber !== sessionNumber) return;
    const length = String(shown().length);
    if (session.getText('gridDataLength') !== length) session.write('updateGridData', 'true');
    session.write('gridDataLength', length);
    session.write('maxLength', String(selected().length));
    session.write('gridData', shown().slice(0, maxStoredVehicles));
  };
  const writeWhenHidden = () => {
    if (document.hidden) storeVehicles();
  };

  document.addEventListener('visibilitychange', writeWhenHidden);
  inject(DestroyRef).onDestroy(() => {
    document.removeEventListener('visibilitychange', writeWhenHidden);
    storeVehicles();
  });
}
