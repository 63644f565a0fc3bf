import { Request } from '@app/services/server/request';
import { Column } from '@app/blocks/data-grid/column';

/** Configures the list of one kind of service request. */
export interface RequestList<R extends object> {
  heading: string;
  /** Label of the field that searches by request number, e.g. "Topup request number". */
  numberLabel: string;
  /** The field that holds the request number. */
  numberKey: keyof R;
  /** Data columns only. `ServiceRequestsComponent` adds the buttons, which are the same for all kinds of request. */
  columns: readonly Column<R>[];
  exportTitle: string;
  buildFullListRequest: (companyid: string) => Request;
  buildSearchRequest: (companyid: string, requestNo: string) => Request;
  nothingFoundMessage: string;
  buildDevicesRequest: (companyid: string, request: R) => Request;
  buildRemovalRequest: (request: R) => Request;
  /**
   * The server's success message after a removal. To show the user a different text, pass a record that maps the
   * server's message to it.
   */
  removalSuccess: string | Record<string, string>;
}
