import { Component } from '@angular/core';
import { get } from '@app/services/server/request';
import { RequestList } from '../../shared/service-requests/request-list';
import { ServiceRequestsComponent } from '../../shared/service-requests/service-requests.component';

export interface TopupRequest {
  topuprequestid: string;
  /** The dealer who made the request. */
  distributor: string;
  topuprequestdate: string;
  topuprequestqty: string | number;
  topupvalidity: string;
}

const listPath = '/esim/getEsimTopupRequest';

/** Lists the dealers' top-up requests. */
@Component({
  selector: 'app-device-topup-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requestList" />`,
})
export class DeviceTopupRequestPage {
  protected readonly requestList: RequestList<TopupRequest> = {
    heading: 'Top-up requests',
    numberLabel: 'Topup request number',
    key: 'topuprequestid',
    columns: [
      { field: 'topuprequestid', title: 'Topup Request Number' },
      { field: 'distributor', title: 'Topup Requested by' },
      { field: 'topuprequestdate', title: 'Request Date', kind: 'date' },
      { field: 'topuprequestqty', title: 'Request Quantity', kind: 'number' },
      { field: 'topupvalidity', title: 'Validity Requested' },
    ],
    file: 'Device Topup Request Details',
    all: companyId => get(listPath, { companyid: companyId, topuprequestno: '' }),
    search: (companyId, requestNumber) => get(listPath, { companyid: companyId, topuprequestno: requestNumber }),
    none: 'Topup request not available',
    devices: (companyId, { topuprequestid }) =>
      get('/esim/getTopupDownloadICCIDno', { companyid: companyId, topuprequestno: topuprequestid }),
    remove: ({ topuprequestid }) => get('/esim/deleteEsimTopupRequest', { requestid: topuprequestid }),
    removed: { 'Topup Request Deleted Successfully': 'Topup Request Removed Successfully' },
  };
}
