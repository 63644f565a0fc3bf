import { post } from '@app/services/server/request';
import { manufacturer } from '@app/services/session/manufacturer';

/** All dealers ask the maker. */
export const place = { companyid: manufacturer.companyId, branchid: manufacturer.companyId };

/** Empty while nobody has decided. */
export type Decision = '' | 'APPROVED' | 'REJECTED';

export const refusedRenewal = 'Please Contact Support Team';
export const renewalRequested = {
  accepted: 'RSU Request Saved Successfully',
  refused: refusedRenewal,
  // Sent again, cards that the server has taken after all would be asked for twice.
  howToCheck: 'Please search again to see whether the request was saved.',
} as const;

/** What a request says of each card. The server gives a new one its id and its day. */
export const renewalEntry = (
  { iccidno, imei }: { iccidno: string; imei: string },
  createdby: string,
  rsurequestid = '',
) => ({
  rsurequestid,
  iccidno,
  imei,
  rsurequestdate: '',
  createdby,
  createddate: null,
  updatedby: null,
  updateddate: null,
});

export const renewalRequest = (entries: ReturnType<typeof renewalEntry>[], dealer: string, rsustatus: Decision = '') =>
  post('/sensorise/saveSensoriseRSURequest', entries, { ...place, dealer, rsustatus });
