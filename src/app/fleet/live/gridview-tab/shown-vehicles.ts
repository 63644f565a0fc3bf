import { DestroyRef, inject, Signal } from '@angular/core';
import { LiveRecord } from '@app/services/live/live-record';
import { Session } from '@app/services/session/session';

/** More would leave no room in the browser's storage. */
const most = 1000;

/** The vehicles that the grid has selected, and those of them that it shows. */
interface Vehicles {
  selected: Signal<LiveRecord[]>;
  shown: Signal<LiveRecord[]>;
}

/**
 * Other screens find in the session what the grid shows. It is written when the grid is left or the page is hidden;
 * with every live message it would be far too often.
 */
export function keepShownVehicles({ selected, shown }: Vehicles) {
  const session = inject(Session);
  const { sessionNumber } = session;

  const write = () => {
    // A log-out empties the session before the grid is left; nothing of the company may return to it.
    if (session.sessionNumber !== sessionNumber) return;
    const length = String(shown().length);
    if (session.text('gridDataLength') !== length) session.write('updateGridData', 'true');
    session.write('gridDataLength', length);
    session.write('maxLength', String(selected().length));
    session.write('gridData', shown().slice(0, most));
  };
  const writeWhenHidden = () => {
    if (document.hidden) write();
  };

  document.addEventListener('visibilitychange', writeWhenHidden);
  inject(DestroyRef).onDestroy(() => {
    document.removeEventListener('visibilitychange', writeWhenHidden);
    write();
  });
}
