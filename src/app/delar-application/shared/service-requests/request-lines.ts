import { inject } from '@angular/core';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';
import { EsimDevice } from '../cards/esim-device';

/** All dealers send their requests to the manufacturer. */
export const manufacturerCompanyId = manufacturer.companyId;

/** The server's texts for saved requests. */
export const renewalSuccessText = 'Renewal Request Saved Successfully';
export const topupSuccessText = 'Topup Request Saved Successfully';
export const extensionSuccessText = 'Extend One Year Request Saved Successfully';
export const certificateSuccessText = 'Certificate Created Successfully';

const pagesByService = {
  renewal: { requests: 'Renewal requests', invoices: 'Invoice renewals' },
  topup: { requests: 'Top-up requests', invoices: 'Invoice top-ups' },
  extension: { requests: 'Extension requests', invoices: 'Invoice extensions' },
  certificate: { requests: 'BSNL certificates by device', invoices: 'Invoice BSNL certificates' },
};

/**
 * Returns where the user can check for a request that got no response. The back office must also create its invoice
 * later, because the question for it is skipped.
 */
export function getHowToCheckMessage(service: keyof typeof pagesByService) {
  const { requests, invoices } = pagesByService[service];
  const text = `Please check ${requests} to see whether the request was saved.`;
  return inject(DealerSession).isBackOffice ? `${text} If it was, you can create its invoice in ${invoices}.` : text;
}

const cardOf = ({ iccidno1, iccidno2, vltdsno, imei }: EsimDevice) => ({ iccidno1, iccidno2, vltdsno, imei });
const madeBy = <D extends null | ''>(createdby: string, day: D) => ({
  createdby,
  createddate: day,
  updatedby: createdby,
  updateddate: day,
});

/** Builds the part of a request for one device. The server assigns the number and the date. */
export const buildActivationLine = (device: EsimDevice & { carequestdate?: string | null }) => ({
  carequestid: '',
  ...cardOf(device),
  carequestdate: device.carequestdate,
  ...madeBy(device.createdby, null),
});
export const buildRenewalLine = (device: EsimDevice) => ({
  renewalrequestid: '',
  ...cardOf(device),
  renewalrequestdate: '',
  ...madeBy(device.createdby, null),
});
export const buildTopupLine = (device: EsimDevice, user: string) => ({
  topuprequestid: '',
  ...cardOf(device),
  topuprequestdate: '',
  ...madeBy(user, null),
});
export const buildExtensionLine = (device: EsimDevice, user: string) => ({
  extendoneyearrequestid: '',
  ...cardOf(device),
  extendoneyearrequestdate: '',
  extendoneyearvalidity: '1 Year',
  ...madeBy(user, ''),
});
