import { Component, inject, signal } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { excelFile } from '@app/blocks/grid-export';
import { Action } from '@app/blocks/list-page/action';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { EsimDevice } from '../../shared/cards/esim-device';
import { Certificates } from '../../shared/fitment-certificate/certificates';
import { stockTransfer } from './assign-dealer.component';
import { DealerDetailsComponent } from './dealer-details.component';
import { requestActions } from './request-actions';
import { rowColours } from './row-colours';
import { vehicleCreation } from './vehicle-creation';
import { simWhitelisting } from './whitelisting.component';

const views = ['All devices', 'Replaced'] as const;

/** Lists the devices of a dealer's customers, and requests services for them. */
@Component({
  selector: 'app-esim-customer-ca-details',
  imports: [ListPage, ModeSwitchComponent],
  template: `
    <app-list-page heading="eSIM customers" [table]="table" [(current)]="current">
      <app-mode-switch search label="Devices" [modes]="views" [(mode)]="view" />
    </app-list-page>
  `,
  // The current row gets a border, because the rows' own colours hide the usual highlight.
  styles: `
    :host ::ng-deep .current-row::before {
      content: '';
      position: absolute;
      /* Above the columns that stay visible when the table is scrolled. */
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
  private readonly user = inject(DealerSession).dealer;
  private readonly whitelisting = simWhitelisting();

  protected readonly views = views;
  protected readonly view = signal<(typeof views)[number]>('All devices');
  protected readonly current = signal<EsimDevice | undefined>(undefined);

  protected readonly devices = listResource<EsimDevice>(() => {
    const path = this.view() === 'Replaced' ? provisionalPaths.replacedDevices : provisionalPaths.customerDevices;
    return get(path, { companyid: this.user.companyId, dealer: this.user.userId });
  });

  /** All devices of the customers; `undefined` if only the replaced ones are listed. */
  private readonly all = () => (this.view() === 'Replaced' ? undefined : this.devices.value());

  protected readonly table: Table<EsimDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    findTickError: ({ cardstatus }: EsimDevice) =>
      cardstatus
        ? undefined
        : 'Sorry, this action (Renewal, Topup, Extend 1Yr) is only available after the ICCID has been activated. ' +
          'Please activate the ICCID first to proceed.',
    emptyMessage: 'No devices',
    emptyCells: { text: '--', alsoEmpty: [','] },
    columns: (
      [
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
      ] satisfies FieldColumn<EsimDevice>[]
    ).map(column => ({
      ...column,
      // The "Replaced" view colours only replaced devices. All other colours belong to the list of all devices.
      cellColours: device =>
        this.view() === 'Replaced' && device.replaced !== 'Replaced' ? undefined : rowColours(device),
    })),
    actions: [
      this.look('Status', async value => {
        const { StatusDetailsComponent } = await this.progress.track(import('./status-details.component'));
        return this.popups.open(StatusDetailsComponent, { value });
      }),
      this.look('Comments', async value => {
        const { CommentComponent } = await this.progress.track(import('../../shared/cards/comment.component'));
        return this.popups.open(CommentComponent, { value });
      }),
      this.look('Dealer details', value => this.popups.open(DealerDetailsComponent, { value })),
      { label: 'Fitment certificate', onRow: ({ imei }) => void this.certificates.open({ imei }) },
      { label: 'New vehicle', onRow: this.changing(vehicleCreation()) },
      this.look('SMS whitelisting', this.whitelisting.sms),
      this.look('Data whitelisting', this.whitelisting.data),
      this.look('Active whitelisting', this.whitelisting.orders),
      ...requestActions(this.all, () => {
        this.current.set(undefined);
        this.devices.reload();
      }),
      { label: 'Assign to a dealer', onTicked: this.changing(stockTransfer()) },
    ],
    actionGroups: { ticked: 'Ticked devices', row: 'One device', list: 'List' },
    exports: [excelFile<EsimDevice>('Customer CA Details', undefined, '')],
  };

  /**
   * Creates an action that shows details of the current device and then deselects it. After a refusal, the device stays
   * selected, so that the user can retry.
   */
  private look(label: string, show: (device: EsimDevice) => Promise<unknown>): Action<EsimDevice> {
    const run = async (device: EsimDevice) => {
      if ((await show(device)) !== 'refused') this.current.set(undefined);
    };
    return { label, onRow: device => void run(device) };
  }

  /**
   * Returns a function that runs `change` and reloads the list if something was changed. The list may be stale before,
   * because `change` itself asks the server about the devices.
   */
  private changing<T>(change: (of: T) => Promise<unknown>) {
    const run = async (of: T) => {
      if (await change(of)) this.devices.reload();
    };
    return (of: T) => void run(of);
  }
}
