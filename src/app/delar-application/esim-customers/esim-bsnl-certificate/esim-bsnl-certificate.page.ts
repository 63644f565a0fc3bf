import { Component, inject, signal } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { Popups } from '@app/blocks/popup/popups';
import { InvoicedService, invoicedServices } from '../../shared/invoice/invoiced-services';
import { Invoicing, differentDealersMessage } from '../../shared/invoice/invoicing';
import { BsnlBulkComponent } from '../bsnl-bulk.component';
import { CertificateComponent } from '../certificate.component';
import {
  RequestedDevice,
  requestedDeviceColumns,
  createRequestedDeviceSearch,
  toCertificateWithoutValidity,
} from '../requested-device';

/**
 * Creates BSNL certificates for devices with an activation request. Back-office users can then create the invoice right
 * away.
 */
@Component({
  selector: 'app-esim-bsnl-certificate',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="BSNL certificates" [table]="table" [(current)]="currentDevice">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class EsimBsnlCertificatePage {
  private readonly invoicing = inject(Invoicing);
  private readonly popups = inject(Popups);

  protected readonly currentDevice = signal<RequestedDevice | undefined>(undefined);
  protected readonly devices = createRequestedDeviceSearch({ initialRows: 'all' });

  protected readonly table: Table<RequestedDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    emptyMessage: 'No devices',
    emptyCells: { text: '--' },
    columns: requestedDeviceColumns,
    actions: [
      {
        label: 'Certify selected',
        primary: true,
        cancelIfRowsChanged: true,
        // We show the same message whether no devices are ticked or their dealers differ.
        noRowMessage: differentDealersMessage,
        onTicked: devices => this.certifyDevices(devices),
      },
      { label: 'Certify device', cancelIfRowsChanged: true, onRow: device => this.certifyDevice(device) },
    ],
    exports: [{ kind: 'sheet', title: 'Device CA Status Update Details', skipIfEmpty: true }],
  };

  private async certifyDevice(device: RequestedDevice) {
    const isSaved = await this.popups.open(CertificateComponent, { value: device, offersInvoice: true });
    if (isSaved) await this.offerInvoiceAndReload(invoicedServices.certificate, [device]);
  }

  private async certifyDevices(devices: readonly RequestedDevice[]) {
    const certificates = devices.map(toCertificateWithoutValidity);
    if (!this.invoicing.ensureSameDealer(certificates)) return;
    const isSaved = await this.popups.open(BsnlBulkComponent, { value: certificates, offersInvoice: true });
    if (isSaved) await this.offerInvoiceAndReload(invoicedServices.certificates, devices);
  }

  /**
   * Tells the user that the certificates were saved, lets back-office users create the invoice, and reloads the list if
   * necessary.
   */
  private async offerInvoiceAndReload(service: InvoicedService, devices: readonly RequestedDevice[]) {
    const nextStep = await this.invoicing.offerInvoice(service, devices.map(toCertificateWithoutValidity));
    if (nextStep === 'keepList') return;
    this.currentDevice.set(undefined);
    this.devices.reload();
  }
}
