import { effect, inject } from '@angular/core';
import { Session } from './session';

/**
 * The browser's tabs share one storage. When another tab ends or replaces the session of this one, this one begins
 * anew: it would go on showing one company and asking for the next.
 */
export function followOtherTabs() {
  const session = inject(Session);
  let own: string | undefined;
  let endings = session.endings;
  effect(() => {
    session.writes();
    if (endings !== session.endings) own = undefined;
    endings = session.endings;
    if (own && own !== session.owner()) location.reload();
    else own = session.visitor() === 'tripLink' || !session.visitor() ? undefined : session.owner();
  });
}
