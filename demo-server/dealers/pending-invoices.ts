import type { ApprovedBill, ApprovedInvoice } from '@app/delar-application/invoicing/pending-kinds';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { dateDaysAgo } from '../dates.ts';
import { sumInvoiceLines, invoiceSavedMessage, isAccountsLogin, canBeInvoiced, invalidLoginMessage, findServicesForLines, sum } from '../world/invoices.ts';
import { addServiceInvoice } from '../world/services.ts';
import type { InvoiceApproval, ApprovalStatus, World } from '../world.ts';
import { invoicedKinds } from './service-invoices.ts';

/** What the accounts have approved, until its invoice is made. */
export function pendingInvoices({ web }: Routes, world: World) {
  const approved = (pagename: string, status: string) =>
    world.invoiceApprovals.filterBy('pagename', pagename).filter(approval => approval.status === status);
  const isRestorable = (approval: InvoiceApproval) =>
    findServicesForLines(world, approval.lines, ({ request }, at) => request.id === approval.lines[at].requestid).services.every(
      canBeInvoiced,
    );

  web.get('/esim/getesimInvoiceCount', ({ query }) => ({ pending: approved(query.pagename, query.status).length }));
  web.get('/esim/getesimInvoiceDetail', ({ query }) =>
    approved(query.pagename, query.status).map(({ id, dealerId, date, lines }): ApprovedInvoice => ({
      approvedid: Number(id),
      dealername: dealerId,
      approveddate: date,
      noofunits: sum(lines.map(({ noofunits }) => noofunits ?? 1)),
      invoiceamount: sumInvoiceLines(lines),
    })),
  );
  web.get(
    openPaths.approvedLines,
    ({ query }) => world.invoiceApprovals.find(({ id }) => id === query.approveid)?.lines ?? [],
  );

  web.delete('/esim/deletePendingZohoInvoice', ({ query }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const approval = world.invoiceApprovals.find(({ id }) => id === query.approveid);
    if (approval?.status !== 'Pending') return { message: 'This Invoice Is Not Pending' };
    approval.status = 'Deleted';
    return { message: 'Pending Invoice Deleted Successfully' };
  });
  web.delete('/esim/restoredeleteZohoInvoice', ({ query }) => {
    const approval = world.invoiceApprovals.find(({ id }) => id === query.approveid);
    if (approval?.status !== 'Deleted') return { message: 'This Invoice Is Not Deleted' };
    if (!isRestorable(approval)) return { message: 'Its Devices Have Been Invoiced Meanwhile' };
    approval.status = 'Pending';
    for (const { requestid, imei } of approval.lines) {
      const service = world.deviceServices.filterBy('requestId', requestid).find(({ imeiNo }) => imeiNo === imei);
      if (service) service.approval = approval;
    }
    return { message: 'Deleted Invoice Restored Successfully' };
  });

  web.post<SentLine[]>(openPaths.pendingInvoice, ({ query, body }) => {
    if (!isAccountsLogin(world, query.userid, query.password)) return invalidLoginMessage;
    const approval = world.invoiceApprovals.find(({ id }) => id === query.approveid);
    if (approval?.status !== 'Pending') return { message: 'This Invoice Is Not Pending' };
    if (!body.length) return { message: 'Nothing to invoice' };
    const { kind } = invoicedKinds.find(({ pagename }) => pagename === approval.pagename) ?? {};
    const { dealerId } = approval;
    if (kind) {
      const { services } = findServicesForLines(world, body, service => service.approval === approval);
      addServiceInvoice(world, { kind, dealerId }, services, sumInvoiceLines(body), query.invoicedate);
      services.forEach((service, i) => (service.invoiceLine = body[i]));
    } else {
      const [{ serviceprovider: provider, noofunits }] = body;
      world.salesInvoices.add({
        id: String(world.salesInvoices.length + 1),
        invoiceNo: world.salesInvoices.nextUnused('invoiceNo', number => `QI-${3000 + number}`),
        dealerId,
        date: query.invoicedate,
        amount: sumInvoiceLines(body),
        units: String(noofunits),
        product: '',
        provider,
        documentPath: null,
        payments: [],
        deliveries: [],
      });
    }
    Object.assign(approval, { lines: body, status: 'Close' });
    return invoiceSavedMessage;
  });
}

/** What the SIM provider has billed, on the same way. */
export function pendingBills({ web }: Routes, world: World) {
  for (const [i, status] of (['Pending', 'Pending', 'Close', 'Deleted'] as const).entries()) {
    const [id, billNo] = [String(i + 1), `SB-${701 + i}`];
    world.providerBills.push({
      id,
      billNo,
      date: dateDaysAgo(9 - i),
      action: 'Renewal',
      product: 'M2M 1 Year',
      units: String(5 * i),
      status,
    });
  }

  const billOf = (id: string, status: ApprovalStatus) =>
    world.providerBills.find(bill => bill.id === id && bill.status === status);
  const counted = ({ query }: { query: Record<string, string> }) => ({
    pending: world.providerBills.filter(({ status }) => status === query.status).length,
  });
  const listedBill = ({ id, billNo, date, action, product, units }: World['providerBills'][number]): ApprovedBill => ({
    approvedid: Number(id),
    billno: billNo,
    billdate: date,
    actionname: action,
    productname: product,
    noofunits: units,
  });
  web.get('//sensorise/getSensoriseBillsCount', counted);
  web.get('/sensorise/getSensoriseBillsCount', counted);
  web.get('/sensorise/getSensorisePendingBills', ({ query }) =>
    world.providerBills.filter(({ status }) => status === query.status).map(listedBill),
  );
  web.get(openPaths.approvedBill, ({ query }) =>
    world.providerBills.filter(({ id }) => id === query.approveid).map(listedBill),
  );
  web.post('/sensorise/saveZohoSensoriseInvoiceDetails', ({ query }) => {
    const bill = billOf(query.approveid, 'Pending');
    if (!bill || !isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    bill.status = 'Close';
    return { message: 'Sensorise Invoice Saved Successfully' };
  });
  web.delete('/sensorise/deletePendingSensoriseBills', ({ query }) => {
    const bill = billOf(query.approveid, 'Pending');
    if (!bill || !isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    bill.status = 'Deleted';
    return { message: 'Pending Bills Deleted Successfully' };
  });
  web.delete('/sensorise/restoredeleteSensoriseBills', ({ query }) => {
    const bill = billOf(query.approveid, 'Deleted');
    if (!bill) return { message: 'This Bill Is Not Deleted' };
    bill.status = 'Pending';
    return { message: 'Deleted Bills Restored Successfully' };
  });
}
