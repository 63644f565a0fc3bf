import type {
  ApprovedLine,
  DealerProduct,
  InvoiceHeader,
  InvoiceLine,
} from '@app/delar-application/shared/invoice/invoice-kinds';
import type { Routes } from '../routes.ts';
import { maker } from '../world/dealers.ts';
import { bill, esimDevice } from '../world/services.ts';
import type { ServiceKind, World } from '../world.ts';

const products: { kind: ServiceKind; validity: string; purchaserate: string; rate: string }[] = [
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
const names: Partial<Record<ServiceKind, string>> = {
  renewal: 'renewal',
  topup: 'top-up',
  extendoneyear: 'extension',
  certificate: 'BSNL certificate',
};

/** What the accounts propose for services that were asked for, and the invoices that come of it. */
export function serviceInvoices({ web }: Routes, world: World) {
  const offered = (provider: string) =>
    products.map(({ kind, validity: validityperiod, purchaserate, rate }, i) => {
      const itemname = `${provider} ${names[kind]} ${validityperiod}`;
      const description = `SIM ${names[kind]}, ${validityperiod}`;
      return { kind, itemid: `${provider}-${i + 1}`, itemname, rate, purchaserate, description, validityperiod };
    });
  web.get('/esim/getDealerProduct', ({ query }): DealerProduct[] => offered(query.serviceprovider));

  for (const [path, kind] of [
    ['/esim/getrenewalzohobookproductdetails', 'renewal'],
    ['/esim/gettopupzohobookproductdetails', 'topup'],
    ['/esim/getextendoneyearzohobookproductdetails', 'extendoneyear'],
    ['/esim/getcertificatezohobookproductdetails', 'certificate'],
  ] as const) {
    web.post<InvoiceHeader>(path, ({ body: { imeinos } }) => {
      const asked = ({ imei }: { imei: string }) =>
        world.services.of('imeiNo', imei).findLast(({ request, invoiceNo }) => request.kind === kind && !invoiceNo);
      const missing = imeinos.find(device => !asked(device));
      if (missing) return { message: `Nothing to invoice for ${missing.imei}` };
      return imeinos.map((device): InvoiceLine => {
        const { id: requestid, validity } = asked(device)!.request;
        const { serviceprovider, cardstatus } = esimDevice(world, world.sim(world.device(device.imei)!.iccidNo)!);
        const fitting = offered(serviceprovider).filter(product => product.kind === kind);
        const { itemid, itemname, ...product } =
          fitting.find(({ validityperiod }) => validityperiod === validity) ?? fitting[0];
        return {
          requestid,
          serviceprovider,
          ...device,
          cardstatus,
          productid: itemid,
          productname: itemname,
          ...product,
        };
      });
    });
  }

  web.post<ApprovedLine[]>('/esim/saveEsimInvoiceApproved', ({ query, body }) => {
    const { username, password, dealername } = query;
    if (username !== maker || world.dealerById(maker)!.password !== password)
      return { message: 'Invalid User Id or Password' };
    const services = body.flatMap(
      ({ requestid, imei }) => world.services.of('requestId', requestid).find(({ imeiNo }) => imeiNo === imei) ?? [],
    );
    if (!services.length) return { message: 'Nothing to invoice' };
    const dealer = world.dealerById(dealername) ?? world.dealers.first('companyId', dealername);
    if (!dealer) return { message: `Unknown dealer ${dealername}` };
    const amount = body.reduce((sum, { rate }) => sum + (rate ?? 0), 0);
    bill(world, { kind: services[0].request.kind, dealerId: dealer.id }, services, String(amount));
    return { message: 'Invoice Details Saved Successfully' };
  });
}
