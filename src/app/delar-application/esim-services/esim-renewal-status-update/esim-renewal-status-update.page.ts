import { Component, computed, inject, signal } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get } from '@app/services/server/request';
import { activationStage, cardStages, StagedDevice } from '../../shared/cards/card-stages';
import { CommentComponent } from '../../shared/cards/comment.component';
import { validateSimNumbers } from '../../shared/cards/esim-device';
import { SimUpdateComponent } from '../../shared/cards/sim-update.component';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';
import { manufacturerCompanyId } from '../../shared/service-requests/request-lines';
import { AddEsimRenewalStatusUpdateComponent } from './add-esim-renewal-status-update.component';
import { RenewalBulkstatusComponent } from './renewal-bulkstatus.component';

const renewals = cardStages.filter(({ stage }) => stage !== activationStage);

/** Returns why the status can't be updated, or `undefined` if the card hasn't been renewed yet. */
const refuseDone = ({ cardactivationdate }: StagedDevice) =>
  cardactivationdate ? 'Already Activated This IMEI No' : undefined;

/** Lists the devices whose renewal was requested, and records the status, SIM numbers and comments of their cards. */
@Component({
  selector: 'app-esim-renewal-status-update',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="Renewal status" [table]="table" [(current)]="current" [(ticked)]="ticked">
      <ng-container ngProjectAs="[search]">
        <app-mode-switch label="Renewal" [modes]="names" [mode]="name()" (modeChange)="choose($event)" />
        <app-search [resource]="devices" />
      </ng-container>
    </app-list-page>
  `,
})
export class EsimRenewalStatusUpdatePage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);

  protected readonly names = renewals.map(({ name }) => name);
  protected readonly name = signal(this.names[0]);
  private readonly renewal = computed(() => renewals.find(({ name }) => name === this.name())!.stage);
  protected readonly current = signal<StagedDevice | undefined>(undefined);
  protected readonly ticked = signal<readonly StagedDevice[]>([]);

  protected readonly devices = searchResource<StagedDevice, 'renewalrequestno'>({
    fields: { renewalrequestno: { label: 'Renewal request number', kind: 'id', required: true } },
    request: ({ renewalrequestno }) => this.renewed(renewalrequestno),
    fullListRequest: () => this.renewed(''),
    clearRowsOn: 'start',
  });

  protected readonly table: Table<StagedDevice> = {
    rows: this.devices,
    key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
    ticks: 'many',
    findTickError: refuseDone,
    emptyMessage: () => `No devices in ${this.name()}`,
    emptyCells: { text: '--', alsoEmpty: [','] },
    columns: [
      { field: 'renewalrequestid', title: 'Request No' },
      { field: 'imei', title: 'IMEI No', rowHeader: true },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'cardactivationdate', title: 'Card Activated Date', kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'sim1', title: 'SIM 1' },
      { field: 'sim2', title: 'SIM 2' },
      { field: 'iccidno1', title: 'ICCID No 1' },
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'dealerid', title: 'Dealer' },
      { field: 'validityperiod', title: 'Validity' },
      { field: 'purcomment', title: 'Comment' },
    ],
    actions: [
      {
        label: 'Update status',
        primary: true,
        requiresUnchangedRows: true,
        onRow: device => this.updateStatus(device),
      },
      this.onDevice('Comments', value => this.popups.open(CommentComponent, { value, nexttab: this.renewal() })),
      this.onDevice('SIM numbers', value => this.popups.open(SimUpdateComponent, { value })),
      {
        label: 'History',
        onRow: device => void this.popups.open(StatusHistoryComponent, { heading: 'History', device }),
      },
      { label: 'Update statuses', requiresUnchangedRows: true, onTicked: devices => this.updateStatuses(devices) },
    ],
    actionGroups: { ticked: 'Ticked devices', row: 'One device', list: 'List' },
    exports: [excelFile<StagedDevice>('Device Renewal Status Update', undefined, '')],
  };

  /** Builds the request for the devices of one renewal request. An empty string selects all requests. */
  private renewed(renewalrequestno: string) {
    return get(provisionalPaths.renewalReport, {
      companyid: manufacturerCompanyId,
      renewalno: this.renewal(),
      renewalrequestno,
    });
  }

  protected choose(name: string) {
    this.name.set(name);
    this.current.set(undefined);
    if (this.devices.entries.renewalrequestno) this.devices.search();
    else this.devices.showFullList();
  }

  /**
   * Creates an action that opens a popup for one device. The list is reloaded if the popup returns a result, because
   * only popups that have saved a change do so.
   */
  private onDevice(label: string, open: (device: StagedDevice) => Promise<unknown>): Action<StagedDevice> {
    const run = async (device: StagedDevice) => {
      if (await open({ ...device, renewalno: String(this.renewal()) })) this.devices.reload();
    };
    return { label, edits: true, onRow: device => void run(device) };
  }

  private async updateStatus(value: StagedDevice) {
    const { refusal = refuseDone(value), confirmation } = validateSimNumbers(value);
    if (refusal) return void this.dialogs.showConfirm(refusal, 'refusal');
    if (confirmation && !(await this.questions.ask(confirmation))) return;
    const change = await this.popups.open(AddEsimRenewalStatusUpdateComponent, { value, renewal: this.renewal() });
    this.current.set(undefined);
    this.ticked.set([]);
    if (change) this.devices.reload();
  }

  private async updateStatuses(devices: readonly StagedDevice[]) {
    const renewalno = String(this.renewal());
    const value = devices.map(({ iccidno1: iccidno, createdby }) => ({ iccidno, createdby, renewalno }));
    if (await this.popups.open(RenewalBulkstatusComponent, { value })) this.devices.reload();
  }
}
