import { inject, Injectable } from '@angular/core';
import { AlertController, LoadingController, ModalController, ToastController } from './overlay-controllers';
import { getAndroidBridge } from './phone/android-bridge';

/** Loaders close themselves after this many milliseconds, in case the caller never closes them. */
const maxLoaderDuration = 600_000;

export const noResponseText = 'The server did not answer. Please try again.';

/**
 * Determines a message's colour, and the icon if it's a toast. Refusals count as errors, and `'hint'` is for anything
 * that is neither a success nor an error.
 */
export type Tone = 'success' | 'error' | 'hint';

const toneIcons = {
  success: 'checkmark-circle-outline',
  error: 'alert-circle-outline',
  hint: 'information-circle-outline',
};

/** Shows alerts, toasts and the app-wide loader. */
@Injectable({ providedIn: 'root' })
export class Dialogs {
  private readonly alerts = inject(AlertController);
  private readonly loaders = inject(LoadingController);
  private readonly toasts = inject(ToastController);
  private readonly modals = inject(ModalController);

  /**
   * The open loaders, with the topmost one last. We can't rely on Ionic's `getTop`, because it still returns a loader
   * that is closing. Dismissing two loaders in a row would dismiss the same one twice.
   */
  private readonly shownLoaders: Promise<HTMLIonLoadingElement>[] = [];
  private visibleToast?: HTMLIonToastElement;
  /** Resolves when the latest toast with a timeout has closed. */
  toastDismissed: Promise<unknown> = Promise.resolve();
  currentAlert?: HTMLIonAlertElement;
  /**
   * Resolves when the latest alert has closed, or right away if there is none. Later alerts from this service, loaders
   * and everything that `Overlays` opens (such as popups and confirmation prompts) wait for this.
   */
  alertClosed: Promise<unknown> = Promise.resolve();

  get isLoading() {
    return this.shownLoaders.length > 0;
  }

  async presentAlert(header: string, message: string, tone: Tone = 'hint') {
    await this.openAlert({ header, message, buttons: ['OK'], backdropDismiss: false, cssClass: tone });
  }

  async showAlert(message: string, tone: Tone = 'hint', header = 'Message') {
    await this.openAlert({ header, message, buttons: ['Ok'], cssClass: tone });
  }

  /** Like `showAlert`, but leaves the focus in the current field so that the user can keep typing or scanning. */
  async showWhileTyping(message: string) {
    const cssClass = ['error', 'ion-disable-focus-trap'];
    await this.openAlert({ header: 'Message', message, buttons: ['Ok'], cssClass }, { keepsFieldFocused: true });
  }

  /** Closes the open alert by clicking its button, so that the button's handler runs. */
  closeAlert() {
    this.currentAlert?.querySelector<HTMLElement>('.alert-button')!.click();
  }

  /** Like `showAlert`, but the button also closes the popup behind the alert. */
  async showConfirmcer(message: string) {
    const closePopup = () => void this.modals.getTop().then(popup => popup?.dismiss());
    await this.openAlert({ header: 'Message', message, buttons: [{ text: 'Ok', handler: closePopup }] });
  }

  /**
   * Tells the user that there is no network connection. The button reopens the alert if the browser is still offline.
   */
  async showConnectionError() {
    if (this.isLoading) await this.dismissLoader();
    const checkAgain = () => {
      if (!navigator.onLine) void this.showConnectionError();
    };
    await this.openAlert({
      header: ' Connection Error',
      message: 'Please check your internet connection',
      backdropDismiss: false,
      buttons: [{ text: 'Connected', handler: checkAgain }],
    });
  }

  /** Shows an alarm. Closing it also stops the alarm sound in the Android app. */
  async alarmPopup(header: string, message: string) {
    const alert = await this.openAlert({ header, message, buttons: ['OK'], cssClass: 'custom-popup' });
    void alert.onDidDismiss().then(() => getAndroidBridge()?.stopMediaPlayer());
  }

  async presentToast(message: string, tone: Tone = 'hint') {
    await this.showTimedToast(message, tone, 2000);
  }

  async presentNoResponse() {
    await this.presentToast(noResponseText, 'error');
  }

  async presentToastwithmoretime(message: string, tone: Tone = 'hint') {
    await this.showTimedToast(message, tone, 6000);
  }

  /** Shows a toast without a timeout, so the caller has to dismiss it. The page remains usable in the meantime. */
  presentNotice(message: string) {
    return this.openToast(message, 'hint');
  }

  /** Opens a loader and returns a function that closes it. Each call opens a loader of its own. */
  async presentLoader() {
    const loader = this.alertClosed.then(() => this.showLoader());
    this.shownLoaders.push(loader);
    setTimeout(() => void this.closeLoader(loader), maxLoaderDuration);
    await loader;
    return () => this.closeLoader(loader);
  }

  /** Closes the topmost loader. */
  async dismissLoader() {
    await this.closeLoader(this.shownLoaders.at(-1));
  }

  /** Closes a loader, unless it has already been closed. */
  private async closeLoader(pendingLoader: Promise<HTMLIonLoadingElement> | undefined) {
    if (!pendingLoader || !this.shownLoaders.includes(pendingLoader)) return;
    this.shownLoaders.splice(this.shownLoaders.indexOf(pendingLoader), 1);
    const loader = await pendingLoader;
    await loader.dismiss();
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

  /** Opens an alert once the previous one has closed. Resolves when the new alert is visible. */
  private async openAlert(
    options: Parameters<AlertController['create']>[0],
    { keepsFieldFocused }: { keepsFieldFocused: boolean } = { keepsFieldFocused: false },
  ) {
    const pendingAlert = this.alertClosed.then(() => this.showNextAlert(options, keepsFieldFocused));
    this.alertClosed = pendingAlert.then(
      alert => alert.onDidDismiss().then(() => (this.currentAlert = undefined)),
      () => undefined,
    );
    return pendingAlert;
  }

  private async showNextAlert(options: Parameters<AlertController['create']>[0], keepsFieldFocused: boolean) {
    // `keyboardClose` takes the focus away from the current field.
    const alert = await this.alerts.create({ ...options, keyboardClose: !keepsFieldFocused });
    this.currentAlert = alert;
    const focusedField = keepsFieldFocused ? (document.activeElement as HTMLElement | null) : null;
    if (focusedField) returnFocusWhileOpening(alert, focusedField);
    await alert.present();
    // Unless the user is typing, focus the button so that the Enter key closes the alert.
    const elementToFocus = focusedField ?? alert.querySelector<HTMLElement>('.alert-button');
    elementToFocus?.focus();
    return alert;
  }

  /**
   * Shows a toast that closes by itself. Longer messages stay visible for longer. Dismisses the previous timed toast,
   * which would otherwise show behind the new one.
   */
  private async showTimedToast(message: string, tone: Tone, duration: number) {
    const readingTime = Math.min(30 * message.length, 6000);
    const toast = await this.openToast(message, tone, duration + readingTime);
    void this.visibleToast?.dismiss();
    this.visibleToast = toast;
    this.toastDismissed = toast.onDidDismiss();
  }

  /** Opens a toast at the top of the screen, where it doesn't cover the buttons at the bottom. */
  private async openToast(message: string, tone: Tone, duration?: number) {
    const appearance = { icon: toneIcons[tone], cssClass: tone, position: 'top' } as const;
    const toast = await this.toasts.create({ message, duration, ...appearance });
    // Let the Escape key close the toast. Otherwise, Escape would do nothing while a toast is open, and wouldn't even
    // close a popup behind it.
    Object.assign(toast, { backdropDismiss: true });
    void toast.present();
    return toast;
  }
}

/**
 * Keeps the focus in a field while an alert opens. Ionic takes the focus away twice, and a barcode scanner would lose
 * digits each time.
 */
function returnFocusWhileOpening(alert: HTMLIonAlertElement, field: HTMLElement) {
  for (const eventName of ['ionAlertWillPresent', 'focusin']) {
    alert.addEventListener(eventName, () => field.focus(), { once: true });
  }
}
