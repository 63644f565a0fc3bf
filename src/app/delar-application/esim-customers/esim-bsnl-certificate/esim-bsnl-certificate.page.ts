import { Component, inject, signal } from '@angular/core';
import { excelFile } from '@app/blocks/grid-export';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { InvoicedService, invoicedServices } from '../../shared/invoice/invoiced-services';
import { Invoicing, differentDealersMessage } from '../../shared/invoice/invoicing';
import { BsnlBulkComponent } from '../bsnl-bulk.component';
import { CertificateComponent } from '../certificate.component';
import { RequestedDevice, requestedColumns, requestedDevices, uncertified } from '../requested-device';

/**
 * Records BSNL certificates for devices whose activation was requested. The back office can then create the invoice.
 */
@Component({
  selector: 'app-esim-bsnl-certificate',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="BSNL certificates" [table]="table" [(current)]="current">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class EsimBsnlCertificatePage {
  private readonly invoicing = inject(Invoicing);
  private readonly popups = inject(Popups);

  protected readonly current = signal<RequestedDevice | undefined>(undefined);
  protected readonly devices = requestedDevices('all');

  protected readonly table: Table<RequestedDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    emptyMessage: 'No devices',
    emptyCells: { text: '--' },
    columns: requestedColumns,
    actions: [
      {
        label: 'Certify selected',
        primary: true,
        requiresUnchangedRows: true,
        noRowMessage: differentDealersMessage,
        onTicked: devices => this.certifyAll(devices),
      },
      { label: 'Certify device', requiresUnchangedRows: true, onRow: device => this.certify(device) },
    ],
    exports: [excelFile<RequestedDevice>('Device CA Status Update Details', undefined, '')],
  };

  private async certify(value: RequestedDevice) {
    const isSaved = await this.popups.open(CertificateComponent, { value, leadsToInvoice: true });
    if (isSaved) await this.follow(invoicedServices.certificate, [value]);
  }

  private async certifyAll(devices: readonly RequestedDevice[]) {
    const value = devices.map(uncertified);
    if (!this.invoicing.ensureSameDealer(value)) return;
    const isSaved = await this.popups.open(BsnlBulkComponent, { value, leadsToInvoice: true });
    if (isSaved) await this.follow(invoicedServices.certificates, devices);
  }

  /** Confirms the saved certificates, offers to create their invoice, and reloads the list if necessary. */
  private async follow(service: InvoicedService, devices: readonly RequestedDevice[]) {
    if (!(await this.invoicing.offerInvoice(service, devices.map(uncertified)))) return;
    this.current.set(undefined);
    this.devices.reload();
  }
}
