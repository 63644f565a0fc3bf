import { post } from '@app/services/server/request';
import { manufacturer } from '@app/services/session/manufacturer';

/** The account that receives the requests of all dealers. */
export const recipient = { companyid: manufacturer.companyId, branchid: manufacturer.companyId };

/** The back office's decision. Empty while the request is pending. */
export type Decision = '' | 'APPROVED' | 'REJECTED';

export const renewalRefusalMessage = 'Please Contact Support Team';

export const renewalSubmitOptions = {
  successResponse: 'RSU Request Saved Successfully',
  refusalMessages: renewalRefusalMessage,
  // Users must check before they retry, because the cards could be requested twice.
  noResponseHint: 'Please search again to see whether the request was saved.',
} as const;

/** Sent as the id and the date of a new request, which the server sets. */
const setByServer = '';

/** Builds the part of a request for one card. */
export const buildRenewalEntry = (
  { iccidno, imei }: { iccidno: string; imei: string },
  userId: string,
  rsurequestid = setByServer,
) => ({
  rsurequestid,
  iccidno,
  imei,
  rsurequestdate: setByServer,
  createdby: userId,
  createddate: null,
  updatedby: null,
  updateddate: null,
});

/** Builds the request that asks for renewals or, with a `decision`, approves or rejects them. */
export const buildRenewalRequest = (
  entries: ReturnType<typeof buildRenewalEntry>[],
  userId: string,
  decision: Decision = '',
) => post('/sensorise/saveSensoriseRSURequest', entries, { ...recipient, dealer: userId, rsustatus: decision });
