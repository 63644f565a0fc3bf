import type { SavedInvoice } from '@app/delar-application/shared/invoice-payments/dealer-invoices';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import type { DeviceService, Invoice, Payment, ServiceKind, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { buildDocumentUrl } from './documents.ts';

/** Standard prices for services. Individual dealers may have agreed on other prices. */
export const serviceProducts: { kind: ServiceKind; validity: string; purchaserate: string; rate: string }[] = [
  { kind: 'renewal', validity: '1 Year', purchaserate: '610', rate: '850' },
  { kind: 'renewal', validity: '2 Year', purchaserate: '1180.50', rate: '1640' },
  { kind: 'renewal', validity: '3 Year', purchaserate: '1700', rate: '2400' },
  { kind: 'topup', validity: '1 Month', purchaserate: '72.90', rate: '120' },
  { kind: 'topup', validity: '3 Month', purchaserate: '210', rate: '340' },
  { kind: 'extendoneyear', validity: '1 Year', purchaserate: '520', rate: '700' },
  { kind: 'certificate', validity: '1 Year', purchaserate: '12.90', rate: '250' },
  { kind: 'certificate', validity: '2 Year', purchaserate: '25.80', rate: '450' },
  { kind: 'certificate', validity: '3 Year', purchaserate: '38.70', rate: '600' },
];

/** Adds up numbers, including numeric strings. */
export const sum = (values: unknown[]) => values.reduce<number>((total, value) => total + Number(value), 0);
export const sumPayments = (payments: Payment[]) => sum(payments.map(({ amount }) => amount));

/** Returns the total of all lines. Lines without `noofunits` count as one unit. */
export const sumInvoiceLines = (lines: SentLine[]) =>
  String(sum(lines.map(({ rate, noofunits }) => (rate ?? 0) * (noofunits ?? 1))));

interface PayableInvoice {
  amount: string;
  payments: Payment[];
}

/** Whether to reject a payment, because it isn't a positive amount or exceeds the outstanding balance. */
export function isInvalidPayment(enteredAmount: string, invoice: PayableInvoice) {
  const amount = Number(enteredAmount);
  const isValid = amount > 0 && amount + sumPayments(invoice.payments) <= Number(invoice.amount);
  return !isValid;
}

/** Whether more than `amount` has already been paid. If so, the invoice can't be reduced to that amount. */
export const hasPaymentsAbove = ({ payments }: Pick<PayableInvoice, 'payments'>, amount: string) =>
  sumPayments(payments) > Number(amount);

export const alreadyPaidMessage = { message: 'Invoice Already Paid' };
export const invalidLoginMessage = { message: 'Invalid User Id or Password' };
export const invoiceSavedMessage = { message: 'Invoice Details Saved Successfully' };

export const toSavedInvoice = (invoice: Invoice, headers: Record<string, string>): SavedInvoice => ({
  headerid: Number(invoice.id),
  dealerid: invoice.dealerId,
  invoiceno: invoice.invoiceNo,
  invoicedate: invoice.date,
  invoiceamount: invoice.amount,
  noofunits: invoice.units,
  totalamountreceived: String(sumPayments(invoice.payments)),
  balanceamount: String(Number(invoice.amount) - sumPayments(invoice.payments)),
  uploadinvoice: buildDocumentUrl(invoice.documentPath, headers),
});

/**
 * Whether a service can go on a new invoice. It can't if it has already been invoiced, or if it's on an approved
 * invoice that hasn't been created yet (status "Pending").
 */
export const canBeInvoiced = ({ invoiceNo, approval }: DeviceService) => !invoiceNo && approval?.status !== 'Pending';

/**
 * Finds the service that each invoice line refers to. Some lines only contain the device and the renewal number, so
 * `isCandidate` decides which services to consider. Stops at the first line without a match and returns
 * `unmatchedDevice` for the error message: the line's IMEI, or a placeholder if it has none.
 */
export function findServicesForLines<Line extends { imei?: string; renewalno?: number | string }>(
  world: World,
  lines: readonly Line[],
  isCandidate: (service: DeviceService, line: Line) => boolean,
) {
  const services = new Set<DeviceService>();
  for (const line of lines) {
    const { imei, renewalno } = line;
    const candidates = world.deviceServices
      .filterBy('imeiNo', imei)
      .filter(service => !services.has(service) && isCandidate(service, line));
    const renewal = candidates.find(({ stage }) => String(stage) === String(renewalno));
    // Only renewal lines have a renewal number. For other lines, or if no renewal matches, use the newest service.
    const newestCandidate = candidates.at(-1);
    const service = renewal ?? newestCandidate;
    if (!service) return { services: [...services], unmatchedDevice: imei || 'a line without IMEI' };
    services.add(service);
  }
  return { services: [...services] };
}

/** Removes a service from its invoice, so that it can be invoiced again. */
export function removeFromInvoice(world: World, service: DeviceService) {
  world.deviceServices.update(service, { invoiceNo: undefined });
  service.approval = undefined;
  service.invoiceLine = undefined;
}

/** Checks a login for the accounting service, where only the manufacturer has an account. */
export const isAccountsLogin = (world: World, userId: string, password: string) =>
  userId === manufacturerId && world.dealerById(manufacturerId)!.password === password;
