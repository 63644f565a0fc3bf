import { parseJson } from '@app/services/json';
import { hasValue } from '@app/services/missing-values';
import { get } from '@app/services/server/request';
import { isDataRecord } from '@app/services/server/response-meaning';
import { readJson } from '@app/services/server/server';
import { FitmentCertificate } from '../shared/fitment-certificate/certificate';

/**
 * Response to a search for a certificate. If the device has none, the response is an empty object, or
 * `certificatedetails` is "-".
 */
export interface CertificateResponse {
  message?: string;
  /** JSON string, like the two counts below. */
  certificatedetails?: string;
  renewalCount?: string;
  panicCount?: string;
}

export const buildCertificateRequest = (imeiNo: string, dealerSuffix: string) =>
  get('/global/get/certificate', { imeiNo, dealerId: dealerSuffix });

/**
 * Reads the certificate from a response. Returns an empty record if the device has none, and `undefined` if the
 * response can't be read.
 */
export function parseCertificate(response: CertificateResponse): FitmentCertificate | undefined {
  const emptyCertificate = {};
  const hasNoCertificate = response.certificatedetails === '-' || !Object.keys(response).length;
  if (hasNoCertificate) return emptyCertificate;
  if (response.message !== 'Success') return undefined;

  const certificate = readJson<FitmentCertificate>(response.certificatedetails);
  const isCertificate = isDataRecord(certificate) && Object.keys(certificate).length > 0;
  if (!isCertificate) return undefined;

  // The counts are in the certificate, in the response, or in both.
  const { renewalCount, paniccount, ...otherFields } = certificate;
  return {
    renewalCount: hasValue(renewalCount) ? renewalCount : parseJson<number>(response.renewalCount),
    paniccount: hasValue(paniccount) ? paniccount : parseJson<number>(response.panicCount),
    ...otherFields,
  };
}

/** Returns the certificate as a list, which is empty if the device has none, or `undefined` if it can't be read. */
export function parseCertificateList(response: unknown) {
  const certificate = parseCertificate((response ?? {}) as CertificateResponse);
  if (!certificate) return undefined;
  const isEmpty = !Object.keys(certificate).length;
  return isEmpty ? [] : [certificate];
}

/**
 * Whether the response's message is not a refusal. If the device has no certificate, the message may be any text, so
 * the other fields are checked, too.
 */
export const isCertificateResponse = (response: unknown) =>
  (response as CertificateResponse).message === 'Success' || !!parseCertificate(response as CertificateResponse);
