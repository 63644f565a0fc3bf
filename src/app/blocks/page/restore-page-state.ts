import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';

/** What pages held when they were left, by their places in the browser's history. */
@Injectable({ providedIn: 'root' })
class LeftPages {
  readonly held = new Map<string, object>();

  constructor() {
    inject(Session).ended.subscribe(() => this.held.clear());
  }
}

/** For a page that people find again by a step back: what it held when they left it, or else `fresh`. It keeps this up to date. */
export function restorePageState<H extends object>(fresh: H): H {
  const { held } = inject(LeftPages);
  const state = { page: String(Math.random()), ...(history.state as object) };
  history.replaceState(state, '');
  const found = (held.get(state.page) as H | undefined) ?? fresh;
  held.set(state.page, found);
  return found;
}
