import { effect, inject } from '@angular/core';
import { Session } from './session';

/**
 * The browser's tabs share one storage. When another tab ends or replaces the session of this one, this one begins
 * anew: it would go on showing one company and asking for the next.
 */
export function followOtherTabs() {
  const session = inject(Session);
  const user = () => `${session.text('corpId')} ${session.text('userName')}`;
  const isLoggedIn = () => session.text('login') === 'true' || !!session.adminLocalStorage.dealerLoginData;

  let own: string | undefined;
  let endings = session.endings;
  effect(() => {
    session.writes();
    if (endings !== session.endings) own = undefined;
    endings = session.endings;
    // What this tab stores may come before the news of what the other did, so every write is a reason to look.
    if (own && own !== user()) location.reload();
    else own = isLoggedIn() ? user() : undefined;
  });
}
