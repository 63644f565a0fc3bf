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
import { buildDocumentUrl, storeDocument } from '../world/documents.ts';
import { isAccountsLogin, invalidLoginMessage, sum } from '../world/invoices.ts';
import type { World } from '../world.ts';

/** A record as submitted by a form, where every field is a string. */
type AsStrings<T> = Record<keyof T, string>;

/** A payment to the provider for a single SIM card. */
interface CardPayment {
  /** Number of the provider's service request (SR). */
  srNo: string;
  iccidNo: string;
  /** The bank's reference number for the transfer, which may be an advance payment. */
  utrNo: string;
  invoiceNo: string;
  date: string;
  amount: string;
  action: string;
  product: string;
}

/** Adds the routes for the provider Sensorise's products, invoices, bills and payments. */
export function providerBilling(routes: Routes, world: World) {
  const payments: CardPayment[] = [];
  addProductRoutes(routes);
  addInvoiceRoutes(routes, world, payments);
  addBillRoute(routes, world);
  addPaymentRoutes(routes, world, payments);
  addAdvancePaymentRoutes(routes, payments);
}

function addProductRoutes({ web }: Routes) {
  const products: AsStrings<ProviderProduct>[] = [];
  const addProduct = (product: Omit<AsStrings<ProviderProduct>, 'id' | 'createddate'>) =>
    products.push({ ...product, id: String(products.length + 1), createddate: today() });
  addProduct({
    actionname: 'Renewal',
    productname: 'M2M 1 Year',
    price: '180',
    latefees: '20',
    createdby: manufacturerId,
  });
  addProduct({
    actionname: 'Renewal',
    productname: 'M2M 2 Year',
    price: '340',
    latefees: '0',
    createdby: manufacturerId,
  });
  addProduct({
    actionname: 'Activation',
    productname: 'M2M 1 Year',
    price: '210',
    latefees: '',
    createdby: manufacturerId,
  });
  const listProducts = () => products.map((product): ProviderProduct => ({ ...product, id: Number(product.id) }));

  web.get('/sensorise/getSensoriseProductDetail', listProducts);
  web.get('/sensorise/getSensoriseProductDetails', ({ query }) =>
    listProducts().filter(({ actionname }) => actionname === query.actionname),
  );
  web.get('/sensorise/getSensoriseProducts', (): AccountingItem[] => [
    { itemname: 'eSIM renewal 1 year', purchaserate: 175.5 },
    { itemname: 'eSIM renewal 2 years', purchaserate: 330 },
  ]);
  web.get('/sensorise/getSensoriseActionDetails', () => {
    const actionNames = new Set([...products.map(({ actionname }) => actionname), 'Suspension']);
    return [...actionNames].map(actionname => ({ actionname }));
  });

  /** Updates the product with the given ID, or adds a new one if there's no match. */
  web.post<Exclude<keyof ProviderProduct, 'createddate'>>('/sensorise/saveSensoriseProductDetails', ({ body }) => {
    const { id, ...product } = body;
    const productWithSameName = products.find(
      ({ actionname, productname }) => actionname === product.actionname && productname === product.productname,
    );
    if (productWithSameName && productWithSameName.id !== id) return { message: 'Product Already Exists' };
    const existingProduct = products.find(product => product.id === id);
    if (existingProduct) Object.assign(existingProduct, product);
    else addProduct(product);
    return { message: 'Sensorise Product Saved Successfully' };
  });
}

interface InvoiceForm {
  invoicedocument: File;
  data: Omit<AsStrings<ProviderInvoice>, 'usedunits' | 'balanceunits' | 'uploaddocument'>;
}

function addInvoiceRoutes({ web }: Routes, world: World, payments: CardPayment[]) {
  const renewals = { action: 'Renewal', product: 'M2M 1 Year' };
  const scan = storeDocument(world, new File(['PV-401'], 'PV-401.txt'));
  const invoices = [
    { id: '1', no: 'PV-401', date: dateDaysAgo(40), amount: '1800', units: '10', document: scan, ...renewals },
    { id: '2', no: 'PV-402', date: dateDaysAgo(12), amount: '3600', units: '20', document: null, ...renewals },
  ];

  web.get('/sensorise/getSensoriseInvoiceDetail', ({ headers }) =>
    invoices.map((invoice): ProviderInvoice => {
      // Each payment for a SIM card uses up one unit of the invoice it refers to.
      const usedUnits = payments.filter(({ invoiceNo }) => invoiceNo === invoice.no).length;
      return {
        headerid: Number(invoice.id),
        invoiceno: invoice.no,
        invoicedate: invoice.date,
        invoiceamount: invoice.amount,
        actionname: invoice.action,
        productname: invoice.product,
        noofunits: invoice.units,
        usedunits: String(usedUnits),
        balanceunits: String(Number(invoice.units) - usedUnits),
        uploaddocument: buildDocumentUrl(invoice.document, headers),
      };
    }),
  );

  /** Updates the invoice with the given ID, or adds a new one if there's no match. */
  web.post<InvoiceForm>('/sensorise/saveSensoriseInvoiceDetails', ({ body: { data, invoicedocument } }) => {
    const existingInvoice = invoices.find(({ id }) => id === data.headerid);
    const isNumberTaken = invoices.some(invoice => invoice !== existingInvoice && invoice.no === data.invoiceno);
    if (isNumberTaken) return { message: 'Sensorise Invoice Not Saved Successfully' };
    const invoice = {
      no: data.invoiceno,
      date: data.invoicedate,
      amount: data.invoiceamount,
      units: data.noofunits,
      action: data.actionname,
      product: data.productname,
      document: storeDocument(world, invoicedocument, existingInvoice?.document),
    };
    if (existingInvoice) Object.assign(existingInvoice, invoice);
    else invoices.push({ id: String(invoices.length + 1), ...invoice });
    return { message: 'Sensorise Invoice Saved Successfully' };
  });
}

/** Adds the route for approving a provider's bill. `pendingBills` then lists it. */
function addBillRoute({ web }: Routes, world: World) {
  web.post<'quantity' | 'actionname' | 'productname'>('/sensorise/saveSensoriseBillsApproved', ({ query, body }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const isNumberTaken = world.providerBills.some(({ billNo }) => billNo === query.billno);
    if (isNumberTaken) return { message: 'Sensorise Invoice Not Saved Successfully' };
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
}

/**
 * Adds the routes for payments to the provider. The back office uploads them as one spreadsheet per service request
 * (SR).
 */
function addPaymentRoutes({ web }: Routes, world: World, payments: CardPayment[]) {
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
    for (const row of body) {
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
    }
    return { message: 'Record Saved Successfully' };
  });

  web.delete('/sensorise/deleteSensoriseRSUPayment', ({ query }) => {
    const remainingPayments = payments.filter(({ srNo }) => srNo !== query.srno);
    if (remainingPayments.length === payments.length) return { message: 'No Record Found' };
    payments.splice(0, payments.length, ...remainingPayments);
    return { message: 'Record Deleted Successfully' };
  });
}

function addAdvancePaymentRoutes({ web }: Routes, payments: CardPayment[]) {
  const advances = [
    {
      id: '1',
      utrdate: dateDaysAgo(30),
      utrno: 'UTR5001',
      totalamount: '20000',
      utrremarks: '',
      utrpurpose: purposes['New cards'],
    },
    {
      id: '2',
      utrdate: dateDaysAgo(29),
      utrno: 'UTR5002',
      totalamount: '20000',
      utrremarks: 'First advance',
      utrpurpose: purposes.Renewals,
    },
  ];
  const listAdvances = (purpose: string) =>
    advances
      .filter(({ utrpurpose }) => utrpurpose === purpose)
      .map((advance): AdvancePayment => {
        // Payments for SIM cards are deducted from the advance payment with the same UTR number.
        const paymentsFromAdvance = payments.filter(({ utrNo }) => utrNo === advance.utrno);
        const usedAmount = sum(paymentsFromAdvance.map(({ amount }) => amount));
        return {
          ...advance,
          id: Number(advance.id),
          amountused: String(usedAmount),
          balanceamount: String(Number(advance.totalamount) - usedAmount),
        };
      });

  web.get('/sensorise/getSensoriseAdvancePaymentDetailsByPurpose', ({ query }) => listAdvances(query.purpose));
  web.get('/sensorise/getSensoriseAdvanceBalanceAmount', ({ query }) => ({
    balanceamount: sum(listAdvances(query.purpose).map(({ balanceamount }) => balanceamount)),
  }));

  /** Updates the advance payment with the given ID, or adds a new one if there's no match. */
  web.post<keyof (typeof advances)[number]>('/sensorise/saveSensoriseAdvancePaymentDetails', ({ body }) => {
    const { id, utrdate, utrno, totalamount, utrremarks, utrpurpose } = body;
    const existingAdvance = advances.find(advance => advance.id === id);
    const isUtrNoTaken = advances.some(advance => advance !== existingAdvance && advance.utrno === utrno);
    if (isUtrNoTaken) return { message: 'UTR No Already Exists' };
    const advance = { utrdate, utrno, totalamount, utrremarks, utrpurpose };
    if (existingAdvance) {
      Object.assign(existingAdvance, advance);
      return { message: 'Updated Successfully' };
    }
    advances.push({ id: String(advances.length + 1), ...advance });
    return { message: 'Saved Successfully' };
  });
}
