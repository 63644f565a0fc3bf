import { inject, Injectable } from '@angular/core';
import { AlertController, LoadingController, ModalController, ToastController } from './overlay-controllers';
import { androidBridge } from './phone/android-bridge';

const loaderLimit = 600_000;

export const noResponseText = 'The server did not answer. Please try again.';

/** What a message tells: that it worked, that it did not, or what else there is to know. */
export type Tone = 'success' | 'refusal' | 'hint';

const toneIcons = {
  success: 'checkmark-circle-outline',
  refusal: 'alert-circle-outline',
  hint: 'information-circle-outline',
};

/** What the user is told, and the app-wide loader. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  private readonly alerts = inject(AlertController);
  private readonly loaders = inject(LoadingController);
  private readonly toasts = inject(ToastController);
  private readonly modals = inject(ModalController);

  /** Ionic itself still names a sign the topmost while it fades, and two dismissals would take the same one away. */
  private readonly shownLoaders: Promise<HTMLIonLoadingElement>[] = [];
  private toastInSight?: HTMLIonToastElement;
  /** Resolves when the toast that was shown last has gone. */
  toastDismissed: Promise<unknown> = Promise.resolve();
  /** The one that is being read. */
  openMessage?: HTMLIonAlertElement;
  /** The next message, question or popup, and the loader, wait until the message before has been read. */
  messageClosed: Promise<unknown> = Promise.resolve();

  get isLoading() {
    return this.shownLoaders.length > 0;
  }

  async presentAlert(header: string, message: string, tone: Tone = 'hint') {
    await this.alert({ header, message, buttons: ['OK'], backdropDismiss: false, cssClass: tone });
  }

  async showConfirm(message: string, tone: Tone = 'hint', header = 'Message') {
    await this.alert({ header, message, buttons: ['Ok'], cssClass: tone });
  }

  /** Like `showConfirm`, for whoever goes on typing or scanning: the keyboard stays with the field that has it. */
  async showWhileTyping(message: string) {
    const cssClass = ['refusal', 'ion-disable-focus-trap'];
    await this.alert({ header: 'Message', message, buttons: ['Ok'], cssClass, keyboardClose: false });
  }

  /** Closes the message that is being read, as its button would. */
  closeMessage() {
    this.openMessage?.querySelector<HTMLElement>('.alert-button')!.click();
  }

  /** Like `showConfirm`; its button also closes the popup beneath it. */
  async showConfirmcer(message: string) {
    const close = () => void this.modals.getTop().then(popup => popup?.dismiss());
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

  async presentToast(message: string, tone: Tone = 'hint') {
    await this.passingToast(message, tone, 2000);
  }

  /** For a server that did not answer. */
  async presentNoResponse() {
    await this.presentToast(noResponseText, 'refusal');
  }

  async presentToastwithmoretime(message: string, tone: Tone = 'hint') {
    await this.passingToast(message, tone, 6000);
  }

  /** Stays until the caller takes it away; the page can be used meanwhile. */
  presentNotice(message: string) {
    return this.toast(message, 'hint');
  }

  /** Every call adds a sign of its own, and hands over what takes it away; `dismissLoader` takes the topmost. */
  async presentLoader() {
    const loader = this.messageClosed.then(() => this.showLoader());
    this.shownLoaders.push(loader);
    setTimeout(() => void this.takeAway(loader), loaderLimit);
    await loader;
    return () => this.takeAway(loader);
  }

  async dismissLoader() {
    await this.takeAway(this.shownLoaders.at(-1));
  }

  private async takeAway(loader?: Promise<HTMLIonLoadingElement>) {
    const at = this.shownLoaders.indexOf(loader!);
    if (at < 0) return;
    this.shownLoaders.splice(at, 1);
    await (await loader)!.dismiss();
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
    const shown = this.messageClosed.then(async () => {
      const alert = await this.alerts.create(options);
      this.openMessage = alert;
      const typing = options?.keyboardClose === false && (document.activeElement as HTMLElement | null);
      // It takes the focus twice on its way, and a scanner is fast enough to lose a digit to it.
      if (typing)
        for (const taken of ['ionAlertWillPresent', 'focusin'])
          alert.addEventListener(taken, () => typing.focus(), { once: true });
      await alert.present();
      // The Enter key closes a message too.
      (typing || alert.querySelector<HTMLElement>('.alert-button'))?.focus();
      return alert;
    });
    this.messageClosed = shown.then(
      alert => alert.onDidDismiss().then(() => (this.openMessage = undefined)),
      () => undefined,
    );
    return shown;
  }

  /**
   * The more there is to read, the longer it stays. It takes the place of the one before, which would look out from
   * behind it.
   */
  private async passingToast(message: string, tone: Tone, duration: number) {
    const toast = await this.toast(message, tone, duration + Math.min(30 * message.length, 6000));
    void this.toastInSight?.dismiss();
    this.toastInSight = toast;
    this.toastDismissed = toast.onDidDismiss();
  }

  /** At the top, where it stands in nobody's way: what people press next lies below. */
  private async toast(message: string, tone: Tone, duration?: number) {
    const look = { icon: toneIcons[tone], cssClass: tone, position: 'top' } as const;
    const toast = await this.toasts.create({ message, duration, ...look });
    // Else the Escape key would do nothing until it has gone. So it takes this away first, and then the popup beneath.
    Object.assign(toast, { backdropDismiss: true });
    // Nobody has to wait until it has slid in.
    void toast.present();
    return toast;
  }
}
