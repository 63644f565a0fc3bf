import type { SavedInvoice } from '@app/delar-application/shared/invoice-payments/dealer-invoices';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import { maker } from './dealers.ts';
import { linkTo } from './documents.ts';
import type { Invoice, Payment, Service, ServiceKind, World } from '../world.ts';

/** What services cost, unless something else was agreed. */
export const products: { kind: ServiceKind; validity: string; purchaserate: string; rate: string }[] = [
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
export const paid = (payments: Payment[]) => sum(payments.map(({ amount }) => amount));

/** What may not be paid: nothing, less, or more than is open. */
export const isWrong = (amount: string, invoice: { amount: string; payments: Payment[] }) =>
  !(Number(amount) > 0 && Number(amount) + paid(invoice.payments) <= Number(invoice.amount));

/** Nobody can owe less than he has paid. */
export const isPaid = ({ payments }: { payments: Payment[] }, amount: string) => Number(amount) < paid(payments);
export const alreadyPaid = { message: 'Invoice Already Paid' };

export const listed = (invoice: Invoice, headers: Record<string, string>): SavedInvoice => ({
  headerid: Number(invoice.id),
  dealerid: invoice.dealerId,
  invoiceno: invoice.no,
  invoicedate: invoice.date,
  invoiceamount: invoice.amount,
  noofunits: invoice.units,
  totalamountreceived: String(paid(invoice.payments)),
  balanceamount: String(Number(invoice.amount) - paid(invoice.payments)),
  uploadinvoice: linkTo(invoice.document, headers),
});

/** What a device is billed for waits nowhere else, and has no invoice yet. */
export const isFree = ({ invoiceNo, approval }: Service) => !invoiceNo && approval?.status !== 'Pending';

/** The services that the lines of an invoice are for, each of them once; the first line without one is `missing`. */
export function servicesFor(
  world: World,
  lines: readonly { imei?: string; renewalno?: number | string }[],
  isMeant: (service: Service, at: number) => boolean,
) {
  const services = new Set<Service>();
  for (const [at, { imei, renewalno }] of lines.entries()) {
    const fitting = world.services.of('imeiNo', imei).filter(service => !services.has(service) && isMeant(service, at));
    const service = fitting.find(({ stage }) => String(stage) === String(renewalno)) ?? fitting.at(-1);
    if (!service) return { services: [...services], missing: imei };
    services.add(service);
  }
  return { services: [...services] };
}

/** Whoever is taken off an invoice can be billed again. */
export function release(world: World, service: Service) {
  world.services.change(service, { invoiceNo: undefined });
  service.approval = undefined;
  service.line = undefined;
}

/** Only the maker's login opens the accounts. */
export const isAccountant = (world: World, user: string, password: string) =>
  user === maker && world.dealerById(maker)!.password === password;

export const amountOf = (lines: SentLine[]) =>
  String(sum(lines.map(({ rate, noofunits }) => (rate ?? 0) * (noofunits ?? 1))));

export const notKnown = { message: 'Invalid User Id or Password' };
export const invoiceSaved = { message: 'Invoice Details Saved Successfully' };
