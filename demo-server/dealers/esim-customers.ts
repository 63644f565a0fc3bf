import type { Certificate } from '@app/delar-application/esim-customers/certificate.component';
import type { RequestedDevice } from '@app/delar-application/esim-customers/requested-device';
import type { SoldDevice } from '@app/delar-application/esim-customers/esim-dealer-detail/esim-dealer-detail.page';
import type { activationLine } from '@app/delar-application/shared/service-requests/request-lines';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Fields, Routes } from '../routes.ts';
import { maker } from '../world/dealers.ts';
import { activate, commentsAt, esimDevice, request, requestsOf, statusOf } from '../world/services.ts';
import { boughtBy, salesInvoiceOf } from '../world/supply.ts';
import type { Device, World } from '../world.ts';

/** Takes dealers' requests to activate the cards of their devices, and lists the devices with their cards. */
export function esimCustomers(routes: Routes, world: World) {
  addActivationRequestRoutes(routes, world);
  addActivationReportRoutes(routes, world);
  addDeviceListRoutes(routes, world);
  addBsnlCertificateRoutes(routes, world);
}

/** Returns the record of a device and its card that all eSIM lists show. */
const findEsimDevice = (world: World, device: Device) => esimDevice(world, world.sim(device.iccidNo)!);

type ActivationLine = ReturnType<typeof activationLine> & { validityperiod: string };

function addActivationRequestRoutes({ web }: Routes, world: World) {
  const hasActivationRequest = (imei: string) =>
    world.services.of('imeiNo', imei).some(({ request: { kind } }) => kind === 'ca');

  web.get('/esim/getDealerInvoice', ({ query }) =>
    world.salesInvoices.of('dealerId', query.dealer).map(({ no }) => no),
  );
  web.get('/esim/getInvoiceSerial', ({ query }) => world.boxes.of('invoiceNo', query.invoiceno).map(({ no }) => no));
  web.get('/esim/getDealerEsimSalesAll', ({ query }) =>
    boughtBy(world, query.dealer, query.invoiceno, query.serialno)
      .filter(({ imeiNo }) => !hasActivationRequest(imeiNo))
      .map((device): SoldDevice => ({ ...findEsimDevice(world, device), carequestdate: null })),
  );

  web.post<ActivationLine[]>('/esim/saveEsimCARequest', ({ query, body }) => {
    if (!body.length) return { message: 'Invalid IMEI No' };
    const imeis = body.map(({ imei }) => imei);
    const invalidImei = imeis.find(imei => !world.device(imei) || hasActivationRequest(imei));
    if (invalidImei) return { message: `Invalid IMEI No ${invalidImei}` };

    const [{ validityperiod: validity }] = body;
    const services = request(world, { kind: 'ca', dealerId: query.dealerid, validity }, imeis);
    for (const [i, service] of services.entries()) service.by = body[i].createdby;
    return { message: 'CA Request Saved Successfully' };
  });
}

/** Adds the routes that list the devices of activation requests, narrowed down by sales invoice and box. */
function addActivationReportRoutes({ web }: Routes, world: World) {
  const listRequestedDevices = (requestId?: string) =>
    world.services.of('requestId', requestId).map(service => ({ service, device: world.device(service.imeiNo)! }));
  const findRequests = ({ companyid, dealer, carequestid }: Fields) =>
    requestsOf(world, 'ca', companyid, carequestid).filter(({ dealerId }) => dealer === maker || dealer === dealerId);

  web.get('/esim/getCaRequest', ({ query }) => findRequests(query).map(({ id }) => id));
  web.get('/esim/getDealerCAInvoice', ({ query }) => {
    const invoiceNos = listRequestedDevices(query.carequestid).map(({ device }) => salesInvoiceOf(world, device));
    return [...new Set(invoiceNos)].filter(Boolean);
  });
  web.get(openPaths.esimActivationReport, ({ query }) =>
    findRequests(query)
      .flatMap(({ id }) => listRequestedDevices(id))
      .filter(({ device }) => !query.invoiceno || salesInvoiceOf(world, device) === query.invoiceno)
      .filter(({ device }) => !query.serialno || device.boxNo === query.serialno)
      .map(({ service, device }): RequestedDevice => ({
        ...findEsimDevice(world, device),
        ...commentsAt(device, 0),
        cardactivationdate: service.activated,
        cardenddate: service.ends,
        cardstatus: statusOf(service),
        createdby: service.by,
        carequestby: service.request.dealerId,
      })),
  );
}

/** Adds the lists of a dealer's devices. The manufacturer gets the devices of all dealers. */
function addDeviceListRoutes({ web }: Routes, world: World) {
  web.get(openPaths.customerDevices, ({ query }) => {
    const devices = query.dealer === maker ? [...world.devices] : world.devices.of('dealerId', query.dealer);
    return devices.map(device => findEsimDevice(world, device));
  });
  web.get(openPaths.replacedDevices, ({ query }) =>
    world.replacements
      .filter(({ dealerId }) => query.dealer === maker || query.dealer === dealerId)
      .map(({ oldImeiNo }) => findEsimDevice(world, world.device(oldImeiNo)!)),
  );
}

/** Adds the routes for BSNL certificates, which state for how many years the plan of a device is valid. */
function addBsnlCertificateRoutes({ web }: Routes, world: World) {
  const createCertificates = (certificates: Certificate[]) => {
    const hasInvalidImei = certificates.some(({ imei }) => !world.device(imei));
    if (!certificates.length || hasInvalidImei) return { message: 'Invalid IMEI No' };
    for (const { dealerid: dealerId, validityperiod: validity, createdby: by, imei } of certificates) {
      const [certificate] = request(world, { kind: 'certificate', dealerId, validity, by }, [imei]);
      // Unlike other services, certificates take effect without the back office.
      activate(world, certificate);
    }
    return { message: 'Certificate Created Successfully' };
  };

  web.post<Certificate>('/esim/saveBSNLCertificatedetails', ({ body }) => createCertificates([body]));
  web.post<Certificate[]>('/esim/saveBulkBSNLCertificatedetails', ({ body }) => createCertificates(body));
}
