/*
 * Describes top-up requests to the shared request component through a single `requestList` object.
 * It holds the columns and texts, together with functions that turn a company ID, a searched
 * number or a row into a server request. Field names in the columns must match the properties of
 * `TopupRequest`, since they are how values are looked up in a row.
 */
import { Component } from '@angular/core';
import { get } from '@app/services/server/request';
import { RequestList } from '../../shared/service-requests/request-list';
import { ServiceRequestsComponent } from '../../shared/service-requests/service-requests.component';

export interface TopupRequest {
  /**
   * Serves as the visible request number and as the key for loading a request's devices or
   * removing it.
   */
  topuprequestid: string;
  /** The dealer who made the request. */
  distributor: string;
  topuprequestdate: string;
  topuprequestqty: string | number;
  topupvalidity: string;
}

const listPath = '/esim/getEsimTopupRequest';

/** Lists top-up requests. Dealers only see their own. */
@Component({
  selector: 'app-device-topup-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requestList" />`,
})
export class DeviceTopupRequestPage {
  protected readonly requestList: RequestList<TopupRequest> = {
    heading: 'Top-up requests',
    numberLabel: 'Topup request number',
    numberKey: 'topuprequestid',
    columns: [
      { field: 'topuprequestid', title: 'Topup Request Number' },
      { field: 'distributor', title: 'Topup Requested by' },
      { field: 'topuprequestdate', title: 'Request Date', kind: 'date' },
      { field: 'topuprequestqty', title: 'Request Quantity', kind: 'number' },
      { field: 'topupvalidity', title: 'Validity Requested' },
    ],
    exportTitle: 'Device Topup Request Details',
    // Differs from the search only in the blank request number.
    buildFullListRequest: companyId => get(listPath, { companyid: companyId, topuprequestno: '' }),
    buildSearchRequest: (companyId, requestNumber) =>
      get(listPath, { companyid: companyId, topuprequestno: requestNumber }),
    nothingFoundMessage: 'Topup request not available',
    // Sends the row's `topuprequestid` under the name `topuprequestno`, the same parameter name
    // that the list path uses.
    buildDevicesRequest: (companyId, { topuprequestid }) =>
      get('/esim/getTopupDownloadICCIDno', { companyid: companyId, topuprequestno: topuprequestid }),
    // Here the same ID goes under the name `requestid`, and no company ID is needed to build the
    // request.
    buildRemovalRequest: ({ topuprequestid }) => get('/esim/deleteEsimTopupRequest', { requestid: topuprequestid }),
    removalSuccess: { 'Topup Request Deleted Successfully': 'Topup Request Removed Successfully' },
  };
}
