import { textOrEmpty } from '@app/services/missing-values';

/** An eSIM device and its card. Empty fields contain an empty string. */
export interface EsimDevice {
  /** The serial number of the device. */
  vltdsno: string;
  /** Empty until the card is in a device. */
  imei: string;
  /** The first ICCID identifies the card. */
  iccidno1: string;
  sim1: string;
  provider1: string;
  imsi1: string;
  iccidno2: string;
  sim2: string;
  provider2: string;
  imsi2: string;
  /** Empty for cards that have only two profiles. */
  iccidno3: string;
  sim3: string;
  provider3: string;
  imsi3: string;
  /** Number of the order with which the card was bought. */
  orderno: string;
  /** The provider that supplied the card. */
  serviceprovider: string;
  createdby: string;
  createddate: string | null;
  updatedby: string | null;
  updateddate: string | null;
  /** Number of the box in which the device was sold. */
  serialno: string;
  /** Number of the delivery that contained the box. */
  slotno: string;
  dealerid: string;
  /** The dates and the status are empty until the card is activated. */
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  /** For example "1 Year" or "3 Month". */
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
 * Checks the SIM numbers before a new card status is saved. Returns a `refusal` if there is no SIM number, a
 * `confirmation` to ask for if only the second number is missing, or neither. A missing second number is no error,
 * because many devices have only one SIM.
 */
export function validateSimNumbers(device: Pick<EsimDevice, 'sim1' | 'sim2'> & { provider2?: string }) {
  const message = 'Update Sim No before updating Card Status';
  if (!textOrEmpty(device.sim1)) return { refusal: message };

  // Lists without the column `provider2` don't show whether there is a second SIM.
  const hasOnlyOneSim = device.provider2 !== undefined && !textOrEmpty(device.provider2);
  if (textOrEmpty(device.sim2) || hasOnlyOneSim) return {};
  return { confirmation: { header: 'Message', message, okLabel: 'It has only one SIM' } };
}
