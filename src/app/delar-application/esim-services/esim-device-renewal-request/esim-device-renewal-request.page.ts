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

const listPath = '/esim/getEsimRenewalRequest';

/** Lists renewal requests. Dealers only see their own. */
@Component({
  selector: 'app-esim-device-renewal-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requestList" />`,
})
export class EsimDeviceRenewalRequestPage {
  protected readonly requestList: RequestList<RenewalRequest> = {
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
    buildFullListRequest: companyId => get(listPath, { companyid: companyId, renewalrequestno: '' }),
    buildSearchRequest: (companyId, requestNumber) =>
      get(listPath, { companyid: companyId, renewalrequestno: requestNumber }),
    nothingFoundMessage: 'Renewal request not available',
    buildDevicesRequest: (companyId, { renewalrequestid }) =>
      get('/esim/getRenewalDownloadICCIDno', { companyid: companyId, renewalrequestid }),
    buildRemovalRequest: ({ renewalrequestid }) =>
      get('/esim/deleteEsimRenewalRequest', { renewalrequestno: renewalrequestid }),
    removalSuccess: 'Renewal Request Deleted Successfully',
  };
}
