import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';

/** States of visited pages, keyed by page ID. Each page's ID is stored in its browser history entry. */
@Injectable({ providedIn: 'root' })
class SavedPageStates {
  readonly states = new Map<string, object>();

  constructor() {
    inject(Session).ended.subscribe(() => this.states.clear());
  }
}

/**
 * Returns the page's last state if the user has come back to it through the browser history, and `initialState`
 * otherwise. Pages keep their state up to date by changing the returned object. All states are discarded when the
 * session ends or the app reloads.
 */
export function restorePageState<State extends object>(initialState: State): State {
  const { states } = inject(SavedPageStates);
  const historyState = history.state as { page?: string } | null;
  const pageId = historyState?.page ?? String(Math.random());
  history.replaceState({ ...historyState, page: pageId }, '');
  const pageState = (states.get(pageId) as State | undefined) ?? initialState;
  states.set(pageId, pageState);
  return pageState;
}
