import { Component } from '@angular/core';
import { get } from '@app/services/server/request';
import { RequestList } from '../../shared/service-requests/request-list';
import { ServiceRequestsComponent } from '../../shared/service-requests/service-requests.component';

export interface RenewalRequest {
  renewalrequestid: string;
  /** The dealer who made the request. */
  distributor: string;
  renewalrequestdate: string;
  renewalrequestqty: string | number;
  validityperiod: string;
}

const path = '/esim/getEsimRenewalRequest';

/** Lists the dealers' renewal requests. */
@Component({
  selector: 'app-esim-device-renewal-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requests" />`,
})
export class EsimDeviceRenewalRequestPage {
  protected readonly requests: RequestList<RenewalRequest> = {
    heading: 'Renewal requests',
    numberLabel: 'Renewal request number',
    numberKey: 'renewalrequestid',
    columns: [
      { field: 'renewalrequestid', title: 'Renewal Request Number' },
      { field: 'distributor', title: 'Renewal Requested by' },
      { field: 'renewalrequestdate', title: 'Request Date', kind: 'date' },
      { field: 'renewalrequestqty', title: 'Request Quantity', kind: 'number' },
      { field: 'validityperiod', title: 'Validity Requested' },
    ],
    exportTitle: 'Device Renewal Request',
    buildFullListRequest: companyid => get(path, { companyid, renewalrequestno: '' }),
    buildSearchRequest: (companyid, renewalrequestno) => get(path, { companyid, renewalrequestno }),
    nothingFoundMessage: 'Renewal request not available',
    buildDevicesRequest: (companyid, { renewalrequestid }) =>
      get('/esim/getRenewalDownloadICCIDno', { companyid, renewalrequestid }),
    buildRemovalRequest: ({ renewalrequestid: renewalrequestno }) =>
      get('/esim/deleteEsimRenewalRequest', { renewalrequestno }),
    removalSuccessTexts: { 'Renewal Request Deleted Successfully': 'Renewal Request Deleted Successfully' },
  };
}
