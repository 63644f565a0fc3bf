import { inject, Injectable, InjectionToken, Injector } from '@angular/core';
import type { AlertController as Alerts } from '@ionic/angular/alert-controller';
import type { LoadingController as Loaders } from '@ionic/angular/loading-controller';
import type { ModalController as Modals } from '@ionic/angular/modal-controller';
import type { ToastController as Toasts } from '@ionic/angular/toast-controller';
import { Progress } from './progress';

/**
 * Loads Ionic's overlays (alerts, popups, toasts) after the start, because they would make up a third of the initial
 * script. They are loaded in the background, not on first use, so that they also work when the network is lost.
 */
@Injectable({ providedIn: 'root' })
export class OverlayLibrary {
  private readonly injector = inject(Injector);
  private loading?: Promise<Controllers>;

  load() {
    this.loading ??= import('./overlay-library').then(
      ({ overlayControllers }) => overlayControllers(this.injector),
      (failure: unknown) => {
        this.loading = undefined;
        throw failure;
      },
    );
    return this.loading;
  }
}

interface Controllers {
  alerts: Alerts;
  loaders: Loaders;
  modals: Modals;
  toasts: Toasts;
}

/** Creates a token for a controller whose methods load the overlay library first. */
function lazyController<C extends Modals | Alerts | Loaders | Toasts>(name: keyof Controllers) {
  return new InjectionToken<Pick<C, 'create' | 'dismiss' | 'getTop'>>(name, {
    providedIn: 'root',
    factory: () => {
      const library = inject(OverlayLibrary);
      const progress = inject(Progress);
      const call =
        (method: 'create' | 'dismiss' | 'getTop') =>
        async (...args: unknown[]) =>
          ((await progress.track(library.load()))[name][method] as (...args: unknown[]) => unknown)(...args);
      return { create: call('create'), dismiss: call('dismiss'), getTop: call('getTop') } as unknown as C;
    },
  });
}

export type AlertController = Alerts;
export const AlertController = lazyController<Alerts>('alerts');
export const LoadingController = lazyController<Loaders>('loaders');
export const ModalController = lazyController<Modals>('modals');
export const ToastController = lazyController<Toasts>('toasts');
