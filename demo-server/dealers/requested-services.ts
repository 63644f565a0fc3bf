import type { ActivationRequest } from '@app/delar-application/esim-customers/esim-ca-request/esim-ca-request.page';
import type { ExtensionRequest } from '@app/delar-application/esim-services/device-extend-one-year-request/device-extend-one-year-request.page';
import type { TopupRequest } from '@app/delar-application/esim-services/device-topup-request/device-topup-request.page';
import type { RenewalRequest } from '@app/delar-application/esim-services/esim-device-renewal-request/esim-device-renewal-request.page';
import type { RequestedService } from '@app/delar-application/esim-services/requested-service';
import type { ServiceStatus } from '@app/delar-application/esim-services/service-statuses';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { maker } from '../world/dealers.ts';
import { activate, addComment, esimDevice, requestsOf, statusOf } from '../world/services.ts';
import { salesInvoiceOf } from '../world/supply.ts';
import { contactOf } from '../world/users.ts';
import type { Service, ServiceKind, ServiceRequest, World } from '../world.ts';

/** What dealers have asked for, request by request and device by device. */
export function requestedServices(routes: Routes, world: World) {
  requests(routes, world);
  devices(routes, world);
}

function requests({ web }: Routes, world: World) {
  const list = <R>(path: string, kind: ServiceKind, no: string, row: (request: ServiceRequest, count: number) => R) =>
    web.get(path, ({ query }) =>
      requestsOf(world, kind, query.companyid, query[no]).map(request =>
        row(request, world.services.of('requestId', request.id).length),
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
      requestsOf(world, kind, query.companyid, query[no] || '-')
        .flatMap(({ id }) => world.services.of('requestId', id))
        .map(({ imeiNo }) => esimDevice(world, world.sim(world.device(imeiNo)!.iccidNo)!)),
    );

  for (const [path, kind, no, name] of [
    ['/esim/deleteEsimCARequest', 'ca', 'carequestno', 'CA'],
    ['/esim/deleteEsimRenewalRequest', 'renewal', 'renewalrequestno', 'Renewal'],
    ['/esim/deleteEsimTopupRequest', 'topup', 'requestid', 'Topup'],
    ['/esim/deleteEsimExtendOneYearRequest', 'extendoneyear', 'requestid', 'Extend One Year'],
  ] as const)
    web.get(path, ({ query }) => {
      const request = world.requests.of('kind', kind).find(({ id }) => id === query[no]);
      const services = world.services.of('requestId', request?.id);
      if (!request) return { message: 'Invalid Request No' };
      if (services.some(({ activated }) => activated)) return { message: `${name} Request Already Activated` };
      services.forEach(world.services.remove);
      world.requests.remove(request);
      return { message: `${name} Request Deleted Successfully` };
    });
}

function devices({ web }: Routes, world: World) {
  const row = ({ request, imeiNo, by }: Service): RequestedService => {
    const device = world.device(imeiNo)!;
    const vehicle = world.vehicle(device.vin);
    const company = world.company(vehicle?.companyId ?? device.companyId);
    const { vltdsno, iccidno1, imei, sim1, sim2 } = esimDevice(world, world.sim(device.iccidNo)!);
    return {
      renewalrequestid: request.id,
      vltdsno,
      invoiceno: salesInvoiceOf(world, device),
      iccidno1,
      imei,
      sim1,
      sim2,
      companyname: company?.name ?? '',
      plateno: vehicle?.record.plateNo ?? '',
      contactno: contactOf(company),
      validityperiod: request.validity,
      renewalrequestdate: request.date,
      renewalrequestby: request.dealerId,
      companyid: device.dealerId,
      createdby: by,
    };
  };

  for (const [kind, list, remove, name] of [
    ['topup', '/esim/getDealerTopupAll', '/esim/deleteSingleEsimTopupRequest', 'Topup'],
    ['extendoneyear', '/esim/getDealerExtendOneYearAll', '/esim/deleteSingleExtendOneYearRequest', 'Extend One Year'],
    ['certificate', '/esim/getDealerCertificateAll', '/esim/deleteSingleCertificateRequest', 'BSNL Certificate'],
  ] as const) {
    web.get(list, ({ query }) =>
      world.requests
        .of('kind', kind)
        .filter(({ dealerId }) => query.dealer === maker || query.dealer === dealerId)
        .flatMap(({ id }) => world.services.of('requestId', id))
        .map(row),
    );
    web.get(remove, ({ query }) => {
      const service = world.services.of('requestId', query.requestid).find(({ imeiNo }) => imeiNo === query.imei);
      if (service?.request.kind !== kind) return { message: 'Invalid Request No' };
      if (service.activated) return { message: `${name} Request Already Activated` };
      world.services.remove(service);
      return { message: `${name} Request Deleted Successfully` };
    });
  }
  const status = (service: Service): ServiceStatus => ({
    ...row(service),
    cardactivationdate: service.activated,
    cardstatus: statusOf(service),
    renewalmessage: world.device(service.imeiNo)!.replacedBy ? 'Device Already Replaced' : '',
  });
  for (const [kind, path] of [
    ['topup', '/esim/getDealerTopupRequestAll'],
    ['extendoneyear', '/esim/getDealerExtendOneYearRequestAll'],
  ] as const)
    web.get(path, ({ query }) =>
      requestsOf(world, kind, query.companyid)
        .flatMap(({ id }) => world.services.of('requestId', id))
        .map(status),
    );

  /** One that can't be carried out refuses all. */
  const carryOut = (done: { id: string; iccidno: string; comment: string; createdby: string }[]) => {
    const found = done.map(each => {
      const device = world.devices.first('iccidNo', each.iccidno);
      const service = world.services.of('requestId', each.id).find(({ imeiNo }) => imeiNo === device?.imeiNo);
      return { ...each, device: device!, service: service! };
    });
    if (!found.length || found.some(({ service }) => !service)) return 'Invalid ICCID No';
    const refused = found.find(({ service }) => service.activated);
    if (refused) return `Already Activated ${refused.device.imeiNo}`;
    for (const { device, service, comment, createdby } of found) {
      activate(world, service);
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
