import { CardDetail } from '@app/blocks/card/card.component';
import { humanizeKey } from '@app/blocks/record-details/record-details.component';

const labels: Record<string, string> = {
  imei: 'IMEI',
  vin: 'VIN',
  plateNo: 'Plate',
  companyId: 'Company',
  companyName: 'Name',
  simNo: 'SIM',
  simNo1: 'SIM 1',
  simNo2: 'SIM 2',
};

/** Keys that we don't show: passwords, and the server's message about the request. */
const hiddenKeys = /passw|pass$|pwd|^message$/i;

const isStringOrNumber = (value: unknown) => typeof value === 'string' || typeof value === 'number';

/**
 * Turns a record's strings and numbers into labelled card details. Skips hidden keys, and the text that's already shown
 * as the heading.
 */
export const toCardDetails = (record: object, heading: string): CardDetail[] =>
  Object.entries(record)
    .filter(([key, value]) => isStringOrNumber(value) && !hiddenKeys.test(key))
    .map(([key, value]) => ({ label: labels[key] ?? humanizeKey(key), text: String(value) }))
    .filter(({ text }) => text !== heading);
