import { inject, Injectable, Injector } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { BehaviorSubject, Subject } from 'rxjs';
import { LiveRecord } from './live/live-record';
import { androidBridge } from './phone/android-bridge';
import { convertBlobToBase64 } from './phone/files';
import { Session } from './session/session';
import { statusColor, vehicleModel } from './live/vehicle-outlines';

const loaderLimit = 600_000;

/** The record of the logged-in company, as the logins hand it over. */
export interface CompanyInfo {
  companyId?: string;
  logo?: string;
  entryPoint?: string;
}

/** Dialogs, toasts, the app-wide loader, and small things that many screens ask for. */
@Injectable({ providedIn: 'root' })
export class CommonService {
  private readonly alerts = inject(AlertController);
  private readonly loaders = inject(LoadingController);
  private readonly toasts = inject(ToastController);
  private readonly modals = inject(ModalController);
  private readonly session = inject(Session);
  private readonly injector = inject(Injector);

  isLoading = false;
  /** Ionic itself still names a sign the topmost while it fades, and two dismissals would take the same one away. */
  private readonly shownLoaders: Promise<HTMLIonLoadingElement>[] = [];

  readonly companyInfo = new BehaviorSubject<CompanyInfo | ''>('');
  /** Tells a page to reload. */
  readonly getData = new Subject<unknown>();

  readonly convertBlobToBase64 = convertBlobToBase64;
  readonly vehicleModel = vehicleModel;
  readonly color = statusColor;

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
    const loader = this.showLoader();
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

  /** Downloads a table as a PDF, or on a phone saves and opens it. The rows hold the values in the titles' order. */
  async createPdf(head: string[], pdfDatas: unknown[][], _exportTitle: unknown, myPlatform: string, pdfName: string) {
    const { PdfExport } = await import('./export/pdf-export');
    await this.injector.get(PdfExport).createPdf(head, pdfDatas, myPlatform, pdfName);
  }

  /** A duration "days:hours:minutes:seconds" in words, or in hours for the shares of a chart. */
  timeConverter(format: string, returnType: 'display'): string;
  timeConverter(format: string, returnType: 'minutes'): number;
  timeConverter(format: string, returnType: 'display' | 'minutes') {
    const parts = format.split(':');
    if (returnType === 'minutes') {
      const [days, hours, minutes] = parts.map(Number);
      return days * 24 + hours + minutes / 60;
    }
    const named = parts.map((part, i) => (['0', '00'].includes(part) ? '' : `${part} ${'dhms'[i]} `));
    return named.join('') || '--';
  }

  secondstoHHMMSSCal(currentTimeStamp: string | number | Date, prevTimeStamp: string | number | Date) {
    const seconds = Math.trunc((+new Date(currentTimeStamp) - +new Date(prevTimeStamp)) / 1000);
    const parts = [Math.trunc(seconds / 3600), Math.trunc(seconds / 60) % 60, seconds % 60];
    return parts.map(part => String(part).padStart(2, '0')).join(':');
  }

  updateCacheAddress(cacheAddress: Record<string, string> | undefined, liveDatas: Record<string, LiveRecord>) {
    for (const [vin, location] of Object.entries(cacheAddress ?? {})) {
      if (liveDatas[vin]) liveDatas[vin] = { ...liveDatas[vin], location };
    }
    return { liveDatas, dashboardData: Object.values(liveDatas) };
  }

  /** Some device models have labels of their own for a status. */
  liveTrackingStatus(modelName: string, status: string) {
    return this.session.data('TesqalCommandsData')?.[modelName]?.[status] ?? status;
  }

  /** The text to send to a device, or the texts of which one must occur in its answer. */
  commandsBasedOnModel(model: string, key: 'immobilizeOn' | 'immobilizeOff' | 'immobilizeSuccess') {
    return this.session.data('commandsData')?.[model]?.[key];
  }

  getModel(icon: string | null | undefined) {
    return vehicleModel[icon?.toUpperCase() ?? ''] ?? vehicleModel['CAR'];
  }

  /** Called after each login: the PDF export finds the company's logo by its key. */
  updateLogo(company: CompanyInfo) {
    this.companyInfo.next(company);
    if (company.companyId) this.session.write('pdfDownloadLogo', company.companyId);
  }

  data(value: unknown) {
    this.getData.next(value);
  }

  private async alert(options: Parameters<AlertController['create']>[0]) {
    const alert = await this.alerts.create(options);
    await alert.present();
    return alert;
  }

  private async toast(message: string, duration: number) {
    const toast = await this.toasts.create({ message, duration, position: 'bottom' });
    // Nobody waits for it to have slid in: a refused switch would stand wrong until then.
    void toast.present();
  }
}
