/*
 * Registers web endpoints that list, create and correct service invoices, and that read and record
 * payments on those and on sales invoices. A table of service kinds supplies paths and labels, so
 * the same handlers are registered once per kind. Handlers search the shared `World` on each
 * request, so a saved payment shows up in the next balance query. The devices on an invoice are
 * found through the device services that carry its number, which is why invoice numbers have to be
 * unique across the kinds.
 */
import type { InvoiceBalance, SavedInvoice } from '@app/delar-application/shared/invoice-payments/dealer-invoices';
import type { ReceivedPayment } from '@app/delar-application/shared/invoice-payments/view-details.component';
import type { InvoicedImei } from '@app/delar-application/shared/invoice/invoice-kinds';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { storeDocument } from '../world/documents.ts';
import {
  alreadyPaidMessage,
  canBeInvoiced,
  hasPaymentsAbove,
  isInvalidPayment,
  toSavedInvoice,
  sumPayments,
  removeFromInvoice,
  findServicesForLines,
  sum,
} from '../world/invoices.ts';
import { addServiceInvoice } from '../world/services.ts';
import type { Invoice, ServiceInvoice, ServiceKind, World } from '../world.ts';

/** What a kind of invoice is called: `pathPart` in URLs, and `label` in messages. */
interface InvoiceNames {
  pathPart: string;
  label: string;
}

interface ServiceInvoiceKind extends InvoiceNames {
  kind: ServiceKind;
  listPath: string;
  /**
   * Written out for each kind because the path ends in `IMEI` for renewals but in `imei` for the
   * others, so `pathPart` alone can't produce it.
   */
  removalPath: string;
}

const serviceInvoiceKinds: ServiceInvoiceKind[] = [
  {
    kind: 'renewal',
    pathPart: 'Renewal',
    label: 'Renewal',
    listPath: serverPaths.renewalInvoices,
    removalPath: '/esim/removeRenewalInvoiceIMEI',
  },
  {
    kind: 'topup',
    pathPart: 'Topup',
    label: 'Topup',
    listPath: serverPaths.topupInvoices,
    removalPath: '/esim/removeTopupInvoiceimei',
  },
  {
    kind: 'extendoneyear',
    pathPart: 'ExtendOneYear',
    label: 'Extend One Year',
    listPath: serverPaths.extensionInvoices,
    removalPath: '/esim/removeExtendOneYearInvoiceimei',
  },
  {
    kind: 'certificate',
    pathPart: 'Certificate',
    label: 'Certificate',
    listPath: serverPaths.certificateInvoices,
    removalPath: '/esim/removeCertificateInvoiceimei',
  },
];

/** Adds endpoints for service invoices to dealers, and for the payments on both service and sales invoices. */
export function dealerInvoices(routes: Routes, world: World) {
  // Sales invoices pass no device formatter, so `imei` is undefined in their balance.
  addPaymentRoutes(routes, { pathPart: 'Sales', label: 'Sales' }, () => world.salesInvoices);
  for (const invoiceKind of serviceInvoiceKinds) {
    // A function rather than a fixed list, so that each request filters again and sees invoices
    // added after the routes were registered.
    const listInvoices = () => world.serviceInvoices.filterBy('kind', invoiceKind.kind);
    addPaymentRoutes(routes, invoiceKind, listInvoices, invoice => formatDevices(world, invoice));
    addServiceInvoiceRoutes(routes, world, invoiceKind);
  }
}

function addPaymentRoutes<I extends Invoice>(
  { web }: Routes,
  { pathPart, label }: InvoiceNames,
  listInvoices: () => readonly I[],
  formatInvoicedDevices?: (invoice: I) => string,
) {
  const findInvoice = (headerId: string) => listInvoices().find(({ id }) => id === headerId);

  // Unlike the details route below, this one looks the invoice up by its header id and answers
  // null if there is none.
  web.get(`/esim/getSingle${pathPart}EsimInvoice`, ({ query }): InvoiceBalance | null => {
    const invoice = findInvoice(query.headerid);
    if (!invoice) return null;
    // Totals are worked out from the payments on each request and not stored. If the payments on
    // an invoice of '1200' add up to 500, the balance is '700'. The units are handled the same
    // way.
    const receivedAmount = sumPayments(invoice.payments);
    const suppliedUnits = sum(invoice.payments.map(({ units }) => units));
    return {
      dealerid: invoice.dealerId,
      invoiceno: invoice.invoiceNo,
      invoiceamount: invoice.amount,
      totalamountreceived: String(receivedAmount),
      balanceamount: String(Number(invoice.amount) - receivedAmount),
      noofunits: invoice.units,
      totalsuppliedunits: String(suppliedUnits),
      balanceunits: String(Number(invoice.units) - suppliedUnits),
      imei: formatInvoicedDevices?.(invoice),
    };
  });

  web.get(`/esim/get${pathPart}InvoiceDetails`, ({ query }) => {
    // An unknown invoice number gives the same empty list as an invoice without payments.
    const invoice = listInvoices().find(({ invoiceNo }) => invoiceNo === query.invoiceno);
    if (!invoice) return [];
    return invoice.payments.map(({ date, amount, createdBy }): ReceivedPayment => ({
      invoiceno: invoice.invoiceNo,
      receiveddate: date,
      receivedamount: amount,
      createdby: createdBy,
    }));
  });

  web.post<'createdby' | 'headerid' | 'receiveddate' | 'receivedamount' | 'suppliedunits'>(
    `/esim/saveEsim${pathPart}InvoiceDetails`,
    ({ body }) => {
      const invoice = findInvoice(body.headerid);
      if (!invoice) return { message: `${label} Invoice Detail Not Saved Successfully` };
      // The amount is checked before the push, so a rejected payment leaves the invoice unchanged.
      if (isInvalidPayment(body.receivedamount, invoice)) return { message: 'Invalid Amount' };
      invoice.payments.push({
        date: body.receiveddate,
        amount: body.receivedamount,
        units: body.suppliedunits ?? '',
        createdBy: body.createdby,
      });
      return { message: `${label} Invoice Detail Saved Successfully` };
    },
  );
}

/** The form for recording a service invoice that was created outside the app. */
interface InvoiceForm {
  InvoiceDocument: File;
  /**
   * The devices arrive here as an array of lines, whereas saved invoices are sent with a JSON
   * string. The order of the lines matters when they are attached to services below.
   */
  data: Omit<SavedInvoice, 'headerid' | 'imeinos'> & { headerid: string; imeinos: InvoicedImei[] };
}

function addServiceInvoiceRoutes({ web }: Routes, world: World, invoiceKind: ServiceInvoiceKind) {
  const { kind, pathPart, label, listPath, removalPath } = invoiceKind;

  web.get(listPath, ({ headers }) =>
    world.serviceInvoices.filterBy('kind', kind).map((invoice, i): SavedInvoice => {
      // Servers send the devices as `imeinos`, but for certificates sometimes as `imei`.
      const usesOtherKey = kind === 'certificate' && i % 2 === 1;
      // Counting from 0, certificate invoices at odd positions use the other key: of three, the
      // one at index 1 sends `imei`, and those at 0 and 2 send `imeinos`.
      const devicesKey = usesOtherKey ? 'imei' : 'imeinos';
      return { ...toSavedInvoice(invoice, headers), [devicesKey]: formatDevices(world, invoice) };
    }),
  );

  web.post<InvoiceForm>(`/esim/saveEsim${pathPart}InvoiceHeader`, ({ body: { data, InvoiceDocument } }) => {
    // Searches all kinds, not only this one. Devices are later looked up by invoice number alone,
    // so a number shared by two kinds would mix up their devices.
    if (world.serviceInvoices.findBy('invoiceNo', data.invoiceno)) {
      return { message: `Invoice No ${data.invoiceno} Already Exists` };
    }
    if (!data.dealerid || !data.invoiceno) return { message: `${label} Invoice Not Saved Successfully` };
    const { services, unmatchedDevice } = findServicesForLines(
      world,
      data.imeinos,
      service => service.request.kind === kind && canBeInvoiced(service),
    );
    // Nothing has been stored at this point, so one unmatched device stops the whole invoice,
    // including its document.
    if (unmatchedDevice) return { message: `Nothing to invoice for ${unmatchedDevice}` };

    addServiceInvoice(world, services, {
      kind,
      dealerId: data.dealerid,
      date: data.invoicedate,
      amount: data.invoiceamount,
      invoiceNo: data.invoiceno,
      units: data.noofunits,
      documentPath: storeDocument(world, InvoiceDocument),
    });
    // Pairs services with lines by index, so `services` must be in the same order as
    // `data.imeinos`. `formatDevices` later reads the renewal number from the attached line.
    for (const [i, service] of services.entries()) service.invoiceLine = data.imeinos[i];
    return { message: `${label} Invoice Saved Successfully` };
  });

  web.get(removalPath, ({ query }) => removeDeviceFromInvoice(world, query.imeino, query.invoiceno));
}

/** Returns the devices on an invoice as a JSON string. For renewals, this includes the renewal number. */
const formatDevices = (world: World, { invoiceNo, kind }: ServiceInvoice) =>
  JSON.stringify(
    world.deviceServices.filterBy('invoiceNo', invoiceNo).map(({ imeiNo: imei, stage, invoiceLine }) => {
      if (kind !== 'renewal') return { imei };
      // Prefers the number entered on the invoice line. A service at stage 2 without such a line
      // gives '2'.
      return { imei, renewalno: invoiceLine?.renewalno ?? String(stage) };
    }),
  );

function removeDeviceFromInvoice(world: World, imei: string, invoiceNo: string) {
  const invoice = world.serviceInvoices.findBy('invoiceNo', invoiceNo);
  const service = world.deviceServices.filterBy('invoiceNo', invoiceNo).find(({ imeiNo }) => imeiNo === imei);
  if (!invoice || !service) return { message: `${imei} is not in ${invoiceNo}` };

  // Each device counts for an equal share of the current amount. Removing one from an invoice of
  // 1000 for 4 units takes off 250, leaving 750 for 3 units, so the unit price stays the same for
  // the next removal.
  const unitPrice = Number(invoice.amount) / Number(invoice.units);
  const remainingAmount = String(Number(invoice.amount) - unitPrice);
  // Has to come before the changes below, so that a refusal leaves the device, amount and units as
  // they were.
  if (hasPaymentsAbove(invoice, remainingAmount)) return alreadyPaidMessage;
  removeFromInvoice(world, service);
  invoice.amount = remainingAmount;
  invoice.units = String(Number(invoice.units) - 1);
  return { message: 'IMEI Removed Successfully' };
}
