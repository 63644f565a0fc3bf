import { Component, computed, inject, signal } from '@angular/core';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { Questions } from '@app/blocks/questions';
import { Dialogs } from '@app/services/dialogs';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { activationStage, cardStages, StagedDevice } from '../../shared/cards/card-stages';
import { CommentComponent } from '../../shared/cards/comment.component';
import { validateSimNumbers } from '../../shared/cards/esim-device';
import { SimUpdateComponent } from '../../shared/cards/sim-update.component';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';
import { manufacturerCompanyId } from '../../shared/service-requests/request-lines';
import { AddEsimRenewalStatusUpdateComponent } from './add-esim-renewal-status-update.component';
import { RenewalBulkstatusComponent } from './renewal-bulkstatus.component';
import { loneComma } from '../../shared/lone-comma';

const renewalStages = cardStages.filter(({ stage }) => stage !== activationStage);

const emptyCells: EmptyCells = { text: '--', alsoEmpty: [loneComma] };

/** Returns an error message if the card has already been renewed, otherwise `undefined`. */
const findRenewedError = ({ cardactivationdate }: StagedDevice) =>
  cardactivationdate ? 'Already Activated This IMEI No' : undefined;

/**
 * Lists the devices with renewal requests. The back office can update their card status and SIM numbers, and add
 * comments.
 */
@Component({
  selector: 'app-esim-renewal-status-update',
  imports: [ListPage, ModeSwitchComponent, SearchComponent],
  template: `
    <app-list-page heading="Renewal status" [table]="table" [(current)]="currentDevice" [(ticked)]="tickedDevices">
      <ng-container ngProjectAs="[search]">
        <app-mode-switch
          label="Renewal"
          [modes]="renewalNames"
          [mode]="selectedRenewalName()"
          (modeChange)="selectRenewal($event)"
        />
        <app-search [resource]="devices" />
      </ng-container>
    </app-list-page>
  `,
})
export class EsimRenewalStatusUpdatePage {
  private readonly dialogs = inject(Dialogs);
  private readonly popups = inject(Popups);
  private readonly questions = inject(Questions);

  protected readonly renewalNames = renewalStages.map(({ name }) => name);
  protected readonly selectedRenewalName = signal(this.renewalNames[0]);
  private readonly selectedRenewalNumber = computed(() => {
    const selectedRenewal = renewalStages.find(({ name }) => name === this.selectedRenewalName())!;
    return selectedRenewal.stage;
  });
  protected readonly currentDevice = signal<StagedDevice | undefined>(undefined);
  protected readonly tickedDevices = signal<readonly StagedDevice[]>([]);

  protected readonly devices = searchResource<StagedDevice, 'renewalrequestno'>({
    fields: { renewalrequestno: { label: 'Renewal request number', kind: 'id', required: true } },
    request: ({ renewalrequestno }) => this.buildDevicesRequest(renewalrequestno),
    fullListRequest: () => this.buildDevicesRequest(''),
    keepRowsUntil: 'searchStarts',
  });

  protected readonly table: Table<StagedDevice> = {
    rows: this.devices,
    key: ({ renewalrequestid, imei }) => `${renewalrequestid} ${imei}`,
    ticks: 'many',
    findTickError: findRenewedError,
    emptyMessage: () => `No devices in ${this.selectedRenewalName()}`,
    emptyCells,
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
        cancelIfRowsChanged: true,
        onRow: device => this.updateStatus(device),
      },
      this.createDeviceAction('Comments', device =>
        this.popups.open(CommentComponent, { value: device, nexttab: this.selectedRenewalNumber() }),
      ),
      this.createDeviceAction('SIM numbers', device => this.popups.open(SimUpdateComponent, { value: device })),
      {
        label: 'History',
        onRow: device => void this.popups.open(StatusHistoryComponent, { heading: 'History', device }),
      },
      { label: 'Update statuses', cancelIfRowsChanged: true, onTicked: devices => this.updateStatuses(devices) },
    ],
    actionGroups: { ticked: 'Ticked devices', row: 'One device', list: 'List' },
    exports: [{ kind: 'sheet', title: 'Device Renewal Status Update', skipIfEmpty: true }],
  };

  /**
   * Builds the HTTP request for the devices at the selected renewal stage. `renewalrequestno` limits them to one
   * service request, unless it's empty.
   */
  private buildDevicesRequest(renewalrequestno: string) {
    return get(serverPaths.renewalReport, {
      companyid: manufacturerCompanyId,
      renewalno: this.selectedRenewalNumber(),
      renewalrequestno,
    });
  }

  /** Switches to another renewal, from 1 to 5. If the user has entered a request number, we search for it there. */
  protected selectRenewal(name: string) {
    this.selectedRenewalName.set(name);
    this.currentDevice.set(undefined);
    if (this.devices.entries.renewalrequestno) this.devices.search();
    else this.devices.showFullList();
  }

  /**
   * Creates an action that opens a popup for one device. The popup only returns a result if it has saved a change, so
   * that's when we reload the list.
   */
  private createDeviceAction(
    label: string,
    openPopup: (device: StagedDevice) => Promise<unknown>,
  ): Action<StagedDevice> {
    const openPopupAndReload = async (device: StagedDevice) => {
      const renewalno = String(this.selectedRenewalNumber());
      const isSaved = await openPopup({ ...device, renewalno });
      if (isSaved) this.devices.reload();
    };
    return { label, refreshRowsFirst: true, onRow: device => void openPopupAndReload(device) };
  }

  private async updateStatus(device: StagedDevice) {
    const { refusal: simNumberError, confirmation: simNumberQuestion } = validateSimNumbers(device);
    const error = simNumberError ?? findRenewedError(device);
    if (error) {
      void this.dialogs.showAlert(error, 'error');
      return;
    }
    if (simNumberQuestion && !(await this.questions.ask(simNumberQuestion))) return;
    const isSaved = await this.popups.open(AddEsimRenewalStatusUpdateComponent, {
      value: device,
      renewal: this.selectedRenewalNumber(),
    });
    this.currentDevice.set(undefined);
    this.tickedDevices.set([]);
    if (isSaved) this.devices.reload();
  }

  private async updateStatuses(devices: readonly StagedDevice[]) {
    const renewalno = String(this.selectedRenewalNumber());
    const cards = devices.map(({ iccidno1, createdby }) => ({ iccidno: iccidno1, createdby, renewalno }));
    const isSaved = await this.popups.open(RenewalBulkstatusComponent, { value: cards });
    if (isSaved) this.devices.reload();
  }
}
