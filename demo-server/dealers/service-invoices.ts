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
  isLessThanPaid,
  invalidLoginMessage,
  serviceProducts,
  removeFromInvoice,
  findServicesForLines,
} from '../world/invoices.ts';
import { toEsimDevice } from '../world/services.ts';
import type { ApprovalStatus, DeviceService, ServiceKind, World } from '../world.ts';

const names: Partial<Record<ServiceKind, string>> = {
  renewal: 'renewal',
  topup: 'top-up',
  extendoneyear: 'extension',
  certificate: 'BSNL certificate',
};

/** What a provider's cards can be billed as. */
export const offered = (provider: string) =>
  serviceProducts.map(({ kind, validity: validityperiod, purchaserate, rate }, i) => {
    const itemname = `${provider} ${names[kind]} ${validityperiod}`;
    const description = `SIM ${names[kind]}, ${validityperiod}`;
    return { kind, itemid: `${provider}-${i + 1}`, itemname, rate, purchaserate, description, validityperiod };
  });

/**
 * The same for a dealer, at the prices that were agreed with him. Some of them are for cards of one status. All renewals
 * are one item, with a price for each validity.
 */
const offeredTo = (world: World, dealerId: string | undefined, provider: string, status?: string) => {
  const agreed = world.productMappings.filter(
    ({ dealername, serviceprovider, cardstatus }) =>
      dealername === dealerId && serviceprovider === provider && (!status || cardstatus === status),
  );
  return offered(provider).map(product => {
    const { rate, purchaserate } =
      agreed.findLast(
        ({ productid, validityperiod }) => productid === product.itemid && validityperiod === product.validityperiod,
      ) ?? product;
    const itemid = product.kind === 'renewal' ? `${provider}-1` : product.itemid;
    return { ...product, itemid, rate, purchaserate };
  });
};

export const invoicedKinds = [
  {
    kind: 'renewal',
    pagename: 'Renewal',
    pricing: '/esim/getrenewalzohobookproductdetails',
    saved: '/esim/geteditrenewalzohobookproductdetails',
    change: '/esim/saveZohoRenewalInvoiceHeader',
  },
  {
    kind: 'topup',
    pagename: 'Topup',
    pricing: '/esim/gettopupzohobookproductdetails',
    saved: '/esim/getedittopupzohobookproductdetails',
    change: '/esim/saveZohoTopupInvoiceHeader',
  },
  {
    kind: 'extendoneyear',
    pagename: 'Extend',
    pricing: '/esim/getextendoneyearzohobookproductdetails',
    saved: '/esim/geteditextendoneyearzohobookproductdetails',
    change: '/esim/saveZohoExtendOneYearInvoiceHeader',
  },
  {
    kind: 'certificate',
    pagename: 'BSNL Certificate',
    pricing: '/esim/getcertificatezohobookproductdetails',
    saved: '/esim/geteditcertificatezohobookproductdetails',
    change: '/esim/saveZohoCertificateInvoiceHeader',
  },
] as const;

/** What the accounts propose for services and sales, and the invoices that come of it. */
export function serviceInvoices({ web }: Routes, world: World) {
  const dealerOf = (name: string) => (world.dealerById(name) ?? world.dealers.findBy('companyId', name))?.id;

  web.get('/esim/getDealerProduct', ({ query }): DealerProduct[] =>
    offeredTo(world, dealerOf(query.dealername), query.serviceprovider),
  );

  for (const { kind, pricing, saved: lines, change } of invoicedKinds) {
    web.post<InvoiceHeader>(pricing, ({ body: { dealerid, imeinos = [] } }) => {
      const { services, missing } = findServicesForLines(
        world,
        imeinos,
        service => service.request.kind === kind && canBeInvoiced(service),
      );
      if (missing) return { message: `Nothing to invoice for ${missing}` };
      const dealerId = dealerOf(dealerid);
      return services.map((service, i) => ({ ...lineFor(world, service, dealerId), ...imeinos[i] }));
    });

    web.get(lines, ({ query }) => {
      const invoice = world.serviceInvoices.findBy('invoiceNo', query.invoiceno);
      return invoice?.id === query.headerid
        ? world.deviceServices.filterBy('invoiceNo', invoice.invoiceNo).map(service => lineFor(world, service))
        : { message: `No invoice ${query.invoiceno}` };
    });
    web.post<SentLine[]>(change, ({ query, body }) => {
      if (!isAccountsLogin(world, query.userid, query.password)) return invalidLoginMessage;
      const invoice = world.serviceInvoices.find(({ id }) => id === query.headerid);
      if (invoice?.kind !== kind) return { message: 'Invoice Details Not Saved Successfully' };
      const { services, missing } = findServicesForLines(world, body, ({ invoiceNo }) => invoiceNo === invoice.invoiceNo);
      if (missing) return { message: `${missing} is not in ${invoice.invoiceNo}` };
      if (isLessThanPaid(invoice, sumInvoiceLines(body))) return alreadyPaidMessage;
      for (const service of world.deviceServices.filterBy('invoiceNo', invoice.invoiceNo)) {
        if (!services.includes(service)) removeFromInvoice(world, service);
      }
      services.forEach((service, i) => (service.invoiceLine = body[i]));
      Object.assign(invoice, { amount: sumInvoiceLines(body), units: query.noofunits });
      return invoiceSavedMessage;
    });
  }

  web.post<SentLine[]>('/esim/saveEsimInvoiceApproved', ({ query, body }) => {
    if (!isAccountsLogin(world, query.username, query.password)) return invalidLoginMessage;
    const dealerId = dealerOf(query.dealername);
    if (!dealerId) return { message: `Unknown dealer ${query.dealername}` };
    if (!body.length) return { message: 'Nothing to invoice' };
    return approve(world, dealerId, body) ?? invoiceSavedMessage;
  });

  sales(web, world);
  addLines(world);
  addApprovals(world);
}

/** What a service is billed as, or would be to a dealer. */
function lineFor(world: World, { request, imeiNo: imei, stage, invoiceLine }: DeviceService, dealerId?: string): InvoiceLine {
  const { serviceprovider, cardstatus } = toEsimDevice(world, world.sim(world.device(imei)!.iccidNo)!);
  const fitting = offeredTo(world, dealerId, serviceprovider, cardstatus).filter(({ kind }) => kind === request.kind);
  const { itemid, itemname, rate, purchaserate, description, validityperiod } =
    fitting.find(({ validityperiod }) => validityperiod === request.validity) ?? fitting[0];
  return {
    requestid: request.id,
    serviceprovider,
    imei,
    ...(request.kind === 'renewal' && { renewalno: String(stage) }),
    cardstatus,
    productid: itemid,
    productname: itemname,
    purchaserate,
    rate,
    description,
    validityperiod,
    ...(invoiceLine as Partial<InvoiceLine>),
  };
}

/** Tells why not, if it can't be. */
function approve(world: World, dealerId: string, lines: SentLine[], status: ApprovalStatus = 'Pending') {
  const [{ pagename }] = lines;
  const isSale = pagename === 'Sales';
  const { services, missing } = isSale
    ? { services: [] }
    : findServicesForLines(world, lines, (service, at) => service.request.id === lines[at].requestid && canBeInvoiced(service));
  if (missing) return { message: `Nothing to invoice for ${missing}` };
  const id = String(world.invoiceApprovals.length + 1);
  const approval = world.invoiceApprovals.add({ id, pagename, dealerId, date: today(), lines, status });
  for (const service of services) service.approval = approval;
  return undefined;
}

/** Sales are priced by their units. */
function sales(web: Routes['web'], world: World) {
  const changed = new Map<string, InvoiceHeader>();
  const price = ({ serviceprovider = '', noofunits }: InvoiceHeader): InvoiceLine[] =>
    [
      {
        productid: `${serviceprovider}-D`,
        productname: `${serviceprovider} tracker`,
        purchaserate: '3100.50',
        rate: '4200',
      },
      { productid: `${serviceprovider}-F`, productname: 'Fitting kit', purchaserate: '', rate: '0' },
    ].map(product => ({
      serviceprovider,
      cardstatus: '',
      ...product,
      noofunits,
      totalrate: String(Number(product.rate) * Number(noofunits)),
      description: 'Sold to a dealer',
    }));

  web.post<InvoiceHeader>('/esim/getsaleszohobookproductdetails', ({ body }) => price(body));
  web.post<InvoiceHeader>('/esim/geteditsaleszohobookproductdetails', ({ body }) => {
    changed.set(body.headerid, body);
    return price(body);
  });
  web.post<SentLine[]>('/esim/saveZohoSalesInvoiceHeader', ({ query, body }) => {
    if (!isAccountsLogin(world, query.userid, query.password)) return invalidLoginMessage;
    const invoice = world.salesInvoices.find(({ id }) => id === query.headerid);
    const header = changed.get(query.headerid);
    if (!invoice || !header) return { message: 'Invoice Details Not Saved Successfully' };
    if (isLessThanPaid(invoice, sumInvoiceLines(body))) return alreadyPaidMessage;
    world.salesInvoices.update(invoice, {
      dealerId: header.dealerid,
      date: header.invoicedate,
      units: String(header.noofunits),
      provider: header.serviceprovider,
      amount: sumInvoiceLines(body),
    });
    return invoiceSavedMessage;
  });
}

/** The line of a service as the app sends it. Its rates have lost their fractions. */
function sentFor(world: World, service: DeviceService, pagename: string): SentLine {
  const { purchaserate, rate, noofunits: _, ...line } = lineFor(world, service);
  return { ...line, purchaserate: parseInt(String(purchaserate)), rate: parseInt(String(rate)), pagename };
}

/** A line that was saved with its invoice names no request. */
function addLines(world: World) {
  for (const { kind, pagename } of invoicedKinds)
    for (const { invoiceNo } of world.serviceInvoices.filterBy('kind', kind))
      for (const service of world.deviceServices.filterBy('invoiceNo', invoiceNo)) {
        const { requestid: _, ...line } = sentFor(world, service, pagename);
        service.invoiceLine = line;
      }
}

/** All kinds but the renewals have some that wait. */
function addApprovals(world: World) {
  for (const { kind, pagename } of invoicedKinds.slice(1)) {
    for (const [dealerId, status] of [
      ['brenk-sa', 'Pending'],
      ['north', 'Deleted'],
    ] as const) {
      const waiting = world.serviceRequests
        .filterBy('kind', kind)
        .filter(request => request.dealerId === dealerId)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id).filter(canBeInvoiced));
      const lines = waiting.map(service => sentFor(world, service, pagename));
      if (lines.length) approve(world, dealerId, lines, status);
    }
  }
  approve(world, 'brenk-sa', [
    {
      serviceprovider: 'Airtel M2M',
      cardstatus: '',
      productid: 'Airtel M2M-D',
      productname: 'Airtel M2M tracker',
      purchaserate: 3100,
      rate: 4200,
      noofunits: 10,
      description: 'Sold to a dealer',
      pagename: 'Sales',
    },
  ]);
}
