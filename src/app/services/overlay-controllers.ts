import { inject, Injectable, InjectionToken, Injector } from '@angular/core';
import type { AlertController as Alerts } from '@ionic/angular/alert-controller';
import type { LoadingController as Loaders } from '@ionic/angular/loading-controller';
import type { ModalController as Modals } from '@ionic/angular/modal-controller';
import type { ToastController as Toasts } from '@ionic/angular/toast-controller';
import { Progress } from './progress';

/**
 * Lazy-loads Ionic's overlays (alerts, popups, toasts), which would make up a third of the initial bundle. We load them
 * in the background instead of waiting until one is needed, so that they still work if the network goes down.
 */
@Injectable({ providedIn: 'root' })
export class OverlayLibrary {
  private readonly injector = inject(Injector);
  private loading?: Promise<Controllers>;

  load() {
    this.loading ??= import('./overlay-library').then(
      ({ createOverlayControllers }) => createOverlayControllers(this.injector),
      (error: unknown) => {
        // Forget the failed attempt, so that the next call tries again.
        this.loading = undefined;
        throw error;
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

type ControllerMethod = 'create' | 'dismiss' | 'getTop';
type Methods = Record<ControllerMethod, (...args: unknown[]) => unknown>;

/** Creates an injection token for one of Ionic's controllers. Its methods load the overlay library first. */
function createControllerToken<C extends Modals | Alerts | Loaders | Toasts>(name: keyof Controllers) {
  return new InjectionToken<Pick<C, ControllerMethod>>(name, {
    providedIn: 'root',
    factory: () => {
      const library = inject(OverlayLibrary);
      const progress = inject(Progress);
      const loadAndCall = async (method: ControllerMethod, args: unknown[]) => {
        const controllers = await progress.track(library.load());
        return (controllers[name] as unknown as Methods)[method](...args);
      };
      const methods: Methods = {
        create: (...args) => loadAndCall('create', args),
        dismiss: (...args) => loadAndCall('dismiss', args),
        getTop: (...args) => loadAndCall('getTop', args),
      };
      return methods as unknown as C;
    },
  });
}

export type AlertController = Alerts;
export const AlertController = createControllerToken<Alerts>('alerts');
export const LoadingController = createControllerToken<Loaders>('loaders');
export const ModalController = createControllerToken<Modals>('modals');
export const ToastController = createControllerToken<Toasts>('toasts');
