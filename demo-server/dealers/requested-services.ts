/*
 * Lists the services that dealers have requested, along with the devices and cards in them,
 * deletes pending requests and marks top-ups and extensions as completed. A request is one record,
 * and each device in it has a service record that refers back to the request by `requestId`, so
 * the handlers go from request to services to device and card. Activation is tracked per service
 * through `activationDate`: once that is set, the service can't be deleted or activated again
 * here. Most routes are built from tables, because the kinds differ mainly in their paths, query
 * parameter names and messages. The handlers keep no state of their own and work directly on the
 * world.
 */
import type { ActivationRequest } from '@app/delar-application/esim-customers/esim-ca-request/esim-ca-request.page';
import type { ExtensionRequest } from '@app/delar-application/esim-services/device-extend-one-year-request/device-extend-one-year-request.page';
import type { TopupRequest } from '@app/delar-application/esim-services/device-topup-request/device-topup-request.page';
import type { RenewalRequest } from '@app/delar-application/esim-services/esim-device-renewal-request/esim-device-renewal-request.page';
import type { RequestedService } from '@app/delar-application/esim-services/requested-service';
import type { ServiceStatus } from '@app/delar-application/esim-services/service-statuses';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import {
  activateService,
  addComment,
  findEsimDevice,
  findServiceRequests,
  getServiceStatus,
} from '../world/services.ts';
import { findSalesInvoiceNo } from '../world/supply.ts';
import { getContactNumber } from '../world/users.ts';
import type { DeviceService, ServiceKind, ServiceRequest, World } from '../world.ts';

/**
 * Adds the routes for the services that dealers have requested: listing them, deleting pending ones and marking them as
 * completed.
 */
export function requestedServices(routes: Routes, world: World) {
  addRequestListRoutes(routes, world);
  addCardListRoutes(routes, world);
  addRequestDeletionRoutes(routes, world);
  addDeviceRoutes(routes, world);
  addStatusRoutes(routes, world);
}

/**
 * The four kinds share one handler and differ only in the parameter that carries the request
 * number and in the field names of their rows.
 */
function addRequestListRoutes({ web }: Routes, world: World) {
  // `requestNoKey` is the name of a query parameter, not a value. If the parameter is missing, the
  // list isn't narrowed to one request. The device count is taken from the services that exist at
  // that moment, so removing one device from a request for five devices makes its quantity 4.
  const addListRoute = <Row>(
    path: string,
    kind: ServiceKind,
    requestNoKey: string,
    toRow: (request: ServiceRequest, deviceCount: number) => Row,
  ) =>
    web.get(path, ({ query }) =>
      findServiceRequests(world, kind, query.companyid, query[requestNoKey]).map(request =>
        toRow(request, world.deviceServices.filterBy('requestId', request.id).length),
      ),
    );

  addListRoute('/esim/getEsimCARequest', 'activation', 'carequestno', (request, deviceCount): ActivationRequest => ({
    carequestid: request.id,
    distributor: request.dealerId,
    carequestdate: request.date,
    carequestqty: deviceCount,
    validityperiod: request.validity,
  }));
  addListRoute(
    '/esim/getEsimRenewalRequest',
    'renewal',
    'renewalrequestno',
    (request, deviceCount): RenewalRequest => ({
      renewalrequestid: request.id,
      distributor: request.dealerId,
      renewalrequestdate: request.date,
      renewalrequestqty: deviceCount,
      validityperiod: request.validity,
    }),
  );
  addListRoute('/esim/getEsimTopupRequest', 'topup', 'topuprequestno', (request, deviceCount): TopupRequest => ({
    topuprequestid: request.id,
    distributor: request.dealerId,
    topuprequestdate: request.date,
    topuprequestqty: deviceCount,
    topupvalidity: request.validity,
  }));
  addListRoute(
    '/esim/getEsimExtendOneYearRequest',
    'extendoneyear',
    'esimextendoneyearrequestno',
    (request, deviceCount): ExtensionRequest => ({
      extendoneyearrequestid: request.id,
      distributor: request.dealerId,
      extendoneyearrequestdate: request.date,
      extendoneyearrequestqty: deviceCount,
      extendoneyearvalidity: request.validity,
    }),
  );
}

/** Adds the routes that list the devices in a request, along with their cards. */
function addCardListRoutes({ web }: Routes, world: World) {
  // Top-ups pass their request ID as `topuprequestno`, unlike the other kinds, so the parameter
  // name has to be part of the table. `as const` keeps the kinds as literal types, which
  // `findServiceRequests` needs.
  for (const [path, kind, requestIdKey] of [
    ['/esim/getEsimDownloadICCIDno', 'activation', 'carequestid'],
    ['/esim/getRenewalDownloadICCIDno', 'renewal', 'renewalrequestid'],
    ['/esim/getTopupDownloadICCIDno', 'topup', 'topuprequestno'],
    // The double slash is intentional, because the app requests exactly this path.
    ['/esim//getExtendOneYearDownloadICCIDno', 'extendoneyear', 'esimextendoneyearrequestid'],
  ] as const) {
    web.get(path, ({ query }) => {
      const requestId = query[requestIdKey];
      // Without an ID, `findServiceRequests` would return every request of this kind that the company can see.
      if (!requestId) return [];
      // The lookup goes through the kind and the company first, so an ID of another kind yields an
      // empty list instead of that request's cards.
      return findServiceRequests(world, kind, query.companyid, requestId)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
        .map(({ imeiNo }) => findEsimDevice(world, world.device(imeiNo)!));
    });
  }
}

/**
 * Deletes a whole request with all of its services, or leaves it untouched.
 */
function addRequestDeletionRoutes({ web }: Routes, world: World) {
  for (const [path, kind, requestIdKey, serviceName] of [
    ['/esim/deleteEsimCARequest', 'activation', 'carequestno', 'CA'],
    ['/esim/deleteEsimRenewalRequest', 'renewal', 'renewalrequestno', 'Renewal'],
    ['/esim/deleteEsimTopupRequest', 'topup', 'requestid', 'Topup'],
    ['/esim/deleteEsimExtendOneYearRequest', 'extendoneyear', 'requestid', 'Extend One Year'],
  ] as const) {
    web.get(path, ({ query }) => {
      const request = world.serviceRequests.findBy('id', query[requestIdKey]);
      // This covers both an unknown ID, for which the kind is undefined, and the ID of another
      // kind. Without the check, the top-up route could delete a renewal request.
      if (request?.kind !== kind) return { message: 'Invalid Request No' };
      const services = world.deviceServices.filterBy('requestId', request.id);
      // One activated service protects the whole request: if one of five devices has been
      // activated, the other four stay in the request as well.
      const isPartlyActivated = services.some(({ activationDate }) => activationDate);
      if (isPartlyActivated) return { message: `${serviceName} Request Already Activated` };
      // Services are separate records, so removing only the request would leave them behind. A
      // pending renewal that stays in the world would also keep blocking new renewal requests for
      // its card.
      for (const service of services) world.deviceServices.remove(service);
      world.serviceRequests.remove(request);
      return { message: `${serviceName} Request Deleted Successfully` };
    });
  }
}

/**
 * Adds the routes for listing the devices in top-up, extension and certificate requests, and for removing a single
 * device from its request.
 */
function addDeviceRoutes({ web }: Routes, world: World) {
  for (const [kind, listPath, deletionPath, serviceName] of [
    ['topup', '/esim/getDealerTopupAll', '/esim/deleteSingleEsimTopupRequest', 'Topup'],
    ['extendoneyear', '/esim/getDealerExtendOneYearAll', '/esim/deleteSingleExtendOneYearRequest', 'Extend One Year'],
    ['certificate', '/esim/getDealerCertificateAll', '/esim/deleteSingleCertificateRequest', 'BSNL Certificate'],
  ] as const) {
    web.get(listPath, ({ query }) => {
      // The back office passes the manufacturer's ID as the dealer and gets the requests of all
      // dealers. Others get only the requests made under their own ID.
      const isBackOffice = query.dealer === manufacturerId;
      return world.serviceRequests
        .filterBy('kind', kind)
        .filter(({ dealerId }) => isBackOffice || dealerId === query.dealer)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
        .map(service => toRequestedService(world, service));
    });
    // Removes only the service of this one device. The request itself stays, with a lower device
    // count.
    web.get(deletionPath, ({ query }) => {
      const service = world.deviceServices
        .filterBy('requestId', query.requestid)
        .find(({ imeiNo }) => imeiNo === query.imei);
      // A service that wasn't found has no kind either, so a wrong request ID, an IMEI that isn't
      // in the request and a request of another kind all end here.
      if (service?.request.kind !== kind) return { message: 'Invalid Request No' };
      if (service.activationDate) return { message: `${serviceName} Request Already Activated` };
      world.deviceServices.remove(service);
      return { message: `${serviceName} Request Deleted Successfully` };
    });
  }
}

/**
 * Combines a service with its device, card, vehicle and company into one row. The device and its
 * card must exist, whereas the vehicle and the company may be missing and then leave their fields
 * empty.
 */
function toRequestedService(world: World, { request, imeiNo, createdBy }: DeviceService): RequestedService {
  const device = world.device(imeiNo)!;
  const sim = world.sim(device.iccidNo)!;
  const vehicle = world.vehicle(device.vin);
  // The company of the vehicle takes precedence over the one recorded on the device itself, which
  // is used if there is no vehicle or it has no company.
  const company = world.company(vehicle?.companyId ?? device.companyId);
  // Despite their names, the renewal fields describe whatever kind of request this is, and
  // `companyid` contains the device's current dealer. The dealer who made the request is in
  // `renewalrequestby`, and the two may differ.
  return {
    renewalrequestid: request.id,
    vltdsno: device.vltdNo,
    invoiceno: findSalesInvoiceNo(world, device),
    iccidno1: sim.iccidNo,
    imei: device.imeiNo,
    sim1: sim.simNo1,
    sim2: sim.simNo2,
    companyname: company?.name ?? '',
    plateno: vehicle?.record.plateNo ?? '',
    contactno: getContactNumber(company),
    validityperiod: request.validity,
    renewalrequestdate: request.date,
    renewalrequestby: request.dealerId,
    companyid: device.dealerId,
    createdby: createdBy,
  };
}

/** Adds the routes the back office uses to mark top-ups and extensions as completed. */
function addStatusRoutes({ web }: Routes, world: World) {
  // `requestIdKey` names a field of the posted form here, not a query parameter.
  for (const { kind, listPath, statusPath, bulkStatusPath, requestIdKey, successMessage } of [
    {
      kind: 'topup',
      listPath: '/esim/getDealerTopupRequestAll',
      statusPath: '/esim/saveEsimTopupStatus',
      bulkStatusPath: '/esim/saveEsimBulkTopupStatus',
      requestIdKey: 'topuprequestid',
      successMessage: 'Topup Status Updated Successfully',
    },
    {
      kind: 'extendoneyear',
      listPath: '/esim/getDealerExtendOneYearRequestAll',
      statusPath: serverPaths.extensionStatus,
      bulkStatusPath: '/esim/saveEsimBulkExtendOneYearStatus',
      requestIdKey: 'extendoneyearrequestid',
      successMessage: 'Extend One Year Status Updated Successfully',
    },
  ] as const) {
    // Lists one row per device, not per request. Services of replaced devices aren't left out, but
    // are marked with a message.
    web.get(listPath, ({ query }) =>
      findServiceRequests(world, kind, query.companyid)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
        .map((service): ServiceStatus => ({
          ...toRequestedService(world, service),
          cardactivationdate: service.activationDate,
          cardstatus: getServiceStatus(service),
          renewalmessage: world.device(service.imeiNo)!.replacedBy ? 'Device Already Replaced' : '',
        })),
    );

    // A single form is handled as a list of one, so both routes apply the same checks and return
    // the same messages.
    web.post<StatusForm>(statusPath, ({ body }) => activateServices(world, [body], requestIdKey, successMessage));
    web.post<StatusForm[]>(bulkStatusPath, ({ body }) => activateServices(world, body, requestIdKey, successMessage));
  }
}

type RequestIdKey = 'topuprequestid' | 'extendoneyearrequestid';
/**
 * Which of the two ID fields is filled in depends on the kind of service, so both are optional.
 * `requestIdKey` tells `activateServices` which one to read.
 */
type StatusForm = Record<'iccidno' | 'comment' | 'createdby', string> & Partial<Record<RequestIdKey, string>>;

/** Activates the requested services for these cards, or none of them if any can't be activated. */
function activateServices(world: World, forms: StatusForm[], requestIdKey: RequestIdKey, successMessage: string) {
  // Finds the service for each form by request ID and by the device that holds the card. The
  // result has one item per form in the same order, with undefined where nothing matches, because
  // the loop below pairs them by index.
  const services = forms.map(form => {
    const device = world.devices.findBy('iccidNo', form.iccidno);
    return world.deviceServices
      .filterBy('requestId', form[requestIdKey])
      .find(({ imeiNo }) => imeiNo === device?.imeiNo);
  });
  // An empty list is refused too, since `every` would accept it.
  if (!services.length || !services.every(service => service !== undefined)) return { message: 'Invalid ICCID No' };
  const alreadyActivatedService = services.find(({ activationDate }) => activationDate);
  if (alreadyActivatedService) return { message: `Already Activated ${alreadyActivatedService.imeiNo}` };

  // All checks must come before this loop, because nothing undoes an activation if a later card
  // fails. The comment in `forms[2]` belongs to `services[2]`, and it's added to the device, not
  // to the service.
  for (const [i, service] of services.entries()) {
    activateService(world, service);
    addComment(world, world.device(service.imeiNo)!, forms[i].comment, forms[i].createdby);
  }
  return { message: successMessage };
}
