import type { CommandedVehicle } from '@app/delar-application/devices/device-commands/device-commands.page';
import type { Firmware } from '@app/delar-application/devices/firmware-ais140-view/firmware';
import type { StockRecord } from '@app/delar-application/devices/warranty-expiry/warranty-expiry.page';
import type { Routes } from '../routes.ts';
import { dateStamp, daysFromNow, stamp } from '../stamp.ts';
import { removeDevice } from '../world/fleet.ts';
import type { World } from '../world.ts';
import { linkTo, store } from './esim-supply.ts';

/** What keeps the devices in order after they were sold. */
export function deviceUpkeep(routes: Routes, world: World) {
  inventory(routes, world);
  firmware(routes, world);

  routes.web.get('/api/vts/superadmin/company/assets/:asked', ({ params }) =>
    world.fleet(JSON.parse(params.asked).companyid).map(({ record }): CommandedVehicle => ({
      imei: record.imeiNo,
      devicetype: record.make!,
      model: record.model!,
      plateNo: record.plateNo,
    })),
  );
}

function inventory({ web }: Routes, world: World) {
  /** Kept nowhere else; a vehicle has its own warranty. */
  type Papers = Pick<StockRecord, 'dateofpurchase' | 'warrantyexpirydate' | 'agency' | 'previous_agency'>;
  const papers = new Map<string, Papers>();

  web.get('/global/getWarrantyandSimcardno', ({ query }): StockRecord | { message: string } => {
    const device = world.device(query.imeino);
    if (!device) return { message: 'IMEI No Not Available' };
    const { simNo1, simNo2 } = world.sim(device.iccidNo)!;
    const vehicle = world.vehicle(device.vin);
    return {
      dateofpurchase: vehicle?.installed.slice(0, 10) ?? '',
      agency: device.dealerId,
      previous_agency: '',
      ...papers.get(device.imeiNo),
      warrantyexpirydate: vehicle?.record.warrantyExpiryDate ?? papers.get(device.imeiNo)?.warrantyexpirydate ?? '',
      simcardno1: simNo1,
      simcardno2: simNo2,
      device_model: device.model,
      current_agency: device.dealerId,
    };
  });

  web.post<'imeino' | keyof StockRecord>('/global/saveWarrantyandSimcardno', ({ body }) => {
    const device = world.device(body.imeino);
    if (!device || !world.dealerById(body.current_agency)) return { message: 'Sim Detail Not Updated' };
    const { dateofpurchase, warrantyexpirydate, agency, previous_agency } = body;
    papers.set(device.imeiNo, { dateofpurchase, warrantyexpirydate, agency, previous_agency });
    const record = world.vehicle(device.vin)?.record;
    if (record) {
      const warrantyExpiry = warrantyexpirydate > dateStamp(new Date());
      Object.assign(record, { warrantyExpiryDate: warrantyexpirydate, warrantyExpiry, model: body.device_model });
    }
    Object.assign(world.sim(device.iccidNo)!, { simNo1: body.simcardno1, simNo2: body.simcardno2 });
    world.devices.change(device, { model: body.device_model, dealerId: body.current_agency });
    return { message: 'Sim Detail Updated Successfully' };
  });

  web.delete('/global/deleteImeinoFromInventory', ({ query }) => {
    const device = world.device(query.imeino);
    if (!device) return { message: 'IMEI No Not Available' };
    if (device.vin) return { message: 'IMEI No is assigned to a vehicle' };
    removeDevice(world, device);
    return { message: 'IMEI No Deleted Successfully' };
  });
}

interface SentFirmware {
  firmwareuploaddocument: File;
  data: Omit<Firmware, 'createddate' | 'uploadfile'>;
}

function firmware({ web }: Routes, world: World) {
  const states = ['Karnataka', 'Kerala', 'Tamil Nadu', 'Maharashtra'];
  const uploads = [-40, -25, -9, -3].map((days, i): Firmware => ({
    manufacture: ['QENTA', 'BRENK'][i % 2],
    serviceprovider: 'Airtel',
    state: states[i % 2],
    backendserver: 'State server',
    reason: i === 3 ? '' : 'Emergency button',
    createddate: stamp(daysFromNow(days)),
    uploadfile: null,
  }));
  const newestFirst = (state: string) => uploads.filter(upload => upload.state === state).reverse();
  const listed = (found: Firmware[], headers: Record<string, string>) =>
    found.map(upload => ({ ...upload, uploadfile: linkTo(upload.uploadfile, headers) }));

  web.get('/global/getfirmwarestate', () => states);
  web.get('/global/getfirmwarebackendserver', () => ['State server', 'Test server']);
  web.get('/esim/getFirmwareServiceProvider', () => ['Airtel', 'Vocal']);
  web.get('/global/getFirmwareUploadpassword', ({ query }) => ({
    message: query.password === 'firmware-demo' ? 'Password Correct..' : 'Password Incorrect',
  }));

  web.post<SentFirmware>('/global/savetFirmwareUploadDetails', ({ body }) => {
    const uploadfile = store(world, body.firmwareuploaddocument);
    uploads.push({ ...body.data, createddate: stamp(new Date()), uploadfile });
    return { message: 'Firmware Upload Successfully' };
  });
  web.get('/global/getMaxFirmwareUploadDetails', ({ headers }) =>
    listed(
      states.flatMap(state => newestFirst(state).slice(0, 1)),
      headers,
    ),
  );
  web.get('/global/getFirmwareUploadDetails', ({ query, headers }) => listed(newestFirst(query.state), headers));
}
