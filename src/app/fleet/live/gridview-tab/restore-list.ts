import { DestroyRef, effect, inject, Injectable, Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { Overlays } from '@app/blocks/overlays';
import { Session } from '@app/services/session/session';
import type { ListState, VehicleList } from './vehicle-list';

interface SavedList {
  sessionNumber: number;
  /** The `type` in the page's URL, which determines the vehicles to list. */
  listType: string;
  state: ListState;
}

/** Keeps the vehicle list's state after the user has left the page. */
@Injectable({ providedIn: 'root' })
class ListMemory {
  private savedList?: SavedList;

  save(list: SavedList) {
    this.savedList = list;
  }

  /** Returns the saved state if it belongs to the same session and the same `type` in the URL. */
  findState(sessionNumber: number, listType: string) {
    const isSameList = this.savedList?.sessionNumber === sessionNumber && this.savedList.listType === listType;
    return isSameList ? this.savedList?.state : undefined;
  }
}

/**
 * Restores the list's last state when the user comes back with the back or forward button, or by typing the URL.
 * Otherwise, for example when they open the page from the menu, shows the vehicles for the `type` in the URL without
 * any filters. Also resets the list when the user clicks the menu entry or types the URL while the page is already
 * open.
 */
export function restoreListOnBackNavigation(list: VehicleList, listType: Signal<string>) {
  const listMemory = inject(ListMemory);
  const overlays = inject(Overlays);
  const router = inject(Router);
  const { sessionNumber } = inject(Session);
  // Only restore the list for the URL that the user came back to, not when the URL changes later.
  let canRestore = isBackNavigation(router);

  effect(() => {
    const currentType = listType();
    const savedState = canRestore ? listMemory.findState(sessionNumber, currentType) : undefined;
    canRestore = false;
    untracked(() => {
      if (savedState) list.restoreState(savedState);
      else list.reset(currentType);
    });
  });

  router.events.pipe(takeUntilDestroyed()).subscribe(event => {
    const isPageOpenAlready = event instanceof NavigationSkipped;
    // When Back has closed a popup, the router restores the browser's history, which also counts as a skipped
    // navigation. Don't reset the list in that case.
    if (isPageOpenAlready && !overlays.isBackOrForward()) list.reset(listType());
  });

  inject(DestroyRef).onDestroy(() => listMemory.save({ sessionNumber, listType: listType(), state: list.getState() }));
}

function isBackNavigation(router: Router) {
  // If the tab layout opens along with this page, the navigation has already ended by the time the page is created.
  // Check the last navigation in that case.
  const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
  return navigation?.trigger === 'popstate';
}
