import { inject, Injectable, Injector } from '@angular/core';
import { BehaviorSubject, Subject } from 'rxjs';
import { Dialogs } from './dialogs';
import { toHours, formatDuration, formatTimeBetween } from './dates';
import { DeviceModels } from './live/device-models';
import { LiveRecord } from './live/live-record';
import { getVehicleOutline, statusColor, vehicleModel } from './live/vehicle-outlines';
import { convertBlobToBase64 } from './phone/files';
import { Session } from './session/session';

/** The logged-in company. */
interface CompanyInfo {
  companyId?: string;
  logo?: string;
  entryPoint?: string;
}

/**
 * Bundles dialogs, vehicle outlines and small helpers in one service. Code outside this repository may rely on it. Our
 * own screens use `Dialogs` and the helpers directly.
 */
@Injectable({ providedIn: 'root' })
export class CommonService {
  private readonly dialogs = inject(Dialogs);
  private readonly injector = inject(Injector);
  private readonly models = inject(DeviceModels);
  private readonly session = inject(Session);

  readonly companyInfo = new BehaviorSubject<CompanyInfo | ''>('');
  /** Emits when pages should reload their data. */
  readonly getData = new Subject<unknown>();

  readonly color = statusColor;
  readonly convertBlobToBase64 = convertBlobToBase64;
  readonly getModel = getVehicleOutline;
  readonly secondstoHHMMSSCal = formatTimeBetween;
  readonly vehicleModel = vehicleModel;

  get isLoading() {
    return this.dialogs.isLoading;
  }

  presentAlert = (header: string, message: string) => this.dialogs.presentAlert(header, message);
  showConfirm = (message: string) => this.dialogs.showAlert(message);
  showConfirmcer = (message: string) => this.dialogs.showConfirmcer(message);
  networkChecker = () => this.dialogs.showConnectionError();
  alarmPopup = (header: string, message: string) => this.dialogs.alarmPopup(header, message);
  presentToast = (message: string) => this.dialogs.presentToast(message);
  presentToastwithmoretime = (message: string) => this.dialogs.presentToastwithmoretime(message);
  presentLoader = () => this.dialogs.presentLoader();
  dismissLoader = () => this.dialogs.dismissLoader();

  liveTrackingStatus = (modelName: string, status: string) => this.models.getStatusLabel(modelName, status);
  commandsBasedOnModel = (...args: Parameters<DeviceModels['findCommand']>) => this.models.findCommand(...args);

  async createPdf(head: string[], rows: unknown[][], _exportTitle: unknown, myPlatform: string, pdfName: string) {
    const { PdfExport } = await import('./export/pdf-export');
    await this.injector.get(PdfExport).createPdf(head, rows, myPlatform, pdfName);
  }

  /**
   * Converts a duration in the format "days:hours:minutes:seconds". "display" returns it as readable text. "minutes"
   * returns the number of hours, despite its name.
   */
  timeConverter(duration: string, returnType: 'display'): string;
  timeConverter(duration: string, returnType: 'minutes'): number;
  timeConverter(duration: string, returnType: 'display' | 'minutes') {
    return returnType === 'minutes' ? toHours(duration) : formatDuration(duration);
  }

  /** Adds cached addresses, keyed by VIN, to the vehicles in `liveDatas`. */
  updateCacheAddress(cacheAddress: Record<string, string> | undefined, liveDatas: Record<string, LiveRecord>) {
    for (const [vin, location] of Object.entries(cacheAddress ?? {})) {
      const vehicle = liveDatas[vin];
      if (vehicle) liveDatas[vin] = { ...vehicle, location };
    }
    return { liveDatas, dashboardData: Object.values(liveDatas) };
  }

  updateLogo(company: CompanyInfo) {
    this.companyInfo.next(company);
    if (company.companyId) this.session.write('pdfDownloadLogo', company.companyId);
  }

  /** Tells pages that subscribe to `getData` to reload their data. */
  data(value: unknown) {
    this.getData.next(value);
  }
}
