import type {
  buildExtensionLine,
  buildRenewalLine,
  buildTopupLine,
} from '@app/delar-application/shared/service-requests/request-lines';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { findEsimDevice, requestService } from '../world/services.ts';
import type { ServiceKind, World } from '../world.ts';

/** A device whose card is to be renewed, topped up or extended. */
interface RequestedDevice {
  imei: string;
  /** Missing for bulk renewals and top-up checks, which only send IMEIs. */
  createdby?: string;
}

/** Lets dealers request renewals, top-ups and extensions for cards that have already been activated. */
export function serviceRequests({ web }: Routes, world: World) {
  const saveServiceRequest = (
    kind: ServiceKind,
    dealerId: string,
    validity: string,
    devices: RequestedDevice[],
    successMessage: string,
  ) => {
    const deviceError = findDeviceError(world, devices);
    if (deviceError) return { message: deviceError };
    const imeis = devices.map(({ imei }) => imei);
    const services = requestService(world, { kind, dealerId, validity }, imeis);
    for (const [i, service] of services.entries()) service.createdBy = devices[i].createdby ?? dealerId;
    return { message: successMessage };
  };

  web.post<(ReturnType<typeof buildRenewalLine> & { validityperiod: string })[]>(
    serverPaths.renewalRequest,
    ({ query, body }) =>
      saveServiceRequest(
        'renewal',
        query.dealerid,
        body[0]?.validityperiod,
        body,
        'Renewal Request Saved Successfully',
      ),
  );
  web.post<{ imei: string }[]>('/esim/saveEsimBulkRenewalRequest', ({ query, body }) =>
    saveServiceRequest('renewal', query.dealerid, query.validityperiod, body, 'Renewal Request Saved Successfully'),
  );
  web.post<{ imei: string }[]>('/esim/saveEsimTopupCheck', ({ body }) => ({
    message: findDeviceError(world, body) ?? 'Success',
  }));
  web.post<(ReturnType<typeof buildTopupLine> & { topupvalidity: string })[]>(
    '/esim/saveEsimTopupRequest',
    ({ query, body }) =>
      saveServiceRequest('topup', query.dealerid, body[0]?.topupvalidity, body, 'Topup Request Saved Successfully'),
  );
  web.post<ReturnType<typeof buildExtensionLine>[]>('/esim/saveEsimExtendOneYearRequest', ({ query, body }) =>
    saveServiceRequest('extendoneyear', query.dealerid, '1 Year', body, 'Extend One Year Request Saved Successfully'),
  );
}

/** Returns why the cards can't be renewed, topped up or extended right now, or `undefined` if they all can. */
function findDeviceError(world: World, devices: RequestedDevice[]) {
  if (!devices.length) return 'No devices';
  for (const { imei } of devices) {
    const device = world.device(imei);
    if (!device) return `Invalid IMEI No ${imei}`;
    const { renewalmessage } = findEsimDevice(world, device);
    if (renewalmessage) return `${renewalmessage}: ${imei}`;
  }
  return undefined;
}
