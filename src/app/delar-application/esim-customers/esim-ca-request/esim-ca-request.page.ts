import { Component } from '@angular/core';
import { get } from '@app/services/server/request';
import { RequestList } from '../../shared/service-requests/request-list';
import { ServiceRequestsComponent } from '../../shared/service-requests/service-requests.component';

export interface ActivationRequest {
  carequestid: string;
  /** The dealer who made the request. */
  distributor: string;
  carequestdate: string;
  carequestqty: string | number;
  validityperiod: string;
}

const path = '/esim/getEsimCARequest';

/** Lists the dealers' activation requests. */
@Component({
  selector: 'app-esim-ca-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requests" />`,
})
export class EsimCaRequestPage {
  protected readonly requests: RequestList<ActivationRequest> = {
    heading: 'eSIM CA requests',
    numberLabel: 'CA request number',
    numberKey: 'carequestid',
    columns: [
      { field: 'carequestid', title: 'CA Request Number' },
      { field: 'distributor', title: 'CA Requested by' },
      { field: 'carequestdate', title: 'Request Date', kind: 'date' },
      { field: 'carequestqty', title: 'Request Quantity', kind: 'number' },
      { field: 'validityperiod', title: 'Validity Requested' },
    ],
    exportTitle: 'Device CA Request',
    buildFullListRequest: companyid => get(path, { companyid, carequestno: '', srno: '', srdate: '', srstatus: null }),
    buildSearchRequest: (companyid, carequestno) => get(path, { companyid, carequestno }),
    nothingFoundMessage: 'CA request not available',
    buildDevicesRequest: (companyid, { carequestid }) =>
      get('/esim/getEsimDownloadICCIDno', { companyid, carequestid }),
    buildRemovalRequest: ({ carequestid: carequestno }) => get('/esim/deleteEsimCARequest', { carequestno }),
    removalSuccessTexts: { 'CA Request Deleted Successfully': 'CA Request Deleted Successfully' },
  };
}
