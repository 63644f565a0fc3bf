import { expect, it } from 'vitest';
import { invoiceKinds, InvoiceLine, toSentLines } from './invoice-kinds';

const line: InvoiceLine = {
  requestid: '5001',
  serviceprovider: 'Airlink',
  imei: '860000000000001',
  renewalno: '1',
  cardstatus: 'Active',
  productid: 'P1',
  productname: 'Renewal',
  purchaserate: '',
  rate: '12.90',
  description: 'For a year',
  validityperiod: '1 Year',
};

it.each([
  ['12.90', 12],
  [12.9, 12],
  [' 7', 7],
  ['1,640.50', 1640],
  ['-3.5', -3],
  [0, 0],
  ['', null],
  ['free', null],
  [undefined, null],
])('sends the rate %j as %j', (rate, sent) => {
  const { sent: keys, pagename } = invoiceKinds.topup;
  expect(toSentLines([{ ...line, rate: rate! }], keys, pagename)[0].rate).toBe(sent);
});

const { requestid: _, ...again } = line;
const { renewalno: __, ...other } = line;
it.each([
  ['a renewal', 'renewal', 'sent', Object.keys(line)],
  ['another service', 'certificate', 'sent', Object.keys(other)],
  ['a saved line', 'extension', 'sentAgain', Object.keys(again)],
] as const)('sends of %s what the server knows it by', (_, kind, keys, sent) => {
  const [first] = toSentLines([line], invoiceKinds[kind][keys], 'Word');
  expect(Object.keys(first)).toEqual([...sent, 'pagename']);
  expect(first).toMatchObject({ purchaserate: null, pagename: 'Word' });
});

it('sends the units of a sale, and not what they come to', () => {
  const sale = { ...line, noofunits: '10.0', totalrate: '129' };
  const [sent] = toSentLines([sale], invoiceKinds.sales.sent, 'Sales');
  expect(sent).toMatchObject({ noofunits: 10, rate: 12 });
  expect(sent).not.toHaveProperty('totalrate');
});
