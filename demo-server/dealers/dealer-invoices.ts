import type { InvoiceBalance, SavedInvoice } from '@app/delar-application/shared/invoice-payments/dealer-invoices';
import type { ReceivedPayment } from '@app/delar-application/shared/invoice-payments/view-details.component';
import type { InvoicedImei } from '@app/delar-application/shared/invoice/invoice-kinds';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { storeDocument } from '../world/documents.ts';
import { alreadyPaidMessage, canBeInvoiced, isLessThanPaid, isInvalidPayment, toSavedInvoice, sumPayments, removeFromInvoice, findServicesForLines, sum } from '../world/invoices.ts';
import { addServiceInvoice } from '../world/services.ts';
import type { Invoice, ServiceInvoice, ServiceKind, World } from '../world.ts';

const services = [
  {
    kind: 'renewal',
    key: 'Renewal',
    word: 'Renewal',
    list: openPaths.renewalInvoices,
    remove: 'removeRenewalInvoiceIMEI',
  },
  { kind: 'topup', key: 'Topup', word: 'Topup', list: openPaths.topupInvoices, remove: 'removeTopupInvoiceimei' },
  {
    kind: 'extendoneyear',
    key: 'ExtendOneYear',
    word: 'Extend One Year',
    list: openPaths.extensionInvoices,
    remove: 'removeExtendOneYearInvoiceimei',
  },
  {
    kind: 'certificate',
    key: 'Certificate',
    word: 'Certificate',
    list: openPaths.certificateInvoices,
    remove: 'removeCertificateInvoiceimei',
  },
] as const;

/** The invoices that dealers got for devices and services, and what they have paid for them. */
export function dealerInvoices(routes: Routes, world: World) {
  receipts(routes, () => world.salesInvoices, 'Sales', 'Sales');
  for (const { kind, key, word, list, remove } of services) {
    const invoices = () => world.serviceInvoices.filterBy('kind', kind);
    receipts(routes, invoices, key, word, invoice => ({ imei: devicesOf(world, invoice) }));
    register(routes, world, kind, key, word);

    routes.web.get(list, ({ headers }) =>
      invoices().map((invoice, i): SavedInvoice => ({
        ...toSavedInvoice(invoice, headers),
        // Those of certificates stand under one key or the other.
        [kind === 'certificate' && i % 2 ? 'imei' : 'imeinos']: devicesOf(world, invoice),
      })),
    );
    routes.web.get(`/esim/${remove}`, ({ query }) => takeOff(world, query.invoiceno, query.imeino));
  }
}

const devicesOf = (world: World, { invoiceNo, kind }: ServiceInvoice) =>
  JSON.stringify(
    world.deviceServices.filterBy('invoiceNo', invoiceNo).map(({ imeiNo: imei, stage, invoiceLine }) => ({
      imei,
      ...(kind === 'renewal' && { renewalno: invoiceLine?.renewalno ?? String(stage) }),
    })),
  );

function receipts<I extends Invoice>(
  { web }: Routes,
  invoices: () => readonly I[],
  key: string,
  word: string,
  more: (invoice: I) => Partial<InvoiceBalance> = () => ({}),
) {
  const invoiceOf = (headerid: string) => invoices().find(({ id }) => id === headerid);

  web.get(`/esim/getSingle${key}EsimInvoice`, ({ query }): InvoiceBalance | null => {
    const invoice = invoiceOf(query.headerid);
    if (!invoice) return null;
    const supplied = sum(invoice.payments.map(({ units }) => units));
    return {
      dealerid: invoice.dealerId,
      invoiceno: invoice.invoiceNo,
      invoiceamount: invoice.amount,
      totalamountreceived: String(sumPayments(invoice.payments)),
      balanceamount: String(Number(invoice.amount) - sumPayments(invoice.payments)),
      noofunits: invoice.units,
      totalsuppliedunits: String(supplied),
      balanceunits: String(Number(invoice.units) - supplied),
      ...more(invoice),
    };
  });
  web.get(`/esim/get${key}InvoiceDetails`, ({ query }) =>
    (invoices().find(({ invoiceNo }) => invoiceNo === query.invoiceno)?.payments ?? []).map(
      ({ date, amount, createdBy }): ReceivedPayment => ({
        invoiceno: query.invoiceno,
        receiveddate: date,
        receivedamount: amount,
        createdby: createdBy,
      }),
    ),
  );
  web.post<'createdby' | 'headerid' | 'receiveddate' | 'receivedamount' | 'suppliedunits'>(
    `/esim/saveEsim${key}InvoiceDetails`,
    ({ body }) => {
      const invoice = invoiceOf(body.headerid);
      if (!invoice) return { message: `${word} Invoice Detail Not Saved Successfully` };
      if (isInvalidPayment(body.receivedamount, invoice)) return { message: 'Invalid Amount' };
      const { receivedamount: amount, receiveddate: date, suppliedunits: units = '', createdby: createdBy } = body;
      invoice.payments.push({ date, amount, units, createdBy });
      return { message: `${word} Invoice Detail Saved Successfully` };
    },
  );
}

type Sent = Omit<SavedInvoice, 'headerid' | 'imeinos'> & { headerid: string; imeinos: InvoicedImei[] };

/** Records an invoice that was made elsewhere. */
function register({ web }: Routes, world: World, kind: ServiceKind, key: string, word: string) {
  web.post<{ InvoiceDocument: File; data: Sent }>(`/esim/saveEsim${key}InvoiceHeader`, ({ body }) => {
    const { dealerid: dealerId, invoiceno: invoiceNo, invoicedate, invoiceamount, noofunits: units, imeinos } = body.data;
    if (world.serviceInvoices.findBy('invoiceNo', invoiceNo)) return { message: `Invoice No ${invoiceNo} Already Exists` };
    if (!dealerId || !invoiceNo) return { message: `${word} Invoice Not Saved Successfully` };
    const { services, missing } = findServicesForLines(
      world,
      imeinos,
      service => service.request.kind === kind && canBeInvoiced(service),
    );
    if (missing) return { message: `Nothing to invoice for ${missing}` };
    const documentPath = storeDocument(world, body.InvoiceDocument);
    addServiceInvoice(world, { kind, dealerId }, services, invoiceamount, invoicedate, { invoiceNo, units, documentPath });
    services.forEach((service, i) => (service.invoiceLine = imeinos[i]));
    return { message: `${word} Invoice Saved Successfully` };
  });
}

function takeOff(world: World, invoiceNo: string, imei: string) {
  const invoice = world.serviceInvoices.findBy('invoiceNo', invoiceNo);
  const service = world.deviceServices.filterBy('invoiceNo', invoiceNo).find(({ imeiNo }) => imeiNo === imei);
  if (!invoice || !service) return { message: `${imei} is not in ${invoiceNo}` };
  const rest = String(Number(invoice.amount) - Number(invoice.amount) / Number(invoice.units));
  if (isLessThanPaid(invoice, rest)) return alreadyPaidMessage;
  removeFromInvoice(world, service);
  Object.assign(invoice, { amount: rest, units: String(Number(invoice.units) - 1) });
  return { message: 'IMEI Removed Successfully' };
}
