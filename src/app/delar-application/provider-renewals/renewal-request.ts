import { post } from '@app/services/server/request';
import { manufacturer } from '@app/services/session/manufacturer';

/** All dealers send their requests to the manufacturer. */
export const place = { companyid: manufacturer.companyId, branchid: manufacturer.companyId };

/** The back office's decision. Empty while the request is pending. */
export type Decision = '' | 'APPROVED' | 'REJECTED';

export const refusedRenewal = 'Please Contact Support Team';
export const renewalRequested = {
  successResponse: 'RSU Request Saved Successfully',
  refusalMessages: refusedRenewal,
  // Users must check before they retry, because the cards could be requested twice.
  howToCheck: 'Please search again to see whether the request was saved.',
} as const;

/** Builds the part of a request for one card. The server assigns the id and the date of a new one. */
export const buildRenewalEntry = (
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

export const renewalRequest = (
  entries: ReturnType<typeof buildRenewalEntry>[],
  dealer: string,
  rsustatus: Decision = '',
) => post('/sensorise/saveSensoriseRSURequest', entries, { ...place, dealer, rsustatus });
