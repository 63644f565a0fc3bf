import { hasValue } from '@app/services/missing-values';
import { get, Request } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';

export interface FoundDevice {
  imei: string;
  vin?: string;
  plateNo?: string;
  companyId?: string;
  simNo?: string;
  model?: string;
}

export interface FoundCompany {
  companyId?: string;
  companyName?: string;
  contact?: string;
}

/** A search result with the keys that the app uses. Servers may send more. */
export type Found = Partial<FoundDevice> & FoundCompany;

interface Search {
  holder: string;
  request: (entry: string) => Request;
  none: string;
}

export const searches = {
  'Imei Number': {
    holder: 'Enter the Imei Number ',
    request: imeiNo => get('/global/searchimei', { imeiNo }),
    none: 'Imei not available',
  },
  'Mobile Number': {
    holder: 'Enter the Mobile Number ',
    request: contactNo => get('/global/searchcontact', { contactNo }),
    none: 'Mobile number not available',
  },
  Company: {
    holder: 'Search Company ',
    request: companyId => get('/global/searchCompany', { companyId }),
    none: 'Company not available',
  },
} satisfies Record<string, Search>;

export type SearchMode = keyof typeof searches;

/** Returns the search that fits an entry, or `undefined`. Entries of 15 characters are IMEIs in every mode. */
export function searchFor(entry: string, mode: SearchMode): SearchMode | undefined {
  if (entry.length === 15) return 'Imei Number';
  if (entry.length === 10 && mode === 'Mobile Number') return mode;
  return mode === 'Company' ? mode : undefined;
}

/**
 * Reads the results from a response, or returns `undefined` if its format is unknown. The search for a mobile number
 * returns a single customer, whose record may omit the number. If there is no such customer, the record is empty or its
 * `contact` is "-".
 */
export function foundIn(answer: unknown, entry: string): Found[] | undefined {
  if (isRecordList<Found>(answer)) return answer;
  if (!isRecordList<FoundCompany>([answer])) return undefined;
  const { message: _, ...customer } = answer as FoundCompany & { message?: string };
  const isNobody = customer.contact === '-' || !Object.values(customer).some(hasValue);
  return isNobody ? [] : [{ ...customer, contact: customer.contact || entry }];
}
