import type { SavedInvoice } from '@app/delar-application/shared/invoice-payments/dealer-invoices';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import { manufacturerId } from './dealers.ts';
import { documentUrl } from './documents.ts';
import type { Invoice, Payment, DeviceService, ServiceKind, World } from '../world.ts';

/** What services cost, unless something else was agreed. */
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

export const sum = (values: unknown[]) => values.reduce<number>((total, value) => total + Number(value), 0);
export const sumPayments = (payments: Payment[]) => sum(payments.map(({ amount }) => amount));

/** What may not be paid: nothing, less, or more than is open. */
export const isInvalidPayment = (amount: string, invoice: { amount: string; payments: Payment[] }) =>
  !(Number(amount) > 0 && Number(amount) + sumPayments(invoice.payments) <= Number(invoice.amount));

/** Nobody can owe less than he has paid. */
export const isLessThanPaid = ({ payments }: { payments: Payment[] }, amount: string) => Number(amount) < sumPayments(payments);
export const alreadyPaidMessage = { message: 'Invoice Already Paid' };

export const toSavedInvoice = (invoice: Invoice, headers: Record<string, string>): SavedInvoice => ({
  headerid: Number(invoice.id),
  dealerid: invoice.dealerId,
  invoiceno: invoice.invoiceNo,
  invoicedate: invoice.date,
  invoiceamount: invoice.amount,
  noofunits: invoice.units,
  totalamountreceived: String(sumPayments(invoice.payments)),
  balanceamount: String(Number(invoice.amount) - sumPayments(invoice.payments)),
  uploadinvoice: documentUrl(invoice.documentPath, headers),
});

/** What a device is billed for waits nowhere else, and has no invoice yet. */
export const canBeInvoiced = ({ invoiceNo, approval }: DeviceService) => !invoiceNo && approval?.status !== 'Pending';

/** The services that the lines of an invoice are for, each of them once; the first line without one is `missing`. */
export function findServicesForLines(
  world: World,
  lines: readonly { imei?: string; renewalno?: number | string }[],
  isMeant: (service: DeviceService, at: number) => boolean,
) {
  const services = new Set<DeviceService>();
  for (const [at, { imei, renewalno }] of lines.entries()) {
    const fitting = world.deviceServices.filterBy('imeiNo', imei).filter(service => !services.has(service) && isMeant(service, at));
    const service = fitting.find(({ stage }) => String(stage) === String(renewalno)) ?? fitting.at(-1);
    if (!service) return { services: [...services], missing: imei };
    services.add(service);
  }
  return { services: [...services] };
}

/** Whoever is taken off an invoice can be billed again. */
export function removeFromInvoice(world: World, service: DeviceService) {
  world.deviceServices.update(service, { invoiceNo: undefined });
  service.approval = undefined;
  service.invoiceLine = undefined;
}

/** Only the maker's login opens the accounts. */
export const isAccountsLogin = (world: World, user: string, password: string) =>
  user === manufacturerId && world.dealerById(manufacturerId)!.password === password;

export const sumInvoiceLines = (lines: SentLine[]) =>
  String(sum(lines.map(({ rate, noofunits }) => (rate ?? 0) * (noofunits ?? 1))));

export const invalidLoginMessage = { message: 'Invalid User Id or Password' };
export const invoiceSavedMessage = { message: 'Invoice Details Saved Successfully' };
