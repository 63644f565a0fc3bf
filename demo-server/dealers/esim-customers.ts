import type { BsnlCertificate } from '@app/delar-application/esim-customers/certificate.component';
import type { RequestedDevice } from '@app/delar-application/esim-customers/requested-device';
import type { SoldDevice } from '@app/delar-application/esim-customers/esim-dealer-detail/esim-dealer-detail.page';
import type { buildActivationLine } from '@app/delar-application/shared/service-requests/request-lines';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { StringFields, Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import {
  activateService,
  activationStage,
  getCommentsAtStage,
  findActivation,
  findEsimDevice,
  requestService,
  findServiceRequests,
  getServiceStatus,
} from '../world/services.ts';
import { listBoughtDevices, findSalesInvoiceNo } from '../world/supply.ts';
import type { World } from '../world.ts';

/** Adds the routes for activation requests, BSNL certificates and the lists of dealers' devices. */
export function esimCustomers(routes: Routes, world: World) {
  addActivationRequestRoutes(routes, world);
  addActivationReportRoutes(routes, world);
  addDeviceListRoutes(routes, world);
  addBsnlCertificateRoutes(routes, world);
}

type ActivationLine = ReturnType<typeof buildActivationLine> & { validityperiod: string };

function addActivationRequestRoutes({ web }: Routes, world: World) {
  web.get('/esim/getDealerInvoice', ({ query }) =>
    world.salesInvoices.filterBy('dealerId', query.dealer).map(({ invoiceNo }) => invoiceNo),
  );
  web.get('/esim/getInvoiceSerial', ({ query }) =>
    world.boxes.filterBy('invoiceNo', query.invoiceno).map(({ boxNo }) => boxNo),
  );
  web.get('/esim/getDealerEsimSalesAll', ({ query }) =>
    listBoughtDevices(world, query.dealer, query.invoiceno, query.serialno)
      .filter(({ imeiNo }) => !findActivation(world, imeiNo))
      .map((device): SoldDevice => ({ ...findEsimDevice(world, device), carequestdate: null })),
  );

  web.post<ActivationLine[]>('/esim/saveEsimCARequest', ({ query, body }) => {
    if (!body.length) return { message: 'Invalid IMEI No' };
    const imeis = body.map(({ imei }) => imei);
    const invalidImei = imeis.find(imei => !world.device(imei) || findActivation(world, imei));
    if (invalidImei) return { message: `Invalid IMEI No ${invalidImei}` };

    const [{ validityperiod: validity }] = body;
    const services = requestService(world, { kind: 'activation', dealerId: query.dealerid, validity }, imeis);
    for (const [i, service] of services.entries()) service.createdBy = body[i].createdby;
    return { message: 'CA Request Saved Successfully' };
  });
}

/**
 * Adds the routes for the activation report: the devices in activation requests, and the requests and sales invoices to
 * filter them by.
 */
function addActivationReportRoutes({ web }: Routes, world: World) {
  const listServicesWithDevices = (requestId?: string) =>
    world.deviceServices
      .filterBy('requestId', requestId)
      .map(service => ({ service, device: world.device(service.imeiNo)! }));
  const findRequests = ({ companyid, dealer, carequestid }: StringFields) => {
    const isBackOffice = dealer === manufacturerId;
    return findServiceRequests(world, 'activation', companyid, carequestid).filter(
      ({ dealerId }) => isBackOffice || dealerId === dealer,
    );
  };

  web.get('/esim/getCaRequest', ({ query }) => findRequests(query).map(({ id }) => id));
  web.get('/esim/getDealerCAInvoice', ({ query }) => {
    const invoiceNos = listServicesWithDevices(query.carequestid).map(({ device }) =>
      findSalesInvoiceNo(world, device),
    );
    return [...new Set(invoiceNos)].filter(Boolean);
  });
  web.get(serverPaths.esimActivationReport, ({ query }) =>
    findRequests(query)
      .flatMap(({ id }) => listServicesWithDevices(id))
      .filter(({ device }) => !query.invoiceno || findSalesInvoiceNo(world, device) === query.invoiceno)
      .filter(({ device }) => !query.serialno || device.boxNo === query.serialno)
      .map(({ service, device }): RequestedDevice => ({
        ...findEsimDevice(world, device),
        ...getCommentsAtStage(device, activationStage),
        cardactivationdate: service.activationDate,
        cardenddate: service.endDate,
        cardstatus: getServiceStatus(service),
        createdby: service.createdBy,
        carequestby: service.request.dealerId,
      })),
  );
}

/** Adds the routes that list a dealer's devices. The manufacturer sees the devices of all dealers. */
function addDeviceListRoutes({ web }: Routes, world: World) {
  web.get(serverPaths.customerDevices, ({ query }) => {
    const isBackOffice = query.dealer === manufacturerId;
    const devices = isBackOffice ? [...world.devices] : world.devices.filterBy('dealerId', query.dealer);
    return devices.map(device => findEsimDevice(world, device));
  });
  web.get(serverPaths.replacedDevices, ({ query }) =>
    world.replacements
      .filter(({ dealerId }) => query.dealer === manufacturerId || query.dealer === dealerId)
      .map(({ oldImeiNo }) => findEsimDevice(world, world.device(oldImeiNo)!)),
  );
}

/** Adds the routes for BSNL certificates, which state how many years a device's plan is valid for. */
function addBsnlCertificateRoutes({ web }: Routes, world: World) {
  const createCertificates = (certificates: BsnlCertificate[]) => {
    const hasInvalidImei = certificates.some(({ imei }) => !world.device(imei));
    if (!certificates.length || hasInvalidImei) return { message: 'Invalid IMEI No' };
    for (const { dealerid: dealerId, validityperiod: validity, createdby: createdBy, imei } of certificates) {
      const [service] = requestService(world, { kind: 'certificate', dealerId, validity, createdBy }, [imei]);
      // Certificates take effect right away, without the back office having to activate them.
      activateService(world, service);
    }
    return { message: 'Certificate Created Successfully' };
  };

  web.post<BsnlCertificate>('/esim/saveBSNLCertificatedetails', ({ body }) => createCertificates([body]));
  web.post<BsnlCertificate[]>('/esim/saveBulkBSNLCertificatedetails', ({ body }) => createCertificates(body));
}
