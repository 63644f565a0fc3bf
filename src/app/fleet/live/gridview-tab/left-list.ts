import { DestroyRef, effect, inject, Injectable, Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { Session } from '@app/services/session/session';
import type { ListLook, VehicleList } from './vehicle-list';

/** How the vehicle list looked when it was left. */
@Injectable({ providedIn: 'root' })
class LeftList {
  left?: { endings: number; type: string; look: ListLook };
}

/** Who comes back finds the list as he left it; who chooses it in a menu, even while it is open, begins anew. */
export function followAddress(list: VehicleList, type: Signal<string>) {
  const memory = inject(LeftList);
  const session = inject(Session);
  const router = inject(Router);
  const { sessionNumber } = session;
  // Within a frame that opens too, the page comes after its navigation.
  const navigation = router.currentNavigation() ?? router.lastSuccessfulNavigation();
  let left = navigation?.trigger === 'popstate' ? memory.left : undefined;

  effect(() => {
    const opened = type();
    untracked(() => {
      if (left?.endings === sessionNumber && left.type === opened) list.restore(left.look);
      else list.begin(opened);
    });
    left = undefined;
  });
  router.events.pipe(takeUntilDestroyed()).subscribe(event => {
    if (event instanceof NavigationSkipped) list.begin(type());
  });
  inject(DestroyRef).onDestroy(() => (memory.left = { endings: sessionNumber, type: type(), look: list.look() }));
}
