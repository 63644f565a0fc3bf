import type { ProviderInvoice } from '@app/delar-application/provider-renewals/provider-invoices';
import type { ProviderProduct } from '@app/delar-application/provider-renewals/provider-products';
import type { AdvancePayment } from '@app/delar-application/provider-renewals/sensorice-advance-payment/add-popup.component';
import type { SheetPayment } from '@app/delar-application/provider-renewals/sensorise-payments/payment-sheet';
import type { DevicePayment } from '@app/delar-application/provider-renewals/sensorise-payments/sensorise-payments.page';
import type { AccountingItem } from '@app/delar-application/provider-renewals/sensorise-product-detail/sensorise-product-detail.page';
import { purposes } from '../../src/app/delar-application/provider-renewals/sensorice-advance-payment/purposes.ts';
import type { Routes } from '../routes.ts';
import { dateDaysAgo, today } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { documentUrl, storeDocument } from '../world/documents.ts';
import { isAccountsLogin, invalidLoginMessage, sum } from '../world/invoices.ts';
import type { World } from '../world.ts';

interface Billed {
  id: string;
  no: string;
  date: string;
  amount: string;
  action: string;
  product: string;
  units: string;
  document: string | null;
}

interface Paid extends Record<'srNo' | 'utrNo' | 'invoiceNo' | 'date' | 'amount' | 'action' | 'product', string> {
  iccidNo: string;
}

type Text<T> = { [K in keyof T]: string };

/** What the provider sells, has billed and was paid. Payments use up invoices and advances by their numbers. */
export function providerBilling({ web }: Routes, world: World) {
  const products: Text<ProviderProduct>[] = [];
  const addProduct = (product: Omit<Text<ProviderProduct>, 'id' | 'createddate'>) =>
    products.push({ ...product, id: String(products.length + 1), createddate: today() });
  for (const [actionname, productname, price, latefees] of [
    ['Renewal', 'M2M 1 Year', '180', '20'],
    ['Renewal', 'M2M 2 Year', '340', '0'],
    ['Activation', 'M2M 1 Year', '210', ''],
  ])
    addProduct({ actionname, productname, price, latefees, createdby: manufacturerId });

  const listed = () => products.map((product): ProviderProduct => ({ ...product, id: Number(product.id) }));
  web.get('/sensorise/getSensoriseProductDetail', listed);
  web.get('/sensorise/getSensoriseProductDetails', ({ query }) =>
    listed().filter(({ actionname }) => actionname === query.actionname),
  );
  web.get('/sensorise/getSensoriseProducts', (): AccountingItem[] => [
    { itemname: 'eSIM renewal 1 year', purchaserate: 175.5 },
    { itemname: 'eSIM renewal 2 years', purchaserate: 330 },
  ]);
  web.get('/sensorise/getSensoriseActionDetails', () =>
    [...new Set([...products.map(({ actionname }) => actionname), 'Suspension'])].map(actionname => ({ actionname })),
  );
  web.post<Exclude<keyof ProviderProduct, 'createddate'>>('/sensorise/saveSensoriseProductDetails', ({ body }) => {
    const { id, ...product } = body;
    const twin = products.find(
      ({ actionname, productname }) => actionname === product.actionname && productname === product.productname,
    );
    if (twin && twin.id !== id) return { message: 'Product Already Exists' };
    const held = products.find(each => each.id === id);
    if (held) Object.assign(held, product);
    else addProduct(product);
    return { message: 'Sensorise Product Saved Successfully' };
  });

  const payments: Paid[] = [];
  const invoices: Billed[] = [
    {
      no: 'PV-401',
      date: dateDaysAgo(40),
      amount: '1800',
      units: '10',
      document: storeDocument(world, new File(['PV-401'], 'PV-401.txt')),
    },
    { no: 'PV-402', date: dateDaysAgo(12), amount: '3600', units: '20', document: null },
  ].map((invoice, i) => ({ id: String(i + 1), action: 'Renewal', product: 'M2M 1 Year', ...invoice }));

  web.get('/sensorise/getSensoriseInvoiceDetail', ({ headers }) =>
    invoices.map((invoice): ProviderInvoice => {
      const used = payments.filter(({ invoiceNo }) => invoiceNo === invoice.no).length;
      return {
        headerid: Number(invoice.id),
        invoiceno: invoice.no,
        invoicedate: invoice.date,
        invoiceamount: invoice.amount,
        actionname: invoice.action,
        productname: invoice.product,
        noofunits: invoice.units,
        usedunits: String(used),
        balanceunits: String(Number(invoice.units) - used),
        uploaddocument: documentUrl(invoice.document, headers),
      };
    }),
  );
  type SentInvoice = Record<Exclude<keyof ProviderInvoice, 'usedunits' | 'balanceunits' | 'uploaddocument'>, string>;
  web.post<{ invoicedocument: File; data: SentInvoice }>('/sensorise/saveSensoriseInvoiceDetails', ({ body }) => {
    const { headerid, invoiceno: no, invoicedate: date, invoiceamount: amount, noofunits: units } = body.data;
    const held = invoices.find(({ id }) => id === headerid);
    if (invoices.some(invoice => invoice !== held && invoice.no === no))
      return { message: 'Sensorise Invoice Not Saved Successfully' };
    const document = storeDocument(world, body.invoicedocument, held?.document);
    const invoice = { no, date, amount, units, action: body.data.actionname, product: body.data.productname, document };
    if (held) Object.assign(held, invoice);
    else invoices.push({ id: String(invoices.length + 1), ...invoice });
    return { message: 'Sensorise Invoice Saved Successfully' };
  });

  web.post<'quantity' | 'actionname' | 'productname'>('/sensorise/saveSensoriseBillsApproved', ({ query, body }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    if (world.providerBills.some(({ billNo }) => billNo === query.billno))
      return { message: 'Sensorise Invoice Not Saved Successfully' };
    world.providerBills.push({
      id: String(world.providerBills.length + 1),
      billNo: query.billno,
      date: query.billdate,
      action: body.actionname,
      product: body.productname,
      units: body.quantity,
      status: 'Pending',
    });
    return { message: 'Sensorise Invoice Saved Successfully' };
  });

  web.get('/sensorise/getSensoriseRSUPayment', () =>
    payments.map((payment): DevicePayment => {
      const device = world.devices.findBy('iccidNo', payment.iccidNo);
      const sim = world.sim(payment.iccidNo);
      return {
        vltdsno: device?.vltdNo ?? '',
        iccidno1: payment.iccidNo,
        sim1: sim?.simNo1 ?? '',
        sim2: sim?.simNo2 ?? '',
        imei: device?.imeiNo ?? '',
        dealerid: device?.dealerId ?? '',
        srno: payment.srNo,
        utrno: payment.utrNo,
        invoiceno: payment.invoiceNo,
        requestdate: payment.date,
        amount: payment.amount,
        action: payment.action,
        product: payment.product,
      };
    }),
  );
  web.post<SheetPayment[]>('/sensorise/saveSensoriseRSUPayment', ({ query, body }) => {
    if (!query.srno || !body.length) return { message: 'Record Not Saved' };
    if (payments.some(({ srNo }) => srNo === query.srno)) return { message: 'SR No Already Exists' };
    for (const row of body)
      payments.push({
        srNo: query.srno,
        iccidNo: String(row.IccID ?? ''),
        utrNo: String(row.UTR_No ?? ''),
        invoiceNo: String(row.Invoice_No ?? ''),
        date: String(row.Request_DATE ?? ''),
        amount: row.Price,
        action: String(row.Action ?? ''),
        product: String(row.PRODUCT_NAME ?? ''),
      });
    return { message: 'Record Saved Successfully' };
  });
  web.delete('/sensorise/deleteSensoriseRSUPayment', ({ query }) => {
    const kept = payments.filter(({ srNo }) => srNo !== query.srno);
    if (kept.length === payments.length) return { message: 'No Record Found' };
    payments.splice(0, payments.length, ...kept);
    return { message: 'Record Deleted Successfully' };
  });

  type Advance = Record<'id' | 'utrdate' | 'utrno' | 'totalamount' | 'utrremarks' | 'utrpurpose', string>;
  const advances = Object.values(purposes).map((utrpurpose, i): Advance => ({
    id: String(i + 1),
    utrdate: dateDaysAgo(30 - i),
    utrno: `UTR${5001 + i}`,
    totalamount: '20000',
    utrremarks: i ? 'First advance' : '',
    utrpurpose,
  }));
  const advancesFor = (purpose: string) =>
    advances
      .filter(({ utrpurpose }) => utrpurpose === purpose)
      .map((advance): AdvancePayment => {
        const used = sum(payments.filter(({ utrNo }) => utrNo === advance.utrno).map(({ amount }) => amount));
        return {
          ...advance,
          id: Number(advance.id),
          amountused: String(used),
          balanceamount: String(Number(advance.totalamount) - used),
        };
      });
  web.get('/sensorise/getSensoriseAdvanceBalanceAmount', ({ query }) => ({
    balanceamount: sum(advancesFor(query.purpose).map(({ balanceamount }) => balanceamount)),
  }));
  web.get('/sensorise/getSensoriseAdvancePaymentDetailsByPurpose', ({ query }) => advancesFor(query.purpose));
  web.post<keyof Advance>('/sensorise/saveSensoriseAdvancePaymentDetails', ({ body }) => {
    const { id, utrdate, utrno, totalamount, utrremarks, utrpurpose } = body;
    const held = advances.find(each => each.id === id);
    if (advances.some(each => each !== held && each.utrno === utrno)) return { message: 'UTR No Already Exists' };
    const advance = { utrdate, utrno, totalamount, utrremarks, utrpurpose };
    if (held) Object.assign(held, advance);
    else advances.push({ id: String(advances.length + 1), ...advance });
    return { message: held ? 'Updated Successfully' : 'Saved Successfully' };
  });
}
