import { setTimeout } from 'node:timers/promises';
import type { FittedDevice } from '@app/fleet/settings/diagnosis-user/vts-user-diagnosis/vts-user-diagnosis.component';
import type { Routes } from '../routes.ts';
import type { World } from '../world.ts';

/** What the servers tell about devices when something seems wrong with one. */
export function diagnosis({ web, admin }: Routes, world: World) {
  web.get('/site/mobilealerts', ({ query }): FittedDevice => {
    const device = world.device(world.vehicle(query.vin)?.record.imeiNo);
    const sim = world.sim(device?.iccidNo);
    return device && sim
      ? { manufacture: device.manufacturer, model: device.model, simNo: sim.simNo1 }
      : { manufacture: '', model: '', simNo: '' };
  });

  admin.get('/api/diagnosis/:companyId/:vin', async ({ params }) => {
    await setTimeout(600);
    const record = world.visibleVehicle(params.vin)?.record;
    if (!record) return { result: 'Unknown vehicle' };
    const { plateNo, imeiNo, status, lastUpdDate, gps, gsmSignalStrength, powerSupplyVoltage, batteryvoltage } = record;
    return {
      plateNo,
      imeiNo,
      status,
      lastReport: lastUpdDate,
      satellites: gps,
      signalStrength: gsmSignalStrength,
      power: { vehicle: powerSupplyVoltage ?? 'unknown', battery: batteryvoltage },
    };
  });

  admin.get('/api/PushNotification/:message', () => 'send');

  web.get('/simcard/get/imei/list', () => JSON.stringify(world.devices.map(({ imeiNo }) => imeiNo)));

  /** A text of JSON, inside JSON. */
  web.post<'imeiNo'>('/simcard/get/Diagnosis', ({ body }) => {
    const device = world.device(body.imeiNo);
    const sim = world.sim(device?.iccidNo);
    const record = world.vehicle(device?.vin)?.record;
    const found = device && {
      imeiNo: device.imeiNo,
      manufacturer: device.manufacturer,
      model: device.model,
      sim,
      vehicle: record ? { plateNo: record.plateNo, status: record.status, lastReport: record.lastUpdDate } : 'none',
    };
    return JSON.stringify(JSON.stringify(found ?? null));
  });
}
