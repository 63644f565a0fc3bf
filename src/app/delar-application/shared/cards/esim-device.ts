import { textOrEmpty } from '@app/services/missing-values';

/** An eSIM device and its SIM card. The server normally sends missing values as empty strings. */
export interface EsimDevice {
  /** The device's serial number. */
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
  /** The card's purchase order number. */
  orderno: string;
  /** The provider that supplied the card. */
  serviceprovider: string;
  createdby: string;
  createddate: string | null;
  updatedby: string | null;
  updateddate: string | null;
  /** Number of the box that the device was packed in. */
  serialno: string;
  /** Number of the delivery that included the box. Only unique within an invoice. */
  slotno: string;
  dealerid: string;
  /** This date, the end date and the status are empty until the card is activated. */
  cardactivationdate: string;
  cardenddate: string;
  cardstatus: string;
  /** For example "1 Year" or "2 Year". */
  validityperiod: string;
  /** Number of the latest renewal, from "1" to "5", or "0" if the card hasn't been renewed yet. */
  renewalno: string;
  /** The comments as a JSON string: an array of objects with a `comment` field. Empty if there are none. */
  comment: string;
  /** The latest comment. */
  purcomment: string;
  /** Why the card can't currently be renewed, topped up or extended. Empty if it can. */
  renewalmessage: string;
  rowcolor: 'orange' | 'yellow' | 'red' | 'blue' | null;
  replaced: 'Replaced' | '';
}

/**
 * Checks a device's SIM numbers before its card status is updated. Some devices have only one SIM, so a missing second
 * number isn't an error. Returns:
 *
 * - a `refusal` if the first number is missing
 * - a `confirmation` prompt if the second number is missing, unless we know that there's no second SIM
 * - an empty object otherwise
 */
export function validateSimNumbers(device: Pick<EsimDevice, 'sim1' | 'sim2'> & { provider2?: string }) {
  const message = 'Update Sim No before updating Card Status';
  if (!textOrEmpty(device.sim1)) return { refusal: message };

  // Some lists don't include `provider2`. In that case, we can't tell whether the device has a second SIM.
  const hasOnlyOneSim = device.provider2 !== undefined && !textOrEmpty(device.provider2);
  if (textOrEmpty(device.sim2) || hasOnlyOneSim) return {};
  return { confirmation: { header: 'Message', message, okLabel: 'It has only one SIM' } };
}
