import { Component, inject, signal } from '@angular/core';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { activationStage } from '../../shared/cards/card-stages';
import { CommentComponent } from '../../shared/cards/comment.component';
import { SimUpdateComponent } from '../../shared/cards/sim-update.component';
import { BsnlBulkComponent } from '../bsnl-bulk.component';
import { CertificateComponent } from '../certificate.component';
import {
  RequestedDevice,
  requestedDeviceColumns,
  createRequestedDeviceSearch,
  toCertificateWithoutValidity,
} from '../requested-device';
import { AddEsimCaStatusUpdateComponent } from './add-esim-ca-status-update.component';
import { BulkstatusComponent } from './bulkstatus.component';
import { HistoryDetailsComponent } from './history-details.component';

/**
 * Lists the devices in an activation request. Users can update the status and SIM numbers of each card, add comments,
 * and create certificates.
 */
@Component({
  selector: 'app-esim-ca-report',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="eSIM card status" [table]="table" [(current)]="currentDevice" [(ticked)]="tickedDevices">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class EsimCaReportPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);

  protected readonly currentDevice = signal<RequestedDevice | undefined>(undefined);
  protected readonly tickedDevices = signal<readonly RequestedDevice[]>([]);

  protected readonly devices = createRequestedDeviceSearch({ initialRows: 'none' });

  protected readonly table: Table<RequestedDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    prompt: 'Choose a CA request to see its devices.',
    emptyCells: { text: '--' },
    columns: requestedDeviceColumns,
    actions: [
      {
        label: 'Update status',
        primary: true,
        cancelIfRowsChanged: true,
        onRow: device => this.updateStatus(device),
      },
      this.createDeviceAction('Comments', device =>
        this.popups.open(CommentComponent, { value: device, nexttab: activationStage }),
      ),
      this.createDeviceAction('SIM numbers', device => this.popups.open(SimUpdateComponent, { value: device })),
      this.createDeviceAction('Certificate', device => this.popups.open(CertificateComponent, { value: device })),
      { label: 'History', onRow: device => void this.popups.open(HistoryDetailsComponent, { value: device }) },
      this.createTickedDevicesAction('Update statuses', devices => this.updateStatuses(devices)),
      this.createTickedDevicesAction('Certificates', devices =>
        this.popups.open(BsnlBulkComponent, { value: devices.map(toCertificateWithoutValidity) }),
      ),
    ],
    actionGroups: { ticked: 'Ticked devices', row: 'One device', list: 'List' },
    exports: [{ kind: 'sheet', title: 'Device CA Status Report', skipIfEmpty: true }],
  };

  /** Creates an action that opens a popup for one device, and reloads the list if the popup saved anything. */
  private createDeviceAction(
    label: string,
    openPopup: (device: RequestedDevice) => Promise<string | undefined>,
  ): Action<RequestedDevice> {
    return { label, refreshRowsFirst: true, onRow: device => void this.reloadIfSaved(openPopup(device)) };
  }

  /** Reloads the list if the popup closes with a success text. Cancelled popups return nothing. */
  private async reloadIfSaved(popupResult: Promise<string | undefined>) {
    const successText = await popupResult;
    if (successText) this.devices.reload();
  }

  /**
   * Creates an action that opens a popup for the ticked devices. On success, the action shows a toast, because changes
   * across many rows are easy to miss.
   */
  private createTickedDevicesAction(
    label: string,
    openPopup: (devices: readonly RequestedDevice[]) => Promise<string | undefined>,
  ): Action<RequestedDevice> {
    const openPopupAndReload = async (devices: readonly RequestedDevice[]) => {
      const successText = await openPopup(devices);
      if (!successText) return;
      void this.dialogs.presentToast(successText, 'success');
      this.devices.reload();
    };
    return { label, cancelIfRowsChanged: true, onTicked: devices => openPopupAndReload(devices) };
  }

  private async updateStatuses(devices: readonly RequestedDevice[]) {
    const canReplaceDates = await this.confirmReplacingDates(devices);
    if (!canReplaceDates) return undefined;
    const cards = devices.map(({ iccidno1, createdby }) => ({ iccidno: iccidno1, createdby }));
    return this.popups.open(BulkstatusComponent, { value: cards });
  }

  /**
   * Asks for confirmation if any of the cards have been activated before, because their dates will be replaced. Returns
   * whether to continue.
   */
  private async confirmReplacingDates(devices: readonly RequestedDevice[]) {
    const activeCount = devices.filter(({ cardactivationdate }) => cardactivationdate).length;
    if (!activeCount) return true;
    const isConfirmed = await this.questions.ask({
      header: activeCount === 1 ? '1 card is already active' : `${activeCount} cards are already active`,
      message: 'Continuing will replace the existing dates.',
      okLabel: 'Continue',
    });
    return !!isConfirmed;
  }

  private async updateStatus(device: RequestedDevice) {
    if (device.cardactivationdate) {
      void this.dialogs.showAlert('Already Activated This IMEI No', 'error');
      return;
    }
    const isSaved = await this.popups.open(AddEsimCaStatusUpdateComponent, { value: device });
    this.currentDevice.set(undefined);
    this.tickedDevices.set([]);
    if (isSaved) this.devices.reload();
  }
}
