import { Component, inject, signal } from '@angular/core';
import { EmptyCells } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { CommentComponent } from '../../shared/cards/comment.component';
import { EsimDevice } from '../../shared/cards/esim-device';
import { StatusHistoryComponent } from '../../shared/cards/status-history.component';
import { Certificates } from '../../shared/fitment-certificate/certificates';
import { invoicedServices } from '../../shared/invoice/invoiced-services';
import { Invoicing } from '../../shared/invoice/invoicing';
import { buildRenewalLine } from '../../shared/service-requests/request-lines';
import { RequestPageComponent } from '../../shared/service-requests/request-page.component';
import { loneComma } from '../../shared/lone-comma';

const emptyCells: EmptyCells = { text: '--', alsoEmpty: [loneComma] };

/**
 * Returns why a card can't be renewed, or `undefined` if it can. Only an empty `renewalmessage` means that it can, so
 * we treat a missing one as a refusal.
 */
function findRenewalError({ renewalmessage }: EsimDevice) {
  if (renewalmessage === '') return undefined;
  const inactiveCardMessage = 'Selected ICCID is not yet activated thus it cannot be Requested for Renewal';
  return `${inactiveCardMessage}\n${renewalmessage ?? ''}`.trim();
}

/**
 * Lets users request card renewals. If invoicing is enabled, the back office can create the invoice right afterwards.
 */
@Component({
  selector: 'app-esim-renewal',
  imports: [ListPage],
  template: `<app-list-page heading="eSIM renewal" [table]="table" [(current)]="currentDevice" />`,
})
export class EsimRenewalPage {
  private readonly certificates = inject(Certificates);
  private readonly invoicing = inject(Invoicing);
  private readonly popups = inject(Popups);
  private readonly dealer = inject(DealerSession).dealer;

  protected readonly currentDevice = signal<EsimDevice | undefined>(undefined);

  private readonly devices = listResource<EsimDevice>(() =>
    get(serverPaths.customerDevices, { companyid: this.dealer.companyId, dealer: this.dealer.userId }),
  );

  protected readonly table: Table<EsimDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    findTickError: findRenewalError,
    emptyMessage: 'No devices',
    emptyCells,
    columns: [
      { field: 'vltdsno', title: 'VLTD No' },
      { field: 'imei', title: 'IMEI No', rowHeader: true },
      { field: 'iccidno1', title: 'ICCID No 1' },
      { field: 'dealerid', title: 'Dealer' },
      { field: 'cardstatus', title: 'Card Status' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'validityperiod', title: 'Validity' },
      { field: 'renewalno', title: 'Renewal No', kind: 'number' },
      { field: 'purcomment', title: 'Comment' },
    ],
    actions: [
      {
        label: 'Request renewal',
        primary: true,
        cancelIfRowsChanged: true,
        onTicked: devices => this.requestRenewal(devices),
      },
      { label: 'History', onRow: device => void this.showHistory(device) },
      { label: 'Comments', onRow: device => void this.popups.open(CommentComponent, { value: device }) },
      { label: 'Certificate', onRow: ({ imei, renewalno }) => void this.certificates.open({ imei, renewalno }) },
    ],
    exports: [{ kind: 'sheet', title: 'Renewal Request', skipIfEmpty: true }],
  };

  private async requestRenewal(devices: readonly EsimDevice[]) {
    if (!this.invoicing.ensureSameDealer(devices)) return;
    const isSaved = await this.popups.open(RequestPageComponent, { value: devices.map(buildRenewalLine) });
    if (!isSaved) return;
    const nextStep = await this.invoicing.offerInvoice(invoicedServices.nextRenewal, devices);
    if (nextStep === 'reloadList') this.devices.reload();
  }

  private async showHistory(device: EsimDevice) {
    await this.popups.open(StatusHistoryComponent, { heading: 'History', device });
    this.currentDevice.set(undefined);
  }
}
