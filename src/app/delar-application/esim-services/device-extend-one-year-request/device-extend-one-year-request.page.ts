/*
 * Describes one-year extension requests to the shared request component: which columns to show and
 * how to build the server requests. That component supplies the company ID, the number searched
 * for or the row concerned, and the functions here only turn them into requests without sending
 * anything themselves. The full list and the search share a path, while listing a request's
 * devices and removing a request have their own.
 */
import { Component } from '@angular/core';
import { get } from '@app/services/server/request';
import { RequestList } from '../../shared/service-requests/request-list';
import { ServiceRequestsComponent } from '../../shared/service-requests/service-requests.component';

export interface ExtensionRequest {
  /**
   * Identifies the request: it is the number shown in the first column, and also what the device
   * and removal requests send.
   */
  extendoneyearrequestid: string;
  /** The dealer who made the request. */
  distributor: string;
  extendoneyearrequestdate: string;
  /**
   * May be text or a number, so the column is declared with the kind 'number'.
   */
  extendoneyearrequestqty: string | number;
  extendoneyearvalidity: string;
}

const listPath = '/esim/getEsimExtendOneYearRequest';
/** The double slash is intentional: the server expects it. */
const devicesPath = '/esim//getExtendOneYearDownloadICCIDno';

/** Lists requests for one-year card extensions. Dealers only see their own. */
@Component({
  selector: 'app-device-extend-one-year-request',
  imports: [ServiceRequestsComponent],
  template: `<app-service-requests [requestList]="requestList" />`,
})
export class DeviceExtendOneYearRequestPage {
  protected readonly requestList: RequestList<ExtensionRequest> = {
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
    // Uses the same path and parameters as the search, but leaves the request number blank.
    buildFullListRequest: companyId => get(listPath, { companyid: companyId, esimextendoneyearrequestno: '' }),
    buildSearchRequest: (companyId, requestNumber) =>
      get(listPath, { companyid: companyId, esimextendoneyearrequestno: requestNumber }),
    nothingFoundMessage: 'Extend request not available',
    // The parameter here ends in `requestid`, whereas the list path takes one ending in
    // `requestno`. The two names aren't interchangeable.
    buildDevicesRequest: (companyId, { extendoneyearrequestid }) =>
      get(devicesPath, { companyid: companyId, esimextendoneyearrequestid: extendoneyearrequestid }),
    buildRemovalRequest: ({ extendoneyearrequestid }) =>
      get('/esim/deleteEsimExtendOneYearRequest', { requestid: extendoneyearrequestid }),
    removalSuccess: { 'Extend One Year Request Deleted Successfully': 'Extend One Year Request Removed Successfully' },
  };
}
