import { Component, inject, signal } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { sheet } from '@app/blocks/grid-export';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Popups } from '@app/blocks/popup/popups';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { BoxChoiceComponent, noBox, requestedBoxes } from '../../shared/box-choice.component';
import { activation } from '../../shared/card-stages';
import { CommentComponent } from '../../shared/comment.component';
import { SimUpdateComponent } from '../../shared/sim-update.component';
import { AddEsimCaStatusUpdateComponent } from './add-esim-ca-status-update.component';
import { BsnlBulkComponent } from './bsnl-bulk.component';
import { BulkstatusComponent } from './bulkstatus.component';
import { CertificateComponent } from './certificate.component';
import { HistoryDetailsComponent } from './history-details.component';
import { RequestedDevice } from './requested-device';

/** Records the activation of the cards that dealers asked for, and what else becomes of them. */
@Component({
  selector: 'app-esim-ca-report',
  imports: [BoxChoiceComponent, ListPage],
  template: `
    <app-list-page
      heading="eSIM card status"
      first="Choose a CA request to see its devices."
      key="imei"
      ticks="many"
      [rows]="chosen().carequestid ? devices : undefined"
      [columns]="columns"
      [actions]="actions"
      [sets]="{ ticked: 'Selected devices', row: 'One device', list: 'List' }"
      [exports]="exports"
      [empty]="{ text: '--' }"
      [(current)]="current"
      [(ticked)]="ticked"
    >
      <app-box-choice search [lists]="lists" [(chosen)]="chosen" />
    </app-list-page>
  `,
})
export class EsimCaReportPage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly user = inject(DealerSession).dealer;
  private readonly dealer = { companyid: this.user.companyId, dealer: this.user.userId };

  protected readonly lists = requestedBoxes.esim;
  protected readonly chosen = signal(noBox);
  protected readonly current = signal<RequestedDevice | undefined>(undefined);
  protected readonly ticked = signal<readonly RequestedDevice[]>([]);

  protected readonly devices = latest(() => {
    const chosen = this.chosen();
    return chosen.carequestid
      ? this.server.list<RequestedDevice>(get(openPaths.esimActivationReport, { ...this.dealer, ...chosen }))
      : undefined;
  }, []);

  protected readonly columns: Column<RequestedDevice>[] = [
    { field: 'vltdsno', title: 'VLTD No', width: 110 },
    { field: 'imei', title: 'IMEI No', width: 150, names: true },
    { field: 'iccidno1', title: 'ICCID No 1', width: 180 },
    { field: 'sim1', title: 'SIM 1', width: 130 },
    { field: 'sim2', title: 'SIM 2', width: 130 },
    { field: 'cardactivationdate', title: 'Card Activated Date', width: 160, kind: 'date' },
    { field: 'cardenddate', title: 'Card End Date', width: 130, kind: 'date' },
    { field: 'cardstatus', title: 'Card Status', width: 110 },
    { field: 'purcomment', title: 'Comment', width: 180 },
    { field: 'carequestby', title: 'CA Requested by', width: 140 },
  ];
  protected readonly exports = [sheet<RequestedDevice>('Device CA Status Report', undefined, '')];

  protected readonly actions: Action<RequestedDevice>[] = [
    { label: 'Update status', main: true, onRow: device => void this.updateStatus(device) },
    this.onDevice('Comments', value => this.popups.open(CommentComponent, { value, nexttab: activation })),
    this.onDevice('SIM numbers', value => this.popups.open(SimUpdateComponent, { value })),
    this.onDevice('Certificate', value => this.popups.open(CertificateComponent, { value })),
    this.onDevice('History', value => this.popups.open(HistoryDetailsComponent, { value })),
    this.onTicked('Update statuses', devices =>
      this.popups.open(BulkstatusComponent, {
        value: devices.map(({ iccidno1: iccidno, createdby }) => ({ iccidno, createdby })),
      }),
    ),
    this.onTicked('Certificates', devices =>
      this.popups.open(BsnlBulkComponent, {
        value: devices.map(({ carequestby: dealerid, imei, vltdsno, createdby }) => ({
          dealerid,
          imei,
          vltdsno,
          createdby,
        })),
      }),
    ),
  ];

  /** What a popup hands back tells of a change. */
  private async reloadAfter(popup: Promise<unknown>) {
    if (await popup) this.devices.reload();
  }

  private onDevice(label: string, open: (device: RequestedDevice) => Promise<unknown>): Action<RequestedDevice> {
    return { label, onRow: device => void this.reloadAfter(open(device)) };
  }

  /** Many changes at once are easily missed in the list, so the user reads of them. */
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
    return { label, onTicked: devices => void run(devices) };
  }

  private async updateStatus(value: RequestedDevice) {
    if (value.cardactivationdate) return void this.dialogs.showConfirm('Already Activated This IMEI No', 'refusal');
    const change = await this.popups.open(AddEsimCaStatusUpdateComponent, { value });
    this.current.set(undefined);
    this.ticked.set([]);
    if (change) this.devices.reload();
  }
}
