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

/** What an entry is taken for: an IMEI by its length, whatever the mode; nothing when it fits no search. */
export function searchFor(entry: string, mode: SearchMode): SearchMode | undefined {
  if (entry.length === 15) return 'Imei Number';
  if (entry.length === 10 && mode === 'Mobile Number') return mode;
  return mode === 'Company' ? mode : undefined;
}

/** A mobile number brings one customer, and where there is none a record without a contact. */
export function foundIn(answer: unknown): (FoundDevice | FoundCompany)[] | undefined {
  if (isRecordList<FoundDevice | FoundCompany>(answer)) return answer;
  if (!isRecordList<FoundCompany>([answer])) return undefined;
  const customer = answer as FoundCompany;
  return customer.contact && customer.contact !== '-' ? [customer] : [];
}
