import { Component, inject, signal } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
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
import { RequestedDevice, requestedColumns, requestedDevices, uncertified } from '../requested-device';
import { AddEsimCaStatusUpdateComponent } from './add-esim-ca-status-update.component';
import { BulkstatusComponent } from './bulkstatus.component';
import { HistoryDetailsComponent } from './history-details.component';

/**
 * Lists the devices in an activation request, and records the status, SIM numbers, comments and certificates of their
 * cards.
 */
@Component({
  selector: 'app-esim-ca-report',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="eSIM card status" [table]="table" [(current)]="current" [(ticked)]="ticked">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class EsimCaReportPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);

  protected readonly current = signal<RequestedDevice | undefined>(undefined);
  protected readonly ticked = signal<readonly RequestedDevice[]>([]);

  protected readonly devices = requestedDevices('none');

  protected readonly table: Table<RequestedDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    prompt: 'Choose a CA request to see its devices.',
    emptyCells: { text: '--' },
    columns: requestedColumns,
    actions: [
      {
        label: 'Update status',
        primary: true,
        requiresUnchangedRows: true,
        onRow: device => this.updateStatus(device),
      },
      this.onDevice('Comments', value => this.popups.open(CommentComponent, { value, nexttab: activationStage })),
      this.onDevice('SIM numbers', value => this.popups.open(SimUpdateComponent, { value })),
      this.onDevice('Certificate', value => this.popups.open(CertificateComponent, { value })),
      { label: 'History', onRow: value => void this.popups.open(HistoryDetailsComponent, { value }) },
      this.onTicked('Update statuses', async devices => {
        if (!(await this.mayDateAnew(devices))) return undefined;
        const value = devices.map(({ iccidno1: iccidno, createdby }) => ({ iccidno, createdby }));
        return this.popups.open(BulkstatusComponent, { value });
      }),
      this.onTicked('Certificates', devices =>
        this.popups.open(BsnlBulkComponent, {
          value: devices.map(uncertified),
        }),
      ),
    ],
    actionGroups: { ticked: 'Ticked devices', row: 'One device', list: 'List' },
    exports: [excelFile<RequestedDevice>('Device CA Status Report', undefined, '')],
  };

  /** Reloads the list if the popup returns a result, because only popups that have saved a change do so. */
  private async reloadAfter(popup: Promise<unknown>) {
    if (await popup) this.devices.reload();
  }

  private onDevice(label: string, open: (device: RequestedDevice) => Promise<unknown>): Action<RequestedDevice> {
    return { label, edits: true, onRow: device => void this.reloadAfter(open(device)) };
  }

  /**
   * Creates an action for the ticked devices. A toast confirms its success, because changes of many rows are easy to
   * miss.
   */
  private onTicked(
    label: string,
    open: (devices: readonly RequestedDevice[]) => Promise<string | undefined>,
  ): Action<RequestedDevice> {
    const run = async (devices: readonly RequestedDevice[]) => {
      const said = await open(devices);
      if (!said) return;
      void this.dialogs.presentToast(said, 'success');
      this.devices.reload();
    };
    return { label, requiresUnchangedRows: true, onTicked: devices => run(devices) };
  }

  /**
   * Returns whether to continue. If some cards are already active, the user has to confirm that their dates are
   * replaced.
   */
  private async mayDateAnew(devices: readonly RequestedDevice[]) {
    const active = devices.filter(({ cardactivationdate }) => cardactivationdate).length;
    if (!active) return true;
    const header = active === 1 ? '1 card is already active' : `${active} cards are already active`;
    return !!(await this.questions.ask({
      header,
      message: 'Continuing will replace the existing dates.',
      ok: 'Continue',
    }));
  }

  private async updateStatus(value: RequestedDevice) {
    if (value.cardactivationdate) return void this.dialogs.showConfirm('Already Activated This IMEI No', 'refusal');
    const change = await this.popups.open(AddEsimCaStatusUpdateComponent, { value });
    this.current.set(undefined);
    this.ticked.set([]);
    if (change) this.devices.reload();
  }
}
