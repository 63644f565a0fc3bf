import { effect, inject } from '@angular/core';
import { parseJson } from './services/json';
import { Session } from './services/session/session';

/** Milliseconds to wait, so that the first page of the session loads first. */
const checkDelay = 2000;

/**
 * Logs the names in the user's menu that the app doesn't know, after each login and reload. The menu on the screen lacks
 * these entries.
 */
export function warnAboutUnknownMenuNames() {
  const session = inject(Session);
  let checkedSessionNumber: number | undefined;
  effect(() => {
    const { sessionNumber } = session;
    const hasMenu = !!session.visitor() && !!session.getData('mainMenu');
    // The dashboard reloads the menu, which needs no second warning.
    if (!hasMenu || sessionNumber === checkedSessionNumber) return;
    checkedSessionNumber = sessionNumber;
    setTimeout(() => {
      const isSessionOver = session.sessionNumber !== sessionNumber;
      // Ignore a failed import, because the warning is not important enough to offer users a reload.
      if (!isSessionOver) void logUnknownNames(session).catch(() => undefined);
    }, checkDelay);
  });
}

async function logUnknownNames(session: Session) {
  // Imported on demand, because the list of reports is large.
  const { findUnknownActions, findUnknownMenuNames } = await import('./unknown-menu-names');
  const cardMenu = parseJson<unknown>(session.getData('loginData')?.[1].cardmenu);
  const unknownNames = [...findUnknownMenuNames(session.getData('mainMenu') ?? []), ...findUnknownActions(cardMenu)];
  if (!unknownNames.length) return;
  const quotedNames = unknownNames.map(name => `"${name}"`).join(', ');
  console.warn(`Unknown names in this user's menu: ${quotedNames}. See docs/servers.md.`);
}
