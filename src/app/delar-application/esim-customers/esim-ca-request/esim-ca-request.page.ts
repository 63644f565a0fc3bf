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

const listPath = '/esim/getEsimCARequest';
/**
 * `null` sends just the parameter's name, without "=", which is what the server expects when we request the full list.
 */
const parameterWithoutValue = null;
/** When we request the full list, the server expects all of its filters to be present, even though they're empty. */
const emptyFilters = { carequestno: '', srno: '', srdate: '', srstatus: parameterWithoutValue };

/** Lists the dealers' activation requests. */
@Component({
  selector: 'app-esim-ca-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requestList" />`,
})
export class EsimCaRequestPage {
  protected readonly requestList: RequestList<ActivationRequest> = {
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
    buildFullListRequest: companyId => get(listPath, { companyid: companyId, ...emptyFilters }),
    buildSearchRequest: (companyId, requestNumber) =>
      get(listPath, { companyid: companyId, carequestno: requestNumber }),
    nothingFoundMessage: 'CA request not available',
    buildDevicesRequest: (companyId, { carequestid }) =>
      get('/esim/getEsimDownloadICCIDno', { companyid: companyId, carequestid }),
    buildRemovalRequest: ({ carequestid }) => get('/esim/deleteEsimCARequest', { carequestno: carequestid }),
    removalSuccess: 'CA Request Deleted Successfully',
  };
}
