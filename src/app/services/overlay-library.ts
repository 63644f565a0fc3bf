import { Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';

export const overlayControllers = (parent: Injector) => {
  const injector = Injector.create({ providers: [ModalController], parent });
  return {
    alerts: injector.get(AlertController),
    loaders: injector.get(LoadingController),
    modals: injector.get(ModalController),
    toasts: injector.get(ToastController),
  };
};
