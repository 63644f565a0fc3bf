import type { ApprovedBill, ApprovedInvoice } from '@app/delar-application/invoicing/pending-kinds';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { dateDaysAgo } from '../dates.ts';
import {
  sumInvoiceLines,
  invoiceSavedMessage,
  isAccountsLogin,
  canBeInvoiced,
  invalidLoginMessage,
  findServicesForLines,
  sum,
} from '../world/invoices.ts';
import { addServiceInvoice } from '../world/services.ts';
import type { InvoiceApproval, ApprovalStatus, ProviderBill, ServiceKind, World } from '../world.ts';
import { invoicedKinds } from './service-invoices.ts';

/**
 * Adds the routes for approved invoices. An approval is pending until its invoice has been created or the approval has
 * been deleted. Deleted approvals can be restored.
 */
export function pendingInvoices({ web }: Routes, world: World) {
  const listApprovals = (pageName: string, status: string) =>
    world.invoiceApprovals.filterBy('pagename', pageName).filter(approval => approval.status === status);
  const findApproval = (approvalId: string) => world.invoiceApprovals.find(({ id }) => id === approvalId);

  web.get('/esim/getesimInvoiceCount', ({ query }) => ({
    pending: listApprovals(query.pagename, query.status).length,
  }));
  web.get('/esim/getesimInvoiceDetail', ({ query }) =>
    listApprovals(query.pagename, query.status).map(({ id, dealerId, date, lines }): ApprovedInvoice => ({
      approvedid: Number(id),
      dealername: dealerId,
      approveddate: date,
      noofunits: sum(lines.map(({ noofunits }) => noofunits ?? 1)),
      invoiceamount: sumInvoiceLines(lines),
    })),
  );
  web.get(serverPaths.approvedLines, ({ query }) => findApproval(query.approveid)?.lines ?? []);

  web.delete('/esim/deletePendingZohoInvoice', ({ query }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const approval = findApproval(query.approveid);
    if (approval?.status !== 'Pending') return { message: 'This Invoice Is Not Pending' };
    approval.status = 'Deleted';
    return { message: 'Pending Invoice Deleted Successfully' };
  });
  web.delete('/esim/restoredeleteZohoInvoice', ({ query }) => {
    const approval = findApproval(query.approveid);
    if (approval?.status !== 'Deleted') return { message: 'This Invoice Is Not Deleted' };
    const services = listApprovedServices(world, approval);
    if (!services.every(canBeInvoiced)) return { message: 'Its Devices Have Been Invoiced Meanwhile' };
    approval.status = 'Pending';
    for (const service of services) service.approval = approval;
    return { message: 'Deleted Invoice Restored Successfully' };
  });

  web.post<SentLine[]>(serverPaths.pendingInvoice, ({ query, body }) => {
    if (!isAccountsLogin(world, query.userid, query.password)) return invalidLoginMessage;
    const approval = findApproval(query.approveid);
    if (approval?.status !== 'Pending') return { message: 'This Invoice Is Not Pending' };
    if (!body.length) return { message: 'Nothing to invoice' };
    createInvoice(world, approval, body, query.invoicedate);
    approval.lines = body;
    approval.status = 'Close';
    return invoiceSavedMessage;
  });
}

const listApprovedServices = (world: World, { lines }: InvoiceApproval) =>
  lines.flatMap(
    ({ requestid, imei }) =>
      world.deviceServices.filterBy('requestId', requestid).find(({ imeiNo }) => imeiNo === imei) ?? [],
  );

/**
 * Creates the invoice for approved services or sold devices. `lines` may differ from the approved lines, because the
 * user can edit them first.
 */
function createInvoice(world: World, approval: InvoiceApproval, lines: SentLine[], date: string) {
  const serviceKind = invoicedKinds.find(({ pagename }) => pagename === approval.pagename)?.kind;
  if (serviceKind) createServiceInvoice(world, serviceKind, approval, lines, date);
  else createSalesInvoice(world, approval, lines, date);
}

function createServiceInvoice(
  world: World,
  kind: ServiceKind,
  approval: InvoiceApproval,
  lines: SentLine[],
  date: string,
) {
  const { services } = findServicesForLines(world, lines, service => service.approval === approval);
  addServiceInvoice(world, services, { kind, dealerId: approval.dealerId, date, amount: sumInvoiceLines(lines) });
  for (const [i, service] of services.entries()) service.invoiceLine = lines[i];
}

function createSalesInvoice(world: World, { dealerId }: InvoiceApproval, lines: SentLine[], date: string) {
  const [{ serviceprovider, noofunits }] = lines;
  world.salesInvoices.add({
    id: String(world.salesInvoices.length + 1),
    invoiceNo: world.salesInvoices.nextUnused('invoiceNo', number => `QI-${3000 + number}`),
    dealerId,
    date,
    amount: sumInvoiceLines(lines),
    units: String(noofunits),
    product: '',
    provider: serviceprovider,
    documentPath: null,
    payments: [],
    deliveries: [],
  });
}

/** Adds the routes for listing, closing, deleting and restoring approved bills from the provider Sensorise. */
export function pendingBills({ web }: Routes, world: World) {
  addSampleBills(world);

  const listBills = (status: string) => world.providerBills.filter(bill => bill.status === status);
  const findBill = (billId: string, status: ApprovalStatus) => listBills(status).find(({ id }) => id === billId);

  const billCountPath = '/sensorise/getSensoriseBillsCount';
  // The app requests this path with either one or two leading slashes.
  for (const path of [billCountPath, `/${billCountPath}`]) {
    web.get(path, ({ query }) => ({ pending: listBills(query.status).length }));
  }
  web.get('/sensorise/getSensorisePendingBills', ({ query }) => listBills(query.status).map(toApprovedBill));
  web.get(serverPaths.approvedBill, ({ query }) =>
    world.providerBills.filter(({ id }) => id === query.approveid).map(toApprovedBill),
  );

  web.post('/sensorise/saveZohoSensoriseInvoiceDetails', ({ query }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const bill = findBill(query.approveid, 'Pending');
    if (!bill) return { message: 'This Bill Is Not Pending' };
    bill.status = 'Close';
    return { message: 'Sensorise Invoice Saved Successfully' };
  });
  web.delete('/sensorise/deletePendingSensoriseBills', ({ query }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const bill = findBill(query.approveid, 'Pending');
    if (!bill) return { message: 'This Bill Is Not Pending' };
    bill.status = 'Deleted';
    return { message: 'Pending Bills Deleted Successfully' };
  });
  web.delete('/sensorise/restoredeleteSensoriseBills', ({ query }) => {
    const bill = findBill(query.approveid, 'Deleted');
    if (!bill) return { message: 'This Bill Is Not Deleted' };
    bill.status = 'Pending';
    return { message: 'Deleted Bills Restored Successfully' };
  });
}

function addSampleBills(world: World) {
  const statuses: ApprovalStatus[] = ['Pending', 'Pending', 'Close', 'Deleted'];
  for (const [i, status] of statuses.entries()) {
    world.providerBills.push({
      id: String(i + 1),
      billNo: `SB-${701 + i}`,
      date: dateDaysAgo(9 - i),
      action: 'Renewal',
      product: 'M2M 1 Year',
      units: String(5 * i),
      status,
    });
  }
}

const toApprovedBill = ({ id, billNo, date, action, product, units }: ProviderBill): ApprovedBill => ({
  approvedid: Number(id),
  billno: billNo,
  billdate: date,
  actionname: action,
  productname: product,
  noofunits: units,
});
