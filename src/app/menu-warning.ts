import { effect, inject } from '@angular/core';
import { parseJson } from './services/json';
import { Session } from './services/session/session';

/** How long to wait before checking the menu, in milliseconds. Gives the session's first page time to load. */
const checkDelay = 2000;

/**
 * Logs a warning if the server sends menu names that the app doesn't know, because the user won't see those entries.
 * Runs once after each login and page reload.
 */
export function warnAboutUnknownMenuNames() {
  const session = inject(Session);
  let checkedSessionNumber: number | undefined;
  effect(() => {
    const { sessionNumber } = session;
    const hasMenu = !!session.visitor() && !!session.getData('mainMenu');
    // Opening the dashboard may reload the menu. Don't warn again in the same session.
    if (!hasMenu || sessionNumber === checkedSessionNumber) return;
    checkedSessionNumber = sessionNumber;
    setTimeout(() => {
      const isSessionOver = session.sessionNumber !== sessionNumber;
      // If the import fails, skip the warning. It isn't important enough to ask users to reload the app.
      if (!isSessionOver) void logUnknownNames(session).catch(() => undefined);
    }, checkDelay);
  });
}

async function logUnknownNames(session: Session) {
  // Import this on demand, because it includes the large list of reports.
  const { findUnknownActions, findUnknownMenuNames } = await import('./unknown-menu-names');
  const cardMenu = parseJson<unknown>(session.getData('loginData')?.[1].cardmenu);
  const unknownNames = [...findUnknownMenuNames(session.getData('mainMenu') ?? []), ...findUnknownActions(cardMenu)];
  if (!unknownNames.length) return;
  const quotedNames = unknownNames.map(name => `"${name}"`).join(', ');
  console.warn(`Unknown names in this user's menu: ${quotedNames}. See docs/servers.md.`);
}
