import { expect, it } from 'vitest';
import { approvedLines, invoiceKinds, InvoiceLine } from './invoice-kinds';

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
  ['-3.5', -3],
  [0, 0],
  ['', null],
  ['free', null],
  [undefined, null],
])('sends the rate %j as %j', (rate, sent) => {
  expect(approvedLines([{ ...line, rate: rate! }], invoiceKinds.topup)[0].rate).toBe(sent);
});

it('sends the number of a renewal with renewals only', () => {
  const [renewal] = approvedLines([line], invoiceKinds.renewal);
  expect(Object.keys(renewal)).toEqual([...Object.keys(line), 'pagename']);
  expect(renewal).toMatchObject({ renewalno: '1', purchaserate: null, pagename: 'Renewal' });
  expect(approvedLines([line], invoiceKinds.certificate)[0]).not.toHaveProperty('renewalno');
});
