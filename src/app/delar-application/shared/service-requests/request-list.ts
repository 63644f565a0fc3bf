import { Request } from '@app/services/server/request';
import { Column } from '@app/blocks/data-grid/column';

/** The back office's list of one kind of service request. */
export interface RequestList<R extends object> {
  heading: string;
  /** Label of the field that searches by request number, e.g. "Topup request number". */
  numberLabel: string;
  /** The field of a request that contains its number. */
  numberKey: keyof R;
  /** The data columns. The buttons are the same for all kinds. */
  columns: readonly Column<R>[];
  exportTitle: string;
  buildFullListRequest: (companyid: string) => Request;
  buildSearchRequest: (companyid: string, requestNo: string) => Request;
  nothingFoundMessage: string;
  buildDevicesRequest: (companyid: string, request: R) => Request;
  buildRemovalRequest: (request: R) => Request;
  /** The server's success text for a removal. A record maps this text to the one that the user sees instead. */
  removalSuccess: string | Record<string, string>;
}
