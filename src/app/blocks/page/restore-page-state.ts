import { inject, Injectable } from '@angular/core';
import { Session } from '@app/services/session/session';

/** Keeps the states of visited pages by their ids. Each entry in the browser's history stores the id of its page. */
@Injectable({ providedIn: 'root' })
class SavedPageStates {
  readonly states = new Map<string, object>();

  constructor() {
    inject(Session).ended.subscribe(() => this.states.clear());
  }
}

/**
 * Returns the state that the page had when the user left it, if the user has returned with the back button, and
 * otherwise `initialState`. The page updates the returned object, so that it is up to date when the user leaves again.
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
