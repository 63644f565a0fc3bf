import { DestroyRef, effect, inject, Injectable, Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { Session } from '@app/services/session/session';
import type { ListState, VehicleList } from './vehicle-list';

interface SavedList {
  sessionNumber: number;
  /** The `type` in the URL. */
  type: string;
  state: ListState;
}

/** Remembers the state of the vehicle list when the user leaves the page. */
@Injectable({ providedIn: 'root' })
class ListMemory {
  private savedList?: SavedList;

  save(list: SavedList) {
    this.savedList = list;
  }

  /** Returns the state of the list if it was saved in the same session and at the same URL. */
  findState(sessionNumber: number, type: string) {
    const isSameList = this.savedList?.sessionNumber === sessionNumber && this.savedList.type === type;
    return isSameList ? this.savedList?.state : undefined;
  }
}

/**
 * Restores the list's last state if the user returns with the back button. Resets the list if the user opens it from a
 * menu, even if it is already open.
 */
export function syncListWithUrl(list: VehicleList, type: Signal<string>) {
  const listMemory = inject(ListMemory);
  const router = inject(Router);
  const { sessionNumber } = inject(Session);
  // Restore the list only for the URL that the user has returned to, not when the URL changes later.
  let canRestore = isBackNavigation(router);

  effect(() => {
    const currentType = type();
    const savedState = canRestore ? listMemory.findState(sessionNumber, currentType) : undefined;
    canRestore = false;
    untracked(() => {
      if (savedState) list.restoreState(savedState);
      else list.reset(currentType);
    });
  });

  router.events.pipe(takeUntilDestroyed()).subscribe(event => {
    const isSameUrl = event instanceof NavigationSkipped;
    if (isSameUrl) list.reset(type());
  });

  inject(DestroyRef).onDestroy(() => listMemory.save({ sessionNumber, type: type(), state: list.getState() }));
}

function isBackNavigation(router: Router) {
  // If the tab layout opens at the same time, the page is created after the navigation has ended.
  const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
  return navigation?.trigger === 'popstate';
}
