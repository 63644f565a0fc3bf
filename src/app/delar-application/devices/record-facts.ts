import { CardDetail } from '@app/blocks/card/card.component';
import { humanizeKey } from '@app/blocks/record-details/record-details.component';

const names: Record<string, string> = {
  imei: 'IMEI',
  vin: 'VIN',
  plateNo: 'Plate',
  companyId: 'Company',
  companyName: 'Name',
  simNo: 'SIM',
  simNo1: 'SIM 1',
  simNo2: 'SIM 2',
};

/** Returns all strings and numbers of a record, except the heading, passwords and the server's `message`. */
export const factsOf = (record: object, heading: string): CardDetail[] =>
  Object.entries(record)
    .filter(([key, value]) => /string|number/.test(typeof value) && !/passw|pass$|pwd|^message$/i.test(key))
    .map(([key, value]) => ({ label: names[key] ?? humanizeKey(key), text: String(value) }))
    .filter(({ text }) => text !== heading);
