import { DestroyRef, effect, inject, Injectable, Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { Overlays } from '@app/blocks/overlays';
import { Session } from '@app/services/session/session';
import type { ListState, VehicleList } from './vehicle-list';

interface SavedList {
  sessionNumber: number;
  /** The `type` in the URL of the page, which determines the vehicles to list. */
  listType: string;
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
  findState(sessionNumber: number, listType: string) {
    const isSameList = this.savedList?.sessionNumber === sessionNumber && this.savedList.listType === listType;
    return isSameList ? this.savedList?.state : undefined;
  }
}

/**
 * Restores the list's last state if the user returns with the back button. Otherwise, shows the vehicles of the `type`
 * in the URL without any filters. Also resets the list if the user clicks on the page's menu entry, or types its URL,
 * while the page is open.
 */
export function restoreListOnBackNavigation(list: VehicleList, listType: Signal<string>) {
  const listMemory = inject(ListMemory);
  const overlays = inject(Overlays);
  const router = inject(Router);
  const { sessionNumber } = inject(Session);
  // Restore the list only for the URL that the user has returned to, not when the URL changes later.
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
    // The router also skips the navigation that restores the browser's history after Back has closed a popup.
    if (isPageOpenAlready && !overlays.isBackOrForward(event)) list.reset(listType());
  });

  inject(DestroyRef).onDestroy(() => listMemory.save({ sessionNumber, listType: listType(), state: list.getState() }));
}

function isBackNavigation(router: Router) {
  // If the tab layout opens together with the page, the page is created after the navigation has ended. Use the last
  // navigation then.
  const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
  return navigation?.trigger === 'popstate';
}
