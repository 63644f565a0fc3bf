import { DestroyRef, effect, inject, Injectable, Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { Session } from '@app/services/session/session';
import type { ListState, VehicleList } from './vehicle-list';

/** Remembers the state of the vehicle list when the user leaves the page. */
@Injectable({ providedIn: 'root' })
class ListMemory {
  savedState?: { sessionNumber: number; type: string; state: ListState };
}

/**
 * Restores the list's last state if the user returns with the back button. Resets the list if the user opens it from a
 * menu, even if it is already open.
 */
export function syncListWithUrl(list: VehicleList, type: Signal<string>) {
  const memory = inject(ListMemory);
  const session = inject(Session);
  const router = inject(Router);
  const { sessionNumber } = session;
  // If the tab layout opens at the same time, this page is created after the navigation has ended.
  const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
  let savedState = navigation?.trigger === 'popstate' ? memory.savedState : undefined;

  effect(() => {
    const openedType = type();
    untracked(() => {
      const canRestore = savedState?.sessionNumber === sessionNumber && savedState.type === openedType;
      if (canRestore) list.restore(savedState!.state);
      else list.reset(openedType);
    });
    // Only the first URL after the return restores the list.
    savedState = undefined;
  });
  router.events.pipe(takeUntilDestroyed()).subscribe(event => {
    if (event instanceof NavigationSkipped) list.reset(type());
  });
  inject(DestroyRef).onDestroy(() => (memory.savedState = { sessionNumber, type: type(), state: list.getState() }));
}
