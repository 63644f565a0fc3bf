import { setTimeout as sleep } from 'node:timers/promises';
import type { FittedDevice } from '@app/fleet/settings/diagnosis-user/vts-user-diagnosis/vts-user-diagnosis.component';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import type { Device, World } from '../world.ts';

/** How long a device takes to reply, in milliseconds. */
const deviceReplyTime = 600;

/** Endpoints that help users troubleshoot devices. */
export function addDiagnosisRoutes({ web, admin }: Routes, world: World) {
  web.get('/site/mobilealerts', ({ query }): FittedDevice => {
    const device = world.device(world.vehicle(query.vin)?.record.imeiNo);
    const sim = world.sim(device?.iccidNo);
    if (!device || !sim) return { manufacture: '', model: '', simNo: '' };
    return { manufacture: device.manufacturer, model: device.model, simNo: sim.simNo1 };
  });

  admin.get('/api/diagnosis/:companyId/:vin', async ({ params }) => {
    await sleep(deviceReplyTime);
    const record = world.visibleVehicle(params.vin)?.record;
    if (!record) return { result: 'Unknown vehicle' };
    return {
      plateNo: record.plateNo,
      imeiNo: record.imeiNo,
      status: record.status,
      lastReport: record.lastUpdDate,
      satellites: record.gps,
      signalStrength: record.gsmSignalStrength,
      power: { vehicle: record.powerSupplyVoltage ?? 'unknown', battery: record.batteryvoltage },
    };
  });

  // Reports success without sending anything to a phone.
  admin.get('/api/PushNotification/:message', () => 'send');

  web.get('/simcard/get/imei/list', () => jsonAsPlainText(world.devices.map(({ imeiNo }) => imeiNo)));

  web.post<'imeiNo'>('/simcard/get/Diagnosis', ({ body }) => {
    const device = world.device(body.imeiNo);
    const deviceDiagnosis = device ? buildDiagnosis(device, world) : null;
    // The real server encodes the record twice, so its response is a JSON string that contains more JSON.
    const encodedDiagnosis = JSON.stringify(deviceDiagnosis);
    return jsonAsPlainText(encodedDiagnosis);
  });
}

function buildDiagnosis({ imeiNo, manufacturer, model, iccidNo, vin }: Device, world: World) {
  const record = world.vehicle(vin)?.record;
  return {
    imeiNo,
    manufacturer,
    model,
    sim: world.sim(iccidNo),
    vehicle: record ? { plateNo: record.plateNo, status: record.status, lastReport: record.lastUpdDate } : 'none',
  };
}
