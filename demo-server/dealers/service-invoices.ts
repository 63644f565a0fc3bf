import type {
  DealerProduct,
  InvoiceHeader,
  InvoiceLine,
  SentLine,
} from '@app/delar-application/shared/invoice/invoice-kinds';
import type { Routes } from '../routes.ts';
import { today } from '../dates.ts';
import {
  alreadyPaidMessage,
  sumInvoiceLines,
  invoiceSavedMessage,
  isAccountsLogin,
  canBeInvoiced,
  hasPaymentsAbove,
  invalidLoginMessage,
  serviceProducts,
  removeFromInvoice,
  findServicesForLines,
} from '../world/invoices.ts';
import { findEsimDevice } from '../world/services.ts';
import type { ApprovalStatus, DeviceService, ServiceKind, World } from '../world.ts';

/**
 * The services that dealers are invoiced for. Activations aren't listed, because they're included in the price of the
 * device.
 */
export const invoicedKinds = [
  {
    kind: 'renewal',
    pagename: 'Renewal',
    pricingPath: '/esim/getrenewalzohobookproductdetails',
    linesPath: '/esim/geteditrenewalzohobookproductdetails',
    changePath: '/esim/saveZohoRenewalInvoiceHeader',
  },
  {
    kind: 'topup',
    pagename: 'Topup',
    pricingPath: '/esim/gettopupzohobookproductdetails',
    linesPath: '/esim/getedittopupzohobookproductdetails',
    changePath: '/esim/saveZohoTopupInvoiceHeader',
  },
  {
    kind: 'extendoneyear',
    pagename: 'Extend',
    pricingPath: '/esim/getextendoneyearzohobookproductdetails',
    linesPath: '/esim/geteditextendoneyearzohobookproductdetails',
    changePath: '/esim/saveZohoExtendOneYearInvoiceHeader',
  },
  {
    kind: 'certificate',
    pagename: 'BSNL Certificate',
    pricingPath: '/esim/getcertificatezohobookproductdetails',
    linesPath: '/esim/geteditcertificatezohobookproductdetails',
    changePath: '/esim/saveZohoCertificateInvoiceHeader',
  },
] as const;

/** Adds the routes for pricing, editing and approving the lines of invoices for services and devices. */
export function serviceInvoices(routes: Routes, world: World) {
  addSampleInvoiceLines(world);
  addSampleApprovals(world);
  addServiceLineRoutes(routes, world);
  addSalesLineRoutes(routes, world);
  addApprovalRoute(routes, world);

  routes.web.get('/esim/getDealerProduct', ({ query }): DealerProduct[] =>
    listDealerProducts(world, findDealerId(world, query.dealername), query.serviceprovider),
  );
}

/** Returns a dealer's ID. Some requests identify the dealer by this ID, others by the ID of the dealer's company. */
const findDealerId = (world: World, dealerOrCompanyId: string) =>
  (world.dealerById(dealerOrCompanyId) ?? world.dealers.findBy('companyId', dealerOrCompanyId))?.id;

const serviceNames: Partial<Record<ServiceKind, string>> = {
  renewal: 'renewal',
  topup: 'top-up',
  extendoneyear: 'extension',
  certificate: 'BSNL certificate',
};

/** Lists the accounting service's products for a provider's cards, at their standard prices. */
export const listProducts = (provider: string) =>
  serviceProducts.map(({ kind, validity, purchaserate, rate }, i) => ({
    kind,
    itemid: `${provider}-${i + 1}`,
    itemname: `${provider} ${serviceNames[kind]} ${validity}`,
    rate,
    purchaserate,
    description: `SIM ${serviceNames[kind]}, ${validity}`,
    validityperiod: validity,
  }));

/**
 * Lists a provider's products at the prices agreed with a dealer, which may depend on the card's status. Falls back to
 * the standard price if none was agreed.
 */
function listDealerProducts(world: World, dealerId: string | undefined, provider: string, cardStatus?: string) {
  const agreedPrices = world.productMappings.filter(
    mapping =>
      mapping.dealername === dealerId &&
      mapping.serviceprovider === provider &&
      (!cardStatus || mapping.cardstatus === cardStatus),
  );
  // An item in the accounting service can have several prices. To simulate this, all renewals share one item ID, with a
  // different price for each validity period.
  const renewalItemId = `${provider}-1`;
  return listProducts(provider).map(product => {
    const agreedPrice = agreedPrices.findLast(
      ({ productid, validityperiod }) => productid === product.itemid && validityperiod === product.validityperiod,
    );
    const { rate, purchaserate } = agreedPrice ?? product;
    const itemid = product.kind === 'renewal' ? renewalItemId : product.itemid;
    return { ...product, itemid, rate, purchaserate };
  });
}

/**
 * Adds the routes for pricing the lines of new invoices for services, and for loading and changing the lines of
 * existing ones.
 */
function addServiceLineRoutes({ web }: Routes, world: World) {
  for (const { kind, pricingPath, linesPath, changePath } of invoicedKinds) {
    web.post<InvoiceHeader>(pricingPath, ({ body: { dealerid, imeinos = [] } }) => {
      const { services, unmatchedDevice } = findServicesForLines(
        world,
        imeinos,
        service => service.request.kind === kind && canBeInvoiced(service),
      );
      if (unmatchedDevice) return { message: `Nothing to invoice for ${unmatchedDevice}` };
      const dealerId = findDealerId(world, dealerid);
      return services.map((service, i) => ({ ...createInvoiceLine(world, service, dealerId), ...imeinos[i] }));
    });

    web.get(linesPath, ({ query }) => {
      const invoice = world.serviceInvoices.findBy('invoiceNo', query.invoiceno);
      if (invoice?.id !== query.headerid) return { message: `No invoice ${query.invoiceno}` };
      return world.deviceServices
        .filterBy('invoiceNo', invoice.invoiceNo)
        .map(service => createInvoiceLine(world, service));
    });

    web.post<SentLine[]>(changePath, ({ query, body: lines }) => {
      if (!isAccountsLogin(world, query.userid, query.password)) return invalidLoginMessage;
      const invoice = world.serviceInvoices.find(({ id }) => id === query.headerid);
      if (invoice?.kind !== kind) return { message: 'Invoice Details Not Saved Successfully' };
      const { services, unmatchedDevice } = findServicesForLines(
        world,
        lines,
        ({ invoiceNo }) => invoiceNo === invoice.invoiceNo,
      );
      if (unmatchedDevice) return { message: `${unmatchedDevice} is not in ${invoice.invoiceNo}` };
      if (hasPaymentsAbove(invoice, sumInvoiceLines(lines))) return alreadyPaidMessage;

      const removedServices = world.deviceServices
        .filterBy('invoiceNo', invoice.invoiceNo)
        .filter(service => !services.includes(service));
      for (const service of removedServices) removeFromInvoice(world, service);
      for (const [i, service] of services.entries()) service.invoiceLine = lines[i];
      invoice.amount = sumInvoiceLines(lines);
      invoice.units = query.noofunits;
      return invoiceSavedMessage;
    });
  }
}

/**
 * Builds the invoice line for a service at the dealer's prices, or at the standard prices if `dealerId` is missing. If
 * the service already has a stored line, the stored values take precedence.
 */
function createInvoiceLine(world: World, service: DeviceService, dealerId?: string): InvoiceLine {
  const { request, imeiNo, stage, invoiceLine: storedLine } = service;
  const { serviceprovider, cardstatus } = findEsimDevice(world, world.device(imeiNo)!);
  const dealerProducts = listDealerProducts(world, dealerId, serviceprovider, cardstatus).filter(
    ({ kind }) => kind === request.kind,
  );
  const product = dealerProducts.find(({ validityperiod }) => validityperiod === request.validity) ?? dealerProducts[0];
  const proposedLine: InvoiceLine = {
    requestid: request.id,
    serviceprovider,
    imei: imeiNo,
    ...(request.kind === 'renewal' && { renewalno: String(stage) }),
    cardstatus,
    productid: product.itemid,
    productname: product.itemname,
    purchaserate: product.purchaserate,
    rate: product.rate,
    description: product.description,
    validityperiod: product.validityperiod,
  };
  return { ...proposedLine, ...(storedLine as Partial<InvoiceLine>) };
}

/** Adds the routes for the lines of device invoices, which are priced per unit. */
function addSalesLineRoutes({ web }: Routes, world: World) {
  /**
   * Edited invoice headers, keyed by invoice ID. The app only sends the complete header when it asks for new prices, so
   * we have to remember it until the lines are saved.
   */
  const changedHeaders = new Map<string, InvoiceHeader>();

  web.post<InvoiceHeader>('/esim/getsaleszohobookproductdetails', ({ body }) => createSalesLines(body));
  web.post<InvoiceHeader>('/esim/geteditsaleszohobookproductdetails', ({ body }) => {
    changedHeaders.set(body.headerid, body);
    return createSalesLines(body);
  });
  web.post<SentLine[]>('/esim/saveZohoSalesInvoiceHeader', ({ query, body: lines }) => {
    if (!isAccountsLogin(world, query.userid, query.password)) return invalidLoginMessage;
    const invoice = world.salesInvoices.find(({ id }) => id === query.headerid);
    const header = changedHeaders.get(query.headerid);
    if (!invoice || !header) return { message: 'Invoice Details Not Saved Successfully' };
    if (hasPaymentsAbove(invoice, sumInvoiceLines(lines))) return alreadyPaidMessage;
    world.salesInvoices.update(invoice, {
      dealerId: header.dealerid,
      date: header.invoicedate,
      units: String(header.noofunits),
      provider: header.serviceprovider,
      amount: sumInvoiceLines(lines),
    });
    return invoiceSavedMessage;
  });
}

function createSalesLines({ serviceprovider = '', noofunits }: InvoiceHeader): InvoiceLine[] {
  const tracker = {
    productid: `${serviceprovider}-D`,
    productname: `${serviceprovider} tracker`,
    purchaserate: '3100.50',
    rate: '4200',
  };
  const fittingKit = { productid: `${serviceprovider}-F`, productname: 'Fitting kit', purchaserate: '', rate: '0' };
  return [tracker, fittingKit].map(product => ({
    serviceprovider,
    cardstatus: '',
    ...product,
    noofunits,
    totalrate: String(Number(product.rate) * Number(noofunits)),
    description: 'Sold to a dealer',
  }));
}

/** Adds the route for approving the lines of an invoice. The invoice itself is created later, in `pendingInvoices`. */
function addApprovalRoute({ web }: Routes, world: World) {
  web.post<SentLine[]>('/esim/saveEsimInvoiceApproved', ({ query, body: lines }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const dealerId = findDealerId(world, query.dealername);
    if (!dealerId) return { message: `Unknown dealer ${query.dealername}` };
    if (!lines.length) return { message: 'Nothing to invoice' };
    return addInvoiceApproval(world, dealerId, lines);
  });
}

/** Stores the approved lines of an invoice, unless any of the services can't be invoiced. */
function addInvoiceApproval(world: World, dealerId: string, lines: SentLine[], status: ApprovalStatus = 'Pending') {
  const [{ pagename }] = lines;
  const isForDevices = pagename === 'Sales';
  const serviceLines = isForDevices ? [] : lines;
  const { services, unmatchedDevice } = findServicesForLines(
    world,
    serviceLines,
    (service, line) => service.request.id === line.requestid && canBeInvoiced(service),
  );
  if (unmatchedDevice) return { message: `Nothing to invoice for ${unmatchedDevice}` };
  const id = String(world.invoiceApprovals.length + 1);
  const approval = world.invoiceApprovals.add({ id, pagename, dealerId, date: today(), lines, status });
  for (const service of services) service.approval = approval;
  return invoiceSavedMessage;
}

/**
 * Adds a stored line to each service that has already been invoiced. Unlike the lines of new invoices, these have no
 * request ID.
 */
function addSampleInvoiceLines(world: World) {
  for (const { kind, pagename } of invoicedKinds) {
    const services = world.serviceInvoices
      .filterBy('kind', kind)
      .flatMap(({ invoiceNo }) => world.deviceServices.filterBy('invoiceNo', invoiceNo));
    for (const service of services) {
      const { requestid: _, ...storedLine } = createSentLine(world, service, pagename);
      service.invoiceLine = storedLine;
    }
  }
}

/** Adds sample approvals: pending and deleted ones for every service except renewals, and a pending one for devices. */
function addSampleApprovals(world: World) {
  const statusesByDealer = { 'brenk-sa': 'Pending', north: 'Deleted' } as const;
  for (const { kind, pagename } of invoicedKinds) {
    if (kind === 'renewal') continue;
    for (const [dealerId, status] of Object.entries(statusesByDealer)) {
      const services = world.serviceRequests
        .filterBy('kind', kind)
        .filter(request => request.dealerId === dealerId)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id).filter(canBeInvoiced));
      const lines = services.map(service => createSentLine(world, service, pagename));
      if (lines.length) addInvoiceApproval(world, dealerId, lines, status);
    }
  }
  const deviceLine = {
    serviceprovider: 'Airtel M2M',
    cardstatus: '',
    productid: 'Airtel M2M-D',
    productname: 'Airtel M2M tracker',
    purchaserate: 3100,
    rate: 4200,
    noofunits: 10,
    description: 'Sold to a dealer',
    pagename: 'Sales',
  };
  addInvoiceApproval(world, 'brenk-sa', [deviceLine]);
}

/** Builds a service's invoice line the way the app sends it, with rates truncated to whole numbers. */
function createSentLine(world: World, service: DeviceService, pagename: string): SentLine {
  const { purchaserate, rate, noofunits: _, ...line } = createInvoiceLine(world, service);
  return { ...line, purchaserate: parseInt(String(purchaserate)), rate: parseInt(String(rate)), pagename };
}
