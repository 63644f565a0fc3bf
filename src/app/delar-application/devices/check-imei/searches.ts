import { hasValue } from '@app/services/missing-values';
import { get, Request } from '@app/services/server/request';
import { isDataRecord } from '@app/services/server/response-meaning';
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

/** The known fields of a search result. Servers may send more. */
export type SearchResult = Partial<FoundDevice> & FoundCompany;

interface Search {
  fieldLabel: string;
  buildRequest: (entry: string) => Request;
  nothingFoundMessage: string;
}

export const searches = {
  'Imei Number': {
    fieldLabel: 'Enter the Imei Number ',
    buildRequest: imeiNo => get('/global/searchimei', { imeiNo }),
    nothingFoundMessage: 'Imei not available',
  },
  'Mobile Number': {
    fieldLabel: 'Enter the Mobile Number ',
    buildRequest: contactNo => get('/global/searchcontact', { contactNo }),
    nothingFoundMessage: 'Mobile number not available',
  },
  Company: {
    fieldLabel: 'Search Company ',
    buildRequest: companyId => get('/global/searchCompany', { companyId }),
    nothingFoundMessage: 'Company not available',
  },
} satisfies Record<string, Search>;

export type SearchMode = keyof typeof searches;

const imeiLength = 15;
const mobileNumberLength = 10;

/**
 * Picks the search mode for an entry. An entry as long as an IMEI is always treated as one, whatever mode is selected.
 * Returns `undefined` if the entry's length doesn't fit the selected mode.
 */
export function findSearchMode(entry: string, selectedMode: SearchMode): SearchMode | undefined {
  if (entry.length === imeiLength) return 'Imei Number';
  const fitsSelectedMode =
    selectedMode === 'Company' || (selectedMode === 'Mobile Number' && entry.length === mobileNumberLength);
  return fitsSelectedMode ? selectedMode : undefined;
}

/**
 * Extracts the search results from a response. Returns `undefined` if the response is a refusal or has an unknown
 * format.
 *
 * A search by mobile number returns a single customer instead of a list. The record may lack the number, so we fill it
 * in. If no customer has that number, the record is empty or its `contact` is "-".
 */
export function parseSearchResults(response: unknown, entry: string): SearchResult[] | undefined {
  if (isRecordList<SearchResult>(response)) return response;
  if (!isDataRecord(response)) return undefined;

  const { message: _, ...customer } = response as FoundCompany & { message?: string };
  const hasNoCustomer = customer.contact === '-' || !Object.values(customer).some(hasValue);
  return hasNoCustomer ? [] : [{ ...customer, contact: customer.contact || entry }];
}
