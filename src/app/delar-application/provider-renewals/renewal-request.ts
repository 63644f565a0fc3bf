import { post } from '@app/services/server/request';
import { manufacturer } from '@app/services/session/manufacturer';

/** The account that receives renewal requests from all dealers. */
export const recipient = { companyid: manufacturer.companyId, branchid: manufacturer.companyId };

/** The back office's decision. Empty while the request is pending. */
export type Decision = '' | 'APPROVED' | 'REJECTED';

export const renewalRefusalMessage = 'Please Contact Support Team';

export const renewalSubmitOptions = {
  successResponse: 'RSU Request Saved Successfully',
  refusalMessages: renewalRefusalMessage,
  // Users have to check before they try again, or they might request the same renewals twice.
  noResponseHint: 'Please search again to see whether the request was saved.',
} as const;

/** Placeholder for a request's ID and date, which the server sets. */
const setByServer = '';

/** Builds the entry for a single card in a renewal request. */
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

/** Builds the request that asks for renewals or, if there's a `decision`, approves or rejects them. */
export const buildRenewalRequest = (
  entries: ReturnType<typeof buildRenewalEntry>[],
  userId: string,
  decision: Decision = '',
) => post('/sensorise/saveSensoriseRSURequest', entries, { ...recipient, dealer: userId, rsustatus: decision });
