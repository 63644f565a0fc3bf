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
 * The services for which dealers get invoices. Activations are missing, because the price of a device includes them.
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

/** Proposes the lines of invoices for services and devices, with their prices, and stores the approved lines. */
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

/** Returns the id of a dealer. Some requests identify dealers by their own id, others by the id of their company. */
const findDealerId = (world: World, dealerOrCompanyId: string) =>
  (world.dealerById(dealerOrCompanyId) ?? world.dealers.findBy('companyId', dealerOrCompanyId))?.id;

const serviceNames: Partial<Record<ServiceKind, string>> = {
  renewal: 'renewal',
  topup: 'top-up',
  extendoneyear: 'extension',
  certificate: 'BSNL certificate',
};

/** Returns the products that the accounting service has for a provider's cards, at their usual prices. */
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

/** Returns the products at the prices that were agreed with a dealer, which may depend on the status of the card. */
function listDealerProducts(world: World, dealerId: string | undefined, provider: string, cardStatus?: string) {
  const agreedPrices = world.productMappings.filter(
    mapping =>
      mapping.dealername === dealerId &&
      mapping.serviceprovider === provider &&
      (!cardStatus || mapping.cardstatus === cardStatus),
  );
  // The accounting service can have several prices for one item. Here, all renewals are one item, with a price for each
  // validity.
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
 * Adds the routes that price the lines of new invoices, and those that return and change the lines of existing
 * invoices.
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

/** Returns the stored invoice line of a service. Without one, proposes a line at the dealer's prices. */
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

/** Adds the routes for invoices for devices, whose lines are priced by the number of units. */
function addSalesLineRoutes({ web }: Routes, world: World) {
  /**
   * The changed headers by the id of their invoice. The app sends a header only when it asks for new prices, so the
   * header is kept until the app saves the lines.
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

/** Adds the route that approves the lines of an invoice. `pendingInvoices` then creates the invoice. */
function addApprovalRoute({ web }: Routes, world: World) {
  web.post<SentLine[]>('/esim/saveEsimInvoiceApproved', ({ query, body: lines }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const dealerId = findDealerId(world, query.dealername);
    if (!dealerId) return { message: `Unknown dealer ${query.dealername}` };
    if (!lines.length) return { message: 'Nothing to invoice' };
    return addInvoiceApproval(world, dealerId, lines);
  });
}

/** Stores the approved lines of an invoice, unless one of their services can't be invoiced. */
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

/** Stores a line for each service that is already invoiced. Unlike new lines, stored ones don't name the request. */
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

/** Adds pending and deleted approvals for all services except renewals, and a pending one for devices. */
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

/** Returns the line of a service as the app sends it, with rates as whole numbers. */
function createSentLine(world: World, service: DeviceService, pagename: string): SentLine {
  const { purchaserate, rate, noofunits: _, ...line } = createInvoiceLine(world, service);
  return { ...line, purchaserate: parseInt(String(purchaserate)), rate: parseInt(String(rate)), pagename };
}
