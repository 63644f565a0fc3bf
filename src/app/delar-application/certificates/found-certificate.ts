import { inject } from '@angular/core';
import { parseJson } from '@app/services/json';
import { get } from '@app/services/server/request';
import { isRecordList } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { FitmentCertificate } from '../shared/fitment-certificate/certificate';

/** What the server says of a device; nothing, or a dash for the details, where it has no certificate. */
export interface FoundCertificate {
  message?: string;
  /** These are JSON texts. */
  certificatedetails?: string;
  renewalCount?: string;
  panicCount?: string;
}

export function certificateRequest() {
  const dealerId = inject(DealerSession).dealer.companySuffix;
  return (imeiNo: string) => get('/global/get/certificate', { imeiNo, dealerId });
}

export const isMissing = (found: FoundCertificate | '') =>
  !found || (isRecordList([found]) && (!Object.keys(found).length || found.certificatedetails === '-'));

/** Nothing where there is none that can be read. */
export function certificateIn({ message, certificatedetails, renewalCount, panicCount }: FoundCertificate) {
  const certificate = message === 'Success' && parseJson<FitmentCertificate>(certificatedetails);
  if (!certificate || !isRecordList([certificate]) || !Object.keys(certificate).length) return undefined;
  const counts = { renewalCount: parseJson<number>(renewalCount), paniccount: parseJson<number>(panicCount) };
  return { ...counts, ...certificate } as FitmentCertificate;
}
