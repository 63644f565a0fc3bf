import type {
  ActivationRequest,
  BoughtDevice,
} from '@app/delar-application/sensorise-supply/dealer-detail/dealer-detail.page';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { request } from '../world/services.ts';
import type { World } from '../world.ts';

/** The way of devices whose cards one provider makes, up to their activation. */
export function sensoriseSupply(routes: Routes, world: World) {
  activations(routes, world);
}

function activations({ web }: Routes, world: World) {
  const asked = (imei: string) => world.services.of('imeiNo', imei).find(({ request: { kind } }) => kind === 'ca');

  web.get('/sensorise/getDealerInvoice', ({ query }) =>
    world.salesInvoices.of('dealerId', query.dealer).map(({ no }) => no),
  );
  web.get(openPaths.boughtDevices, ({ query }) =>
    world.salesInvoices.first('no', query.invoiceno)?.dealerId === query.dealer
      ? world.boxes
          .of('invoiceNo', query.invoiceno)
          .filter(({ no }) => !query.serialno || no === query.serialno)
          .flatMap(({ no }) => world.devices.of('boxNo', no))
          .map(({ iccidNo, vltdNo, imeiNo }): BoughtDevice => ({
            iccidno: iccidNo,
            vltdsno: vltdNo,
            imei: imeiNo,
            carequestdate: asked(imeiNo)?.request.date ?? null,
            createdby: query.dealer,
          }))
      : [],
  );

  web.post<ActivationRequest[]>('/sensorise/saveSensoriseCARequest', ({ body }) => {
    const imeis = body.map(({ imei }) => imei);
    if (!imeis.length || imeis.some(imei => !world.device(imei) || asked(imei))) return { message: 'Invalid IMEI' };
    request(world, { kind: 'ca', dealerId: world.device(imeis[0])!.dealerId, validity: '1 Year' }, imeis);
    return { message: 'CA Request Saved Successfully' };
  });
}
