import { DestroyRef, effect, inject, Injectable, Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { Session } from '@app/services/session/session';
import type { ListState, VehicleList } from './vehicle-list';

/** Remembers the state of the vehicle list when the user leaves the page. */
@Injectable({ providedIn: 'root' })
class ListMemory {
  savedList?: { sessionNumber: number; type: string; state: ListState };
}

/**
 * Restores the list's last state if the user returns with the back button. Resets the list if the user opens it from a
 * menu, even if it is already open.
 */
export function syncListWithUrl(list: VehicleList, type: Signal<string>) {
  const listMemory = inject(ListMemory);
  const router = inject(Router);
  const { sessionNumber } = inject(Session);

  // If the tab layout opens at the same time, this page is created after the navigation has ended.
  const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
  const isBackNavigation = navigation?.trigger === 'popstate';
  let savedList = isBackNavigation ? listMemory.savedList : undefined;

  effect(() => {
    const currentType = type();
    const isSameList = savedList?.sessionNumber === sessionNumber && savedList.type === currentType;
    const savedState = isSameList ? savedList?.state : undefined;
    // Only the first URL after the return restores the list.
    savedList = undefined;
    untracked(() => {
      if (savedState) list.restoreState(savedState);
      else list.reset(currentType);
    });
  });

  // The router skips the navigation if the user opens the current URL again.
  router.events.pipe(takeUntilDestroyed()).subscribe(event => {
    if (event instanceof NavigationSkipped) list.reset(type());
  });

  inject(DestroyRef).onDestroy(() => {
    listMemory.savedList = { sessionNumber, type: type(), state: list.getState() };
  });
}
