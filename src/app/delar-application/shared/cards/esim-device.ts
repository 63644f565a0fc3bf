import { textOrEmpty } from '@app/services/missing-values';

/** What the server knows of an eSIM device and its card. An unset field is an empty text. */
export interface EsimDevice {
  /** The serial number of the device. */
  vltdsno: string;
  /** Empty until a device has been made for the card. */
  imei: string;
  /** The first one names the card. */
  iccidno1: string;
  sim1: string;
  provider1: string;
  imsi1: string;
  iccidno2: string;
  sim2: string;
  provider2: string;
  imsi2: string;
  /** Many cards have two profiles only. */
  iccidno3: string;
  sim3: string;
  provider3: string;
  imsi3: string;
  /** The purchase that the card came with, and whom it was bought from. */
  orderno: string;
  serviceprovider: string;
  createdby: string;
  createddate: string | null;
  updatedby: string | null;
  updateddate: string | null;
  /** The box, and which delivery of its sales invoice took it. */
  serialno: string;
  slotno: string;
  dealerid: string;
  /** Dates are empty until the card has been activated, and so is its status. */
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  /** As "1 Year" or "3 Month". */
  validityperiod: string;
  /** "0" before the first renewal, at most "5". */
  renewalno: string;
  /** All comments: JSON text of a list of objects with a `comment`. */
  comment: string;
  /** The latest comment. */
  purcomment: string;
  /** Why the card can't be renewed, topped up or extended now. */
  renewalmessage: string;
  rowcolor: 'orange' | 'yellow' | 'red' | 'blue' | null;
  replaced: 'Replaced' | '';
}

/**
 * What the numbers of a device's SIMs mean for a new card status. Many devices have one SIM, and some lists leave the
 * second provider out, or name one for each device. Then only people can tell.
 */
export function simNoCheck(device: Pick<EsimDevice, 'sim1' | 'sim2'> & { provider2?: string }) {
  const { sim1, sim2, provider2 = 'untold' } = device;
  const message = 'Update Sim No before updating Card Status';
  if (!textOrEmpty(sim1)) return { refusal: message };
  if (textOrEmpty(sim2) || !textOrEmpty(provider2)) return {};
  return { ask: { header: 'Message', message, ok: 'It has only one SIM' } };
}
