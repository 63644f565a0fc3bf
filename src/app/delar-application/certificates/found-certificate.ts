import { parseJson } from '@app/services/json';
import { hasValue } from '@app/services/missing-values';
import { get } from '@app/services/server/request';
import { isDataRecord } from '@app/services/server/response-meaning';
import { readJson } from '@app/services/server/server';
import { FitmentCertificate } from '../shared/fitment-certificate/certificate';

/**
 * Response to a certificate search. If the device has no certificate, this is an empty object, or `certificatedetails`
 * is "-".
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
 * Extracts the certificate from a response. Returns an empty object if the device has no certificate, or `undefined` if
 * the response is a refusal or can't be read.
 */
export function parseCertificate(response: CertificateResponse): FitmentCertificate | undefined {
  const emptyCertificate = {};
  const hasNoCertificate = response.certificatedetails === '-' || !Object.keys(response).length;
  if (hasNoCertificate) return emptyCertificate;
  if (response.message !== 'Success') return undefined;

  const certificate = readJson<FitmentCertificate>(response.certificatedetails);
  const isCertificate = isDataRecord(certificate) && Object.keys(certificate).length > 0;
  if (!isCertificate) return undefined;

  // The counts can be in the certificate, in the response around it, or in both. The certificate takes precedence.
  const { renewalCount, paniccount, ...otherFields } = certificate;
  return {
    renewalCount: hasValue(renewalCount) ? renewalCount : parseJson<number>(response.renewalCount),
    paniccount: hasValue(paniccount) ? paniccount : parseJson<number>(response.panicCount),
    ...otherFields,
  };
}

/**
 * Returns a list with the certificate, an empty list if the device has none, or `undefined` if the response is a
 * refusal or can't be read.
 */
export function parseCertificateList(response: unknown) {
  const certificate = parseCertificate((response ?? {}) as CertificateResponse);
  if (!certificate) return undefined;
  const isEmpty = !Object.keys(certificate).length;
  return isEmpty ? [] : [certificate];
}

/**
 * Whether the search succeeded, as opposed to being refused. We can't rely on `message` alone, because it can be any
 * text if the device has no certificate.
 */
export const isCertificateResponse = (response: unknown) =>
  (response as CertificateResponse).message === 'Success' || !!parseCertificate(response as CertificateResponse);
