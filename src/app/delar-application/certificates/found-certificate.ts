import { inject } from '@angular/core';
import { parseJson } from '@app/services/json';
import { hasValue } from '@app/services/missing-values';
import { get } from '@app/services/server/request';
import { isRecordList, readJson } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { FitmentCertificate } from '../shared/fitment-certificate/certificate';

/** Response to a search for a certificate. If there is none, the record is empty or `certificatedetails` is "-". */
export interface FoundCertificate {
  message?: string;
  /** JSON string, like the two counts below. */
  certificatedetails?: string;
  renewalCount?: string;
  panicCount?: string;
}

export function certificateRequest() {
  const dealerId = inject(DealerSession).dealer.companySuffix;
  return (imeiNo: string) => get('/global/get/certificate', { imeiNo, dealerId });
}

/**
 * Reads the certificate from a response. Returns an empty record if the device has none, and `undefined` if the
 * response can't be read.
 */
export function certificateIn(found: FoundCertificate): FitmentCertificate | undefined {
  const { message, certificatedetails, renewalCount, panicCount } = found;
  if (certificatedetails === '-' || !Object.keys(found).length) return {};
  const certificate = message === 'Success' && readJson<FitmentCertificate>(certificatedetails);
  if (!certificate || !isRecordList([certificate]) || !Object.keys(certificate).length) return undefined;
  const counts = { renewalCount: parseJson<number>(renewalCount), paniccount: parseJson<number>(panicCount) };
  const known = Object.entries(certificate).filter(([key, value]) => !(key in counts) || hasValue(value));
  return { ...counts, ...Object.fromEntries(known) };
}
