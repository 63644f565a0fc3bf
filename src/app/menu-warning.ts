import { effect, inject } from '@angular/core';
import { Session } from './services/session/session';

/** Milliseconds to wait, so that the first page of the session loads first. */
const checkDelay = 2000;

/**
 * After each login and reload, tells developers in the console which names in the user's menu the app doesn't know.
 * Their entries are missing on the screen.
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
      if (!isSessionOver) void checkNames(session.getData('mainMenu') ?? []).catch(() => undefined);
    }, checkDelay);
  });
}

async function checkNames(menuNames: readonly string[]) {
  const { findUnknownMenuNames } = await import('./unknown-menu-names');
  const unknownNames = findUnknownMenuNames(menuNames);
  if (!unknownNames.length) return;
  const quotedNames = unknownNames.map(name => `"${name}"`).join(', ');
  console.warn(`Unknown names in this user's menu: ${quotedNames}. See docs/servers.md.`);
}
