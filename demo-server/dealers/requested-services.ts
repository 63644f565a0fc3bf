import type { ActivationRequest } from '@app/delar-application/esim-customers/esim-ca-request/esim-ca-request.page';
import type { ExtensionRequest } from '@app/delar-application/esim-services/device-extend-one-year-request/device-extend-one-year-request.page';
import type { TopupRequest } from '@app/delar-application/esim-services/device-topup-request/device-topup-request.page';
import type { RenewalRequest } from '@app/delar-application/esim-services/esim-device-renewal-request/esim-device-renewal-request.page';
import type { RequestedService } from '@app/delar-application/esim-services/requested-service';
import type { ServiceStatus } from '@app/delar-application/esim-services/service-statuses';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import { activateService, addComment, toEsimDevice, findServiceRequests, serviceStatus } from '../world/services.ts';
import { salesInvoiceNoOf } from '../world/supply.ts';
import { contactNumberOf } from '../world/users.ts';
import type { DeviceService, ServiceKind, ServiceRequest, World } from '../world.ts';

/** What dealers have asked for, request by request and device by device. */
export function requestedServices(routes: Routes, world: World) {
  requests(routes, world);
  devices(routes, world);
}

function requests({ web }: Routes, world: World) {
  const list = <R>(path: string, kind: ServiceKind, no: string, row: (request: ServiceRequest, count: number) => R) =>
    web.get(path, ({ query }) =>
      findServiceRequests(world, kind, query.companyid, query[no]).map(request =>
        row(request, world.deviceServices.filterBy('requestId', request.id).length),
      ),
    );
  list('/esim/getEsimCARequest', 'ca', 'carequestno', ({ id, dealerId, date, validity }, count): ActivationRequest => ({
    carequestid: id,
    distributor: dealerId,
    carequestdate: date,
    carequestqty: count,
    validityperiod: validity,
  }));
  list(
    '/esim/getEsimRenewalRequest',
    'renewal',
    'renewalrequestno',
    ({ id, dealerId, date, validity }, count): RenewalRequest => ({
      renewalrequestid: id,
      distributor: dealerId,
      renewalrequestdate: date,
      renewalrequestqty: count,
      validityperiod: validity,
    }),
  );
  list(
    '/esim/getEsimTopupRequest',
    'topup',
    'topuprequestno',
    ({ id, dealerId, date, validity }, count): TopupRequest => ({
      topuprequestid: id,
      distributor: dealerId,
      topuprequestdate: date,
      topuprequestqty: count,
      topupvalidity: validity,
    }),
  );
  list(
    '/esim/getEsimExtendOneYearRequest',
    'extendoneyear',
    'esimextendoneyearrequestno',
    ({ id, dealerId, date, validity }, count): ExtensionRequest => ({
      extendoneyearrequestid: id,
      distributor: dealerId,
      extendoneyearrequestdate: date,
      extendoneyearrequestqty: count,
      extendoneyearvalidity: validity,
    }),
  );

  for (const [path, kind, no] of [
    ['/esim/getEsimDownloadICCIDno', 'ca', 'carequestid'],
    ['/esim/getRenewalDownloadICCIDno', 'renewal', 'renewalrequestid'],
    ['/esim/getTopupDownloadICCIDno', 'topup', 'topuprequestno'],
    ['/esim//getExtendOneYearDownloadICCIDno', 'extendoneyear', 'esimextendoneyearrequestid'],
  ] as const)
    web.get(path, ({ query }) =>
      findServiceRequests(world, kind, query.companyid, query[no] || '-')
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
        .map(({ imeiNo }) => toEsimDevice(world, world.sim(world.device(imeiNo)!.iccidNo)!)),
    );

  for (const [path, kind, no, name] of [
    ['/esim/deleteEsimCARequest', 'ca', 'carequestno', 'CA'],
    ['/esim/deleteEsimRenewalRequest', 'renewal', 'renewalrequestno', 'Renewal'],
    ['/esim/deleteEsimTopupRequest', 'topup', 'requestid', 'Topup'],
    ['/esim/deleteEsimExtendOneYearRequest', 'extendoneyear', 'requestid', 'Extend One Year'],
  ] as const)
    web.get(path, ({ query }) => {
      const request = world.serviceRequests.filterBy('kind', kind).find(({ id }) => id === query[no]);
      const services = world.deviceServices.filterBy('requestId', request?.id);
      if (!request) return { message: 'Invalid Request No' };
      if (services.some(({ activationDate }) => activationDate)) return { message: `${name} Request Already Activated` };
      services.forEach(world.deviceServices.remove);
      world.serviceRequests.remove(request);
      return { message: `${name} Request Deleted Successfully` };
    });
}

function devices({ web }: Routes, world: World) {
  const row = ({ request, imeiNo, createdBy }: DeviceService): RequestedService => {
    const device = world.device(imeiNo)!;
    const vehicle = world.vehicle(device.vin);
    const company = world.company(vehicle?.companyId ?? device.companyId);
    const { vltdsno, iccidno1, imei, sim1, sim2 } = toEsimDevice(world, world.sim(device.iccidNo)!);
    return {
      renewalrequestid: request.id,
      vltdsno,
      invoiceno: salesInvoiceNoOf(world, device),
      iccidno1,
      imei,
      sim1,
      sim2,
      companyname: company?.name ?? '',
      plateno: vehicle?.record.plateNo ?? '',
      contactno: contactNumberOf(company),
      validityperiod: request.validity,
      renewalrequestdate: request.date,
      renewalrequestby: request.dealerId,
      companyid: device.dealerId,
      createdby: createdBy,
    };
  };

  for (const [kind, list, remove, name] of [
    ['topup', '/esim/getDealerTopupAll', '/esim/deleteSingleEsimTopupRequest', 'Topup'],
    ['extendoneyear', '/esim/getDealerExtendOneYearAll', '/esim/deleteSingleExtendOneYearRequest', 'Extend One Year'],
    ['certificate', '/esim/getDealerCertificateAll', '/esim/deleteSingleCertificateRequest', 'BSNL Certificate'],
  ] as const) {
    web.get(list, ({ query }) =>
      world.serviceRequests
        .filterBy('kind', kind)
        .filter(({ dealerId }) => query.dealer === manufacturerId || query.dealer === dealerId)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
        .map(row),
    );
    web.get(remove, ({ query }) => {
      const service = world.deviceServices.filterBy('requestId', query.requestid).find(({ imeiNo }) => imeiNo === query.imei);
      if (service?.request.kind !== kind) return { message: 'Invalid Request No' };
      if (service.activationDate) return { message: `${name} Request Already Activated` };
      world.deviceServices.remove(service);
      return { message: `${name} Request Deleted Successfully` };
    });
  }
  const status = (service: DeviceService): ServiceStatus => ({
    ...row(service),
    cardactivationdate: service.activationDate,
    cardstatus: serviceStatus(service),
    renewalmessage: world.device(service.imeiNo)!.replacedBy ? 'Device Already Replaced' : '',
  });
  for (const [kind, path] of [
    ['topup', '/esim/getDealerTopupRequestAll'],
    ['extendoneyear', '/esim/getDealerExtendOneYearRequestAll'],
  ] as const)
    web.get(path, ({ query }) =>
      findServiceRequests(world, kind, query.companyid)
        .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
        .map(status),
    );

  /** One that can't be carried out refuses all. */
  const carryOut = (done: { id: string; iccidno: string; comment: string; createdby: string }[]) => {
    const found = done.map(each => {
      const device = world.devices.findBy('iccidNo', each.iccidno);
      const service = world.deviceServices.filterBy('requestId', each.id).find(({ imeiNo }) => imeiNo === device?.imeiNo);
      return { ...each, device: device!, service: service! };
    });
    if (!found.length || found.some(({ service }) => !service)) return 'Invalid ICCID No';
    const refused = found.find(({ service }) => service.activationDate);
    if (refused) return `Already Activated ${refused.device.imeiNo}`;
    for (const { device, service, comment, createdby } of found) {
      activateService(world, service);
      addComment(world, device, comment, createdby);
    }
    return '';
  };
  for (const [path, bulkPath, id, saved] of [
    [
      '/esim/saveEsimTopupStatus',
      '/esim/saveEsimBulkTopupStatus',
      'topuprequestid',
      'Topup Status Updated Successfully',
    ],
    [
      openPaths.extensionStatus,
      '/esim/saveEsimBulkExtendOneYearStatus',
      'extendoneyearrequestid',
      'Extend One Year Status Updated Successfully',
    ],
  ] as const) {
    type Done = Record<'iccidno' | 'comment' | 'createdby', string> & Partial<Record<typeof id, string>>;
    const save = (done: Done[]) => ({
      message: carryOut(done.map(each => ({ ...each, id: each[id] ?? '' }))) || saved,
    });
    web.post<Done>(path, ({ body }) => save([body]));
    web.post<Done[]>(bulkPath, ({ body }) => save(body));
  }
}
