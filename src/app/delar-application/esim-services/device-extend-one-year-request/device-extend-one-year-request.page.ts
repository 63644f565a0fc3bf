import { Component } from '@angular/core';
import { get } from '@app/services/server/request';
import { RequestList } from '../../shared/service-requests/request-list';
import { ServiceRequestsComponent } from '../../shared/service-requests/service-requests.component';

export interface ExtensionRequest {
  extendoneyearrequestid: string;
  /** The dealer who made the request. */
  distributor: string;
  extendoneyearrequestdate: string;
  extendoneyearrequestqty: string | number;
  extendoneyearvalidity: string;
}

const path = '/esim/getEsimExtendOneYearRequest';

/** Lists the dealers' requests to extend the term of cards by one year. */
@Component({
  selector: 'app-device-extend-one-year-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requests" />`,
})
export class DeviceExtendOneYearRequestPage {
  protected readonly requests: RequestList<ExtensionRequest> = {
    heading: 'Extension requests',
    numberLabel: 'Extend request number',
    numberKey: 'extendoneyearrequestid',
    columns: [
      { field: 'extendoneyearrequestid', title: 'Extend Request Number' },
      { field: 'distributor', title: 'Extend Requested by' },
      { field: 'extendoneyearrequestdate', title: 'Request Date', kind: 'date' },
      { field: 'extendoneyearrequestqty', title: 'Request Quantity', kind: 'number' },
      { field: 'extendoneyearvalidity', title: 'Validity Requested' },
    ],
    exportTitle: 'Device Extend One Year Request',
    buildFullListRequest: companyid => get(path, { companyid, esimextendoneyearrequestno: '' }),
    buildSearchRequest: (companyid, esimextendoneyearrequestno) => get(path, { companyid, esimextendoneyearrequestno }),
    nothingFoundMessage: 'Extend request not available',
    buildDevicesRequest: (companyid, { extendoneyearrequestid: esimextendoneyearrequestid }) =>
      get('/esim//getExtendOneYearDownloadICCIDno', { companyid, esimextendoneyearrequestid }),
    buildRemovalRequest: ({ extendoneyearrequestid: requestid }) =>
      get('/esim/deleteEsimExtendOneYearRequest', { requestid }),
    removalSuccessTexts: {
      'Extend One Year Request Deleted Successfully': 'Extend One Year Request Removed Successfully',
    },
  };
}
