import { Component, inject, signal } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { listResource } from '@app/services/server-resource';
import { provisionalPaths } from '@app/services/server/provisional-paths';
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

const notYet = 'Selected ICCID is not yet activated thus it cannot be Requested for Renewal';

/** Requests the renewal of cards. The back office can then create the invoice. */
@Component({
  selector: 'app-esim-renewal',
  imports: [ListPage],
  template: `<app-list-page heading="eSIM renewal" [table]="table" [(current)]="current" />`,
})
export class EsimRenewalPage {
  private readonly certificates = inject(Certificates);
  private readonly invoicing = inject(Invoicing);
  private readonly popups = inject(Popups);
  private readonly user = inject(DealerSession).dealer;

  protected readonly current = signal<EsimDevice | undefined>(undefined);

  private readonly devices = listResource<EsimDevice>(() =>
    get(provisionalPaths.customerDevices, { companyid: this.user.companyId, dealer: this.user.userId }),
  );

  protected readonly table: Table<EsimDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    findTickError: ({ renewalmessage }) =>
      renewalmessage === '' ? undefined : `${notYet}\n${renewalmessage ?? ''}`.trim(),
    emptyMessage: 'No devices',
    emptyCells: { text: '--', alsoEmpty: [','] },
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
        requiresUnchangedRows: true,
        onTicked: devices => this.renew(devices),
      },
      { label: 'History', onRow: device => void this.showHistory(device) },
      { label: 'Comments', onRow: value => void this.popups.open(CommentComponent, { value }) },
      { label: 'Certificate', onRow: ({ imei, renewalno }) => void this.certificates.open({ imei, renewalno }) },
    ],
    exports: [excelFile<EsimDevice>('Renewal Request', undefined, '')],
  };

  private async renew(devices: readonly EsimDevice[]) {
    if (!this.invoicing.ensureSameDealer(devices)) return;
    const isSaved = await this.popups.open(RequestPageComponent, { value: devices.map(buildRenewalLine) });
    if (isSaved && (await this.invoicing.offerInvoice(invoicedServices.nextRenewal, devices))) this.devices.reload();
  }

  private async showHistory(device: EsimDevice) {
    await this.popups.open(StatusHistoryComponent, { heading: 'History', device });
    this.current.set(undefined);
  }
}
