import { inject, Injectable, InjectionToken, Injector } from '@angular/core';
import type { AlertController as Alerts } from '@ionic/angular/alert-controller';
import type { LoadingController as Loaders } from '@ionic/angular/loading-controller';
import type { ModalController as Modals } from '@ionic/angular/modal-controller';
import type { ToastController as Toasts } from '@ionic/angular/toast-controller';
import { Progress } from './progress';

/**
 * What lies over the pages would be a third of the first script, and no page needs it to open. So it follows in the
 * background, to be there when the network is not.
 */
@Injectable({ providedIn: 'root' })
export class OverlayLibrary {
  private readonly injector = inject(Injector);
  private arriving?: Promise<Controllers>;

  load() {
    this.arriving ??= import('./overlay-library').then(
      ({ overlayControllers }) => overlayControllers(this.injector),
      (failure: unknown) => {
        this.arriving = undefined;
        throw failure;
      },
    );
    return this.arriving;
  }
}

interface Controllers {
  alerts: Alerts;
  loaders: Loaders;
  modals: Modals;
  toasts: Toasts;
}

function later<C extends Modals | Alerts | Loaders | Toasts>(name: keyof Controllers) {
  return new InjectionToken<Pick<C, 'create' | 'dismiss' | 'getTop'>>(name, {
    providedIn: 'root',
    factory: () => {
      const library = inject(OverlayLibrary);
      const progress = inject(Progress);
      const call =
        (method: 'create' | 'dismiss' | 'getTop') =>
        async (...given: unknown[]) =>
          ((await progress.track(library.load()))[name][method] as (...given: unknown[]) => unknown)(...given);
      return { create: call('create'), dismiss: call('dismiss'), getTop: call('getTop') } as unknown as C;
    },
  });
}

export type AlertController = Alerts;
export const AlertController = later<Alerts>('alerts');
export const LoadingController = later<Loaders>('loaders');
export const ModalController = later<Modals>('modals');
export const ToastController = later<Toasts>('toasts');
