import { Component, inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { lookUp } from '@app/blocks/list-page/look-up';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { Table } from '@app/blocks/list-page/table';
import { openPaths } from '@app/services/server/open-paths';
import { get, post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { boughtBoxes } from '../../shared/supply/box-fields';
import { companyid } from '../../shared/service-requests/request-lines';

/** A device that a dealer bought. It has no date before its activation was asked for. */
export interface BoughtDevice {
  iccidno: string;
  vltdsno: string;
  imei: string;
  carequestdate: string | null;
  createdby: string | null;
}

/** Asks for the commercial activation of a device. The server gives the request its id. */
export interface ActivationRequest extends BoughtDevice {
  carequestid: '';
  createddate: null;
  updatedby: string | null;
  updateddate: null;
}

/** A dealer asks for the activation of devices out of the boxes that it bought. */
@Component({
  selector: 'app-dealer-detail',
  imports: [ListPage, SearchComponent],
  template: `
    <app-list-page heading="CA request" [of]="table">
      <app-search search [of]="devices" />
    </app-list-page>
  `,
})
export class DealerDetailPage {
  private readonly answers = inject(Answers);
  private readonly dealer = inject(DealerSession).dealer.userId;

  protected readonly devices = lookUp<BoughtDevice, 'invoiceno' | 'serialno'>({
    fields: boughtBoxes('sensorise'),
    request: ({ invoiceno, serialno }) =>
      get(openPaths.boughtDevices, { companyid, invoiceno, dealer: this.dealer, serialno }),
    follows: true,
  });

  protected readonly table: Table<BoughtDevice> = {
    rows: this.devices,
    key: 'imei',
    ticks: 'many',
    first: 'Choose an invoice to see its devices.',
    columns: [
      { field: 'vltdsno', title: 'VLTD No', width: 150 },
      { field: 'iccidno', title: 'ICCID No', width: 180 },
      { field: 'imei', title: 'IMEI No', width: 160, names: true },
      { field: 'carequestdate', title: 'CA Request Date', width: 150, kind: 'date' },
      { field: 'createdby', title: 'Created by', width: 130 },
    ],
    actions: [{ label: 'Request activation', main: true, onTicked: devices => this.ask(devices) }],
  };

  private async ask(devices: readonly BoughtDevice[]) {
    const requests = devices.map(({ iccidno, vltdsno, imei, carequestdate, createdby }): ActivationRequest => ({
      carequestid: '',
      iccidno,
      vltdsno,
      imei,
      carequestdate,
      createdby,
      createddate: null,
      updatedby: createdby,
      updateddate: null,
    }));
    const isAsked = await this.answers.tell(
      post('/sensorise/saveSensoriseCARequest', requests, { companyid, branchid: companyid }),
      { accepted: 'CA Request Saved Successfully', refused: 'Please Contact Support Team' },
    );
    if (isAsked) this.devices.clear();
  }
}
