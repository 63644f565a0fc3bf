import type { Certificate } from '@app/delar-application/esim-customers/certificate.component';
import type { RequestedDevice } from '@app/delar-application/esim-customers/requested-device';
import type { SoldDevice } from '@app/delar-application/esim-customers/esim-dealer-detail/esim-dealer-detail.page';
import type { activationLine } from '@app/delar-application/shared/service-requests/request-lines';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { activateService, commentsAtStage, toEsimDevice, requestService, findServiceRequests, serviceStatus } from '../world/services.ts';
import { devicesBoughtBy, salesInvoiceNoOf } from '../world/supply.ts';
import type { World } from '../world.ts';

/** How dealers have the cards of their devices activated. */
export function esimCustomers({ web }: Routes, world: World) {
  const isAsked = (imei: string) => world.deviceServices.filterBy('imeiNo', imei).some(({ request: { kind } }) => kind === 'ca');

  web.get('/esim/getDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );
  web.get('/esim/getInvoiceSerial', ({ query }) => world.boxes.filterBy('invoiceNo', query.invoiceno).map(({ boxNo }) => boxNo));
  /** Only devices that nobody has asked for yet. */
  web.get('/esim/getDealerEsimSalesAll', ({ query }) =>
    devicesBoughtBy(world, query.dealer, query.invoiceno, query.serialno)
      .filter(({ imeiNo }) => !isAsked(imeiNo))
      .map((device): SoldDevice => ({ ...toEsimDevice(world, world.sim(device.iccidNo)!), carequestdate: null })),
  );
  web.post<(ReturnType<typeof activationLine> & { validityperiod: string })[]>(
    '/esim/saveEsimCARequest',
    ({ query, body }) => {
      const imeis = body.map(({ imei }) => imei);
      const refused = imeis.find(imei => !world.device(imei) || isAsked(imei));
      if (refused || !imeis.length) return { message: `Invalid IMEI No ${refused ?? ''}`.trim() };
      const asked = { kind: 'ca', dealerId: query.dealerid, validity: body[0].validityperiod } as const;
      for (const [i, service] of requestService(world, asked, imeis).entries()) service.createdBy = body[i].createdby;
      return { message: 'CA Request Saved Successfully' };
    },
  );

  const heldBy = (dealerId?: string) =>
    (dealerId === manufacturerId ? world.devices.filter(() => true) : world.devices.filterBy('dealerId', dealerId)).map(device =>
      toEsimDevice(world, world.sim(device.iccidNo)!),
    );
  web.get(openPaths.customerDevices, ({ query }) => heldBy(query.dealer));
  web.get(openPaths.replacedDevices, ({ query }) =>
    world.replacements
      .filter(({ dealerId }) => query.dealer === manufacturerId || query.dealer === dealerId)
      .map(({ oldImeiNo }) => toEsimDevice(world, world.sim(world.device(oldImeiNo)!.iccidNo)!)),
  );

  const devicesOf = (requestId?: string) =>
    world.deviceServices.filterBy('requestId', requestId).map(service => ({ service, device: world.device(service.imeiNo)! }));
  const askedBy = ({ companyid, dealer, carequestid }: Partial<Record<string, string>>) =>
    findServiceRequests(world, 'ca', companyid, carequestid).filter(({ dealerId }) => dealer === manufacturerId || dealerId === dealer);
  web.get('/esim/getCaRequest', ({ query }) => askedBy(query).map(({ id }) => id));
  web.get('/esim/getDealerCAInvoice', ({ query }) => [
    ...new Set(devicesOf(query.carequestid).flatMap(({ device }) => salesInvoiceNoOf(world, device) || [])),
  ]);
  web.get(openPaths.esimActivationReport, ({ query }) =>
    askedBy(query)
      .flatMap(({ id }) => devicesOf(id))
      .filter(({ device }) => !query.invoiceno || salesInvoiceNoOf(world, device) === query.invoiceno)
      .filter(({ device }) => !query.serialno || device.boxNo === query.serialno)
      .map(({ service, device }): RequestedDevice => ({
        ...toEsimDevice(world, world.sim(device.iccidNo)!),
        ...commentsAtStage(device, 0),
        cardactivationdate: service.activationDate,
        cardenddate: service.endDate,
        cardstatus: serviceStatus(service),
        createdby: service.createdBy,
        carequestby: service.request.dealerId,
      })),
  );

  /** A certificate is valid at once, and no card waits for it. */
  const certify = (asked: Certificate[]) => {
    if (!asked.length || asked.some(({ imei }) => !world.device(imei))) return { message: 'Invalid IMEI No' };
    for (const { dealerid: dealerId, validityperiod: validity, createdby: by, imei } of asked)
      requestService(world, { kind: 'certificate', dealerId, validity, createdBy: by }, [imei]).forEach(made => activateService(world, made));
    return { message: 'Certificate Created Successfully' };
  };
  web.post<Certificate>('/esim/saveBSNLCertificatedetails', ({ body }) => certify([body]));
  web.post<Certificate[]>('/esim/saveBulkBSNLCertificatedetails', ({ body }) => certify(body));
}
