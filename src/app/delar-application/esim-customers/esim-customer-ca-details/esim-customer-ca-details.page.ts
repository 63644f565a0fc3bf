import { Component, inject, signal } from '@angular/core';
import { EmptyCells, FieldColumn } from '@app/blocks/data-grid/column';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { EsimDevice } from '../../shared/cards/esim-device';
import { Certificates } from '../../shared/fitment-certificate/certificates';
import { createDeviceTransfer } from './assign-dealer.component';
import { DealerDetailsComponent } from './dealer-details.component';
import { createServiceRequestActions } from './request-actions';
import { findRowColours } from './row-colours';
import { createVehicleWorkflow } from './vehicle-creation';
import { createWhitelistPopups } from './whitelisting.component';
import { loneComma } from '../../shared/lone-comma';

const views = ['All devices', 'Replaced'] as const;

const inactiveCardMessage =
  'Sorry, this action (Renewal, Topup, Extend 1Yr) is only available after the ICCID has been activated. ' +
  'Please activate the ICCID first to proceed.';

const emptyCells: EmptyCells = { text: '--', alsoEmpty: [loneComma] };

const columns: FieldColumn<EsimDevice>[] = [
  { field: 'vltdsno', title: 'VLTD No' },
  { field: 'imei', title: 'IMEI No', rowHeader: true },
  { field: 'iccidno1', title: 'ICCID No 1' },
  { field: 'sim1', title: 'SIM 1' },
  { field: 'iccidno2', title: 'ICCID No 2' },
  { field: 'sim2', title: 'SIM 2' },
  { field: 'dealerid', title: 'Dealer' },
  { field: 'serialno', title: 'Box No' },
  { field: 'cardstatus', title: 'Card Status' },
  { field: 'cardactivationdate', title: 'Card Activated Date', kind: 'date' },
  { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
  { field: 'validityperiod', title: 'Validity' },
  { field: 'renewalno', title: 'Renewal No', kind: 'number' },
  { field: 'purcomment', title: 'Comment' },
];

/**
 * Lists a dealer's eSIM devices, or those of all dealers for the back office, and lets the user request services for
 * them.
 */
@Component({
  selector: 'app-esim-customer-ca-details',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="eSIM customers" [table]="table" [(current)]="currentDevice">
      <app-mode-switch search label="Devices" [modes]="views" [(mode)]="view" />
    </app-list-page>
  `,
  // Give the current row a stronger border than usual, because the rows' own colours hide its background highlight.
  styles: `
    :host ::ng-deep .current-row::before {
      content: '';
      position: absolute;
      /* Keeps the border above the pinned columns. */
      z-index: 3;
      inset: 0;
      border: 2px solid var(--ink);
      pointer-events: none;
    }
  `,
})
export class EsimCustomerCaDetailsPage {
  private readonly certificates = inject(Certificates);
  private readonly popups = inject(Popups);
  private readonly progress = inject(Progress);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly createVehicle = createVehicleWorkflow();
  private readonly transferDevices = createDeviceTransfer();
  private readonly whitelistPopups = createWhitelistPopups();

  protected readonly views = views;
  protected readonly view = signal<(typeof views)[number]>('All devices');
  protected readonly currentDevice = signal<EsimDevice | undefined>(undefined);

  protected readonly devices = listResource<EsimDevice>(() => {
    const path = this.view() === 'Replaced' ? serverPaths.replacedDevices : serverPaths.customerDevices;
    return get(path, { companyid: this.dealer.companyId, dealer: this.dealer.userId });
  });

  protected readonly table: Table<EsimDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    findTickError: ({ cardstatus }: EsimDevice) => (cardstatus ? undefined : inactiveCardMessage),
    emptyMessage: 'No devices',
    emptyCells,
    columns: columns.map(column => ({ ...column, cellColours: device => this.findCellColours(device) })),
    actions: [
      this.createDetailsAction('Status', device => this.showStatus(device)),
      this.createDetailsAction('Comments', device => this.showComments(device)),
      this.createDetailsAction('Dealer details', device => this.popups.open(DealerDetailsComponent, { value: device })),
      { label: 'Fitment certificate', onRow: ({ imei }) => void this.certificates.open({ imei }) },
      // "New vehicle" and "Assign to a dealer" can work with stale rows, because they look up the devices on the server
      // first.
      { label: 'New vehicle', onRow: device => void this.reloadIfChanged(this.createVehicle(device)) },
      this.createDetailsAction('SMS whitelisting', this.whitelistPopups.showSmsWhitelist),
      this.createDetailsAction('Data whitelisting', this.whitelistPopups.showDataWhitelist),
      this.createDetailsAction('Active whitelisting', this.whitelistPopups.showActiveWhitelisting),
      ...createServiceRequestActions({
        listedDevices: this.devices,
        showsAllDevices: () => this.view() === 'All devices',
        reload: () => {
          this.currentDevice.set(undefined);
          this.devices.reload();
        },
      }),
      { label: 'Assign to a dealer', onTicked: devices => void this.reloadIfChanged(this.transferDevices(devices)) },
    ],
    actionGroups: { ticked: 'Ticked devices', row: 'One device', list: 'List' },
    exports: [{ kind: 'sheet', title: 'Customer CA Details', skipIfEmpty: true }],
  };

  /** Returns a row's colours. In the "Replaced" view, only devices marked as replaced are coloured. */
  private findCellColours(device: EsimDevice) {
    const isColoured = this.view() === 'All devices' || device.replaced === 'Replaced';
    return isColoured ? findRowColours(device) : undefined;
  }

  /**
   * Creates an action that shows details about the current device and then deselects it. If `showDetails` returns
   * `'refused'`, the device stays selected so that the user can try again.
   */
  private createDetailsAction(
    label: string,
    showDetails: (device: EsimDevice) => Promise<unknown>,
  ): Action<EsimDevice> {
    const showDetailsAndDeselect = async (device: EsimDevice) => {
      const outcome = await showDetails(device);
      if (outcome !== 'refused') this.currentDevice.set(undefined);
    };
    return { label, onRow: device => void showDetailsAndDeselect(device) };
  }

  private async showStatus(device: EsimDevice) {
    const { StatusDetailsComponent } = await this.progress.track(import('./status-details.component'));
    return this.popups.open(StatusDetailsComponent, { value: device });
  }

  private async showComments(device: EsimDevice) {
    const { CommentComponent } = await this.progress.track(import('../../shared/cards/comment.component'));
    return this.popups.open(CommentComponent, { value: device });
  }

  /** Reloads the list if the workflow returns a result, which means that it changed something. */
  private async reloadIfChanged(workflowResult: Promise<unknown>) {
    if (await workflowResult) this.devices.reload();
  }
}
