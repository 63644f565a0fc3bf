import type {
  extensionLine,
  renewalLine,
  topupLine,
} from '@app/delar-application/shared/service-requests/request-lines';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { toEsimDevice, requestService } from '../world/services.ts';
import type { ServiceKind, World } from '../world.ts';

/** A spreadsheet names the device only. */
interface Line {
  imei: string;
  createdby?: string;
}

/** How dealers have the cards of active devices prolonged. */
export function serviceRequests({ web }: Routes, world: World) {
  /** Why one of the devices can't be prolonged now. */
  const refusal = (devices: { imei: string }[]) => {
    if (!devices.length) return 'No devices';
    for (const { imei } of devices) {
      const device = world.device(imei);
      if (!device) return `Invalid IMEI No ${imei}`;
      const { renewalmessage } = toEsimDevice(world, world.sim(device.iccidNo)!);
      if (renewalmessage) return `${renewalmessage}: ${imei}`;
    }
    return '';
  };
  const ask = (kind: ServiceKind, dealerId: string, validity: string, devices: Line[], said: string) => {
    const message = refusal(devices);
    if (message) return { message };
    const imeis = devices.map(({ imei }) => imei);
    for (const [i, service] of requestService(world, { kind, dealerId, validity }, imeis).entries())
      service.createdBy = devices[i].createdby ?? dealerId;
    return { message: said };
  };

  web.post<(ReturnType<typeof renewalLine> & { validityperiod: string })[]>(
    openPaths.renewalRequest,
    ({ query, body }) =>
      ask('renewal', query.dealerid, body[0]?.validityperiod, body, 'Renewal Request Saved Successfully'),
  );
  web.post<{ imei: string }[]>('/esim/saveEsimBulkRenewalRequest', ({ query, body }) =>
    ask('renewal', query.dealerid, query.validityperiod, body, 'Renewal Request Saved Successfully'),
  );
  web.post<{ imei: string }[]>('/esim/saveEsimTopupCheck', ({ body }) => ({ message: refusal(body) || 'Success' }));
  web.post<(ReturnType<typeof topupLine> & { topupvalidity: string })[]>(
    '/esim/saveEsimTopupRequest',
    ({ query, body }) => ask('topup', query.dealerid, body[0]?.topupvalidity, body, 'Topup Request Saved Successfully'),
  );
  web.post<ReturnType<typeof extensionLine>[]>('/esim/saveEsimExtendOneYearRequest', ({ query, body }) =>
    ask('extendoneyear', query.dealerid, '1 Year', body, 'Extend One Year Request Saved Successfully'),
  );
}
