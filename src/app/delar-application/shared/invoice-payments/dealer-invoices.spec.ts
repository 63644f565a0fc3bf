import { expect, it } from 'vitest';
import { InvoiceBalance, buildInvoiceSummary } from './dealer-invoices';

it.each([
  ['860000000000001', '860000000000001'],
  ['[{"imei":"860000000000002"},{"imei":"860000000000003"}]', '860000000000002'],
  ['[]', undefined],
])('shows the device of a certificate whose IMEI is sent as %s', (imei, shownImei) => {
  const balance = { invoiceno: 'QC-1', balanceamount: '0', imei } as InvoiceBalance;
  expect(buildInvoiceSummary(balance, { imei: 'IMEI' })).toMatchObject({
    'Invoice number': 'QC-1',
    Balance: '0.00',
    IMEI: shownImei,
  });
});
