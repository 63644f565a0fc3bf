import { Component, inject } from '@angular/core';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { BoxSearchKey, createRequestedBoxSearchFields } from '../../shared/supply/box-fields';
import { loneComma } from '../../shared/lone-comma';

/** A device in a request for commercial activation (CA). */
export interface ReportedDevice {
  imei: string;
  iccidno: string;
  invoiceno: string;
  /** The box number, not the device's own serial number. */
  serialno: string;
  requestdate: string;
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
}

/**
 * Lists the devices in one of the dealer's commercial activation (CA) requests. Users can narrow the list down, for
 * example to an invoice or a box.
 */
@Component({
  selector: 'app-ca-report',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="CA report" [table]="table">
      <app-search search [resource]="devices" />
    </app-list-page>
  `,
})
export class CaReportPage {
  private readonly dealer = inject(DealerSession).dealer;
  private readonly boxFields = createRequestedBoxSearchFields('sensorise');

  protected readonly devices = searchResource<ReportedDevice, BoxSearchKey | 'iccidno' | 'imeino'>({
    fields: {
      ...this.boxFields,
      carequestid: { ...this.boxFields.carequestid, required: true },
      iccidno: { label: 'ICCID', kind: 'number' },
      imeino: { label: 'IMEI', kind: 'number' },
    },
    request: entries =>
      get(serverPaths.activationReport, {
        companyid: this.dealer.companyId,
        dealer: this.dealer.userId,
        ...entries,
      }),
    keepRowsUntil: 'searchStarts',
  });

  protected readonly table: Table<ReportedDevice> = {
    rows: this.devices,
    prompt: 'Choose a CA request and press Search to see its devices.',
    emptyCells: { text: '----No Data----', alsoEmpty: [loneComma] },
    columns: [
      { field: 'imei', title: 'IMEI No' },
      { field: 'iccidno', title: 'ICCID No' },
      { field: 'invoiceno', title: 'Invoice No' },
      { field: 'serialno', title: 'Box No' },
      { field: 'requestdate', title: 'Request Date', kind: 'date' },
      { field: 'cardactivationdate', title: 'Card Activated Date', kind: 'date' },
      { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
      { field: 'cardstatus', title: 'Card Status' },
    ],
  };
}
