import { expect, it } from 'vitest';
import { invoiceLineOptions, InvoiceLine, toSentLines } from './invoice-kinds';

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
])('sends the rate %j as %j', (rate, sentRate) => {
  const { newLineKeys, pagename } = invoiceLineOptions.topup;
  expect(toSentLines([{ ...line, rate: rate! }], newLineKeys, pagename)[0].rate).toBe(sentRate);
});

const { requestid: _, ...lineWithoutRequest } = line;
const { renewalno: __, ...lineWithoutRenewal } = line;
it.each([
  ['a new line of a renewal', 'renewal', 'newLineKeys', Object.keys(line)],
  ['a new line of another service', 'certificate', 'newLineKeys', Object.keys(lineWithoutRenewal)],
  ['a saved line', 'extension', 'savedLineKeys', Object.keys(lineWithoutRequest)],
] as const)('sends only the expected keys of %s', (_, service, keys, expectedKeys) => {
  const [sentLine] = toSentLines([line], invoiceLineOptions[service][keys], 'Word');
  expect(Object.keys(sentLine)).toEqual([...expectedKeys, 'pagename']);
  expect(sentLine).toMatchObject({ purchaserate: null, pagename: 'Word' });
});

it('sends the units of a sale, but not the total', () => {
  const sale = { ...line, noofunits: '10.0', totalrate: '129' };
  const [sentLine] = toSentLines([sale], invoiceLineOptions.sales.newLineKeys, 'Sales');
  expect(sentLine).toMatchObject({ noofunits: 10, rate: 12 });
  expect(sentLine).not.toHaveProperty('totalrate');
});
