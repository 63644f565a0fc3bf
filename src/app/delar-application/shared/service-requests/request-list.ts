import { Request } from '@app/services/server/request';
import { Column } from '@app/blocks/data-grid/column';

/** One kind of the requests that dealers make for the cards of their devices, as the back office lists it. */
export interface RequestList<R extends object> {
  heading: string;
  /** What the search field takes. */
  numberLabel: string;
  /** Where each request has it. */
  key: keyof R;
  /** What each request tells. Its buttons are the same for all kinds. */
  columns: readonly Column<R>[];
  /** The title of the exported file. */
  file: string;
  all: (companyid: string) => Request;
  search: (companyid: string, requestNo: string) => Request;
  none: string;
  devices: (companyid: string, request: R) => Request;
  remove: (request: R) => Request;
  /** The server's word for a removal, and what the user reads. */
  removed: Record<string, string>;
}
