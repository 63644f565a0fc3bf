import { inject } from '@angular/core';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';
import { EsimDevice } from '../cards/esim-device';

/** The company that all dealers send their service requests to. */
export const manufacturerCompanyId = manufacturer.companyId;

/** The server's success messages for service requests. */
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
 * Returns the `noResponseHint` for a service request, which tells the user where to check whether the request was
 * saved.
 *
 * For the back office, it also says where to create the invoice, because we only offer that once the server has
 * confirmed the request.
 */
export function getNoResponseHint(service: keyof typeof pagesByService) {
  const { requests, invoices } = pagesByService[service];
  const message = `Please check ${requests} to see whether the request was saved.`;
  if (!inject(DealerSession).isBackOffice) return message;
  return `${message} If it was, you can create its invoice in ${invoices}.`;
}

const pickCardFields = ({ iccidno1, iccidno2, vltdsno, imei }: EsimDevice) => ({ iccidno1, iccidno2, vltdsno, imei });
/**
 * The server fills in the dates, so we send them empty: as `''` for extensions, and as `null` for the other services.
 */
const buildAuditFields = <EmptyDate extends null | ''>(userId: string, emptyDate: EmptyDate) => ({
  createdby: userId,
  createddate: emptyDate,
  updatedby: userId,
  updateddate: emptyDate,
});

/**
 * Builds the line for one device in a service request, as do the functions below. We leave the request ID blank, and
 * the server fills it in along with any empty dates.
 */
export const buildActivationLine = (device: EsimDevice & { carequestdate?: string | null }) => ({
  carequestid: '',
  ...pickCardFields(device),
  carequestdate: device.carequestdate,
  ...buildAuditFields(device.createdby, null),
});
export const buildRenewalLine = (device: EsimDevice) => ({
  renewalrequestid: '',
  ...pickCardFields(device),
  renewalrequestdate: '',
  ...buildAuditFields(device.createdby, null),
});
export const buildTopupLine = (device: EsimDevice, userId: string) => ({
  topuprequestid: '',
  ...pickCardFields(device),
  topuprequestdate: '',
  ...buildAuditFields(userId, null),
});
export const buildExtensionLine = (device: EsimDevice, userId: string) => ({
  extendoneyearrequestid: '',
  ...pickCardFields(device),
  extendoneyearrequestdate: '',
  extendoneyearvalidity: '1 Year',
  ...buildAuditFields(userId, ''),
});
