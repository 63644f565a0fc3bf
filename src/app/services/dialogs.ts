import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { androidBridge } from './phone/android-bridge';

const loaderLimit = 600_000;

/** What the user is told, and the app-wide loader. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  private readonly alerts = inject(AlertController);
  private readonly loaders = inject(LoadingController);
  private readonly toasts = inject(ToastController);
  private readonly modals = inject(ModalController);

  isLoading = false;
  /** Ionic itself still names a sign the topmost while it fades, and two dismissals would take the same one away. */
  private readonly shownLoaders: Promise<HTMLIonLoadingElement>[] = [];
  /** The next message, and the loader, wait until the one before has been read. */
  private read: Promise<unknown> = Promise.resolve();

  async presentAlert(header: string, message: string) {
    await this.alert({ header, message, buttons: ['OK'], backdropDismiss: false });
  }

  async showConfirm(message: string) {
    await this.alert({ header: 'Message', message, buttons: ['Ok'] });
  }

  /** Like `showConfirm`; its button also closes the popup beneath it. */
  async showConfirmcer(message: string) {
    const close = () => void this.modals.dismiss();
    await this.alert({ header: 'Message', message, buttons: [{ text: 'Ok', handler: close }] });
  }

  /** Asks again and again until the browser reports a network. */
  async networkChecker() {
    if (this.isLoading) await this.dismissLoader();
    await this.alert({
      header: ' Connection Error',
      message: 'Please check your internet connection',
      backdropDismiss: false,
      buttons: [{ text: 'Connected', handler: () => void (navigator.onLine || this.networkChecker()) }],
    });
  }

  async alarmPopup(header: string, message: string) {
    const alarm = await this.alert({ header, message, buttons: ['OK'], cssClass: 'custom-popup' });
    void alarm.onDidDismiss().then(() => androidBridge()?.stopMediaPlayer());
  }

  async presentToast(message: string) {
    await this.toast(message, 2500);
  }

  async presentToastwithmoretime(message: string) {
    await this.toast(message, 6000);
  }

  /** Every call adds a sign of its own, and `dismissLoader` takes away the topmost. */
  async presentLoader() {
    this.isLoading = true;
    setTimeout(() => void this.dismissLoader(), loaderLimit);
    const loader = this.read.then(() => this.showLoader());
    this.shownLoaders.push(loader);
    await loader;
  }

  async dismissLoader() {
    this.isLoading = false;
    const loader = await this.shownLoaders.pop();
    await loader?.dismiss();
  }

  private async showLoader() {
    const loader = await this.loaders.create({
      spinner: 'bubbles',
      message: 'Please Wait!',
      translucent: false,
      cssClass: 'custom-loader-class',
    });
    await loader.present();
    return loader;
  }

  /** Delivers the message once it is on screen. */
  private async alert(options: Parameters<AlertController['create']>[0]) {
    const shown = this.read.then(async () => {
      const alert = await this.alerts.create(options);
      await alert.present();
      return alert;
    });
    this.read = shown.then(
      alert => alert.onDidDismiss(),
      () => undefined,
    );
    return shown;
  }

  private async toast(message: string, duration: number) {
    const toast = await this.toasts.create({ message, duration, position: 'bottom' });
    // Nobody has to wait until it has slid in.
    void toast.present();
  }
}
