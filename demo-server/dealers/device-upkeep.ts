import type { BackendServer } from '@app/delar-application/device-upkeep/backend-server-credential/backend-server-credential.page';
import type { CommandedVehicle } from '@app/delar-application/device-upkeep/device-commands/device-commands.page';
import type { Firmware } from '@app/delar-application/device-upkeep/firmware-ais140-view/firmware';
import type { OdometerDetail } from '@app/delar-application/device-upkeep/odo-meter-change-details/edit-detail/edit-detail.component';
import type { SimChange } from '@app/delar-application/device-upkeep/sim-change-provider/sim-change-provider.page';
import type { Forwarding } from '@app/delar-application/device-upkeep/third-party-vin/third-party-vin.page';
import type { StockRecord } from '@app/delar-application/device-upkeep/warranty-expiry/warranty-expiry.page';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { formatDate, daysFromNow, formatDateTime } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { giveDeviceToDealer, shownOdometer, removeDevice, setOdometer } from '../world/fleet.ts';
import type { World } from '../world.ts';
import { documentUrl, storeDocument } from '../world/documents.ts';

/** What keeps the devices in order after they were sold. */
export function deviceUpkeep(routes: Routes, world: World) {
  inventory(routes, world);
  firmware(routes, world);
  outsideServers(routes, world);
  corrections(routes, world);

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
  type Papers = Pick<StockRecord, 'dateofpurchase' | 'warrantyexpirydate' | 'agency'>;
  const papers = new Map<string, Papers>();

  web.get('/global/getWarrantyandSimcardno', ({ query }): StockRecord | { message: string } => {
    const device = world.device(query.imeino);
    if (!device) return { message: 'IMEI No Not Available' };
    const { simNo1, simNo2 } = world.sim(device.iccidNo)!;
    const vehicle = world.vehicle(device.vin);
    return {
      dateofpurchase: vehicle?.installedAt.slice(0, 10) ?? '',
      agency: device.dealerId,
      ...papers.get(device.imeiNo),
      warrantyexpirydate: vehicle?.record.warrantyExpiryDate ?? papers.get(device.imeiNo)?.warrantyexpirydate ?? '',
      simcardno1: simNo1,
      simcardno2: simNo2,
      device_model: device.model,
      current_agency: device.dealerId,
      previous_agency: device.previousDealerId ?? '',
    };
  });

  web.post<'imeino' | keyof StockRecord>('/global/saveWarrantyandSimcardno', ({ body }) => {
    const device = world.device(body.imeino);
    if (!device || !world.dealerById(body.current_agency)) return { message: 'Sim Detail Not Updated' };
    const { dateofpurchase, warrantyexpirydate, agency, previous_agency } = body;
    papers.set(device.imeiNo, { dateofpurchase, warrantyexpirydate, agency });
    const record = world.vehicle(device.vin)?.record;
    if (record) {
      const warrantyExpiry = warrantyexpirydate > formatDate(new Date());
      Object.assign(record, { warrantyExpiryDate: warrantyexpirydate, warrantyExpiry, model: body.device_model });
    }
    Object.assign(world.sim(device.iccidNo)!, { simNo1: body.simcardno1, simNo2: body.simcardno2 });
    giveDeviceToDealer(world, device, body.current_agency);
    Object.assign(device, { model: body.device_model, previousDealerId: previous_agency });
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
    createddate: formatDateTime(daysFromNow(days)),
    uploadfile: null,
  }));
  const newestFirst = (state: string) => uploads.filter(upload => upload.state === state).reverse();
  const listed = (found: Firmware[], headers: Record<string, string>) =>
    found.map(upload => ({ ...upload, uploadfile: documentUrl(upload.uploadfile, headers) }));

  web.get('/global/getfirmwarestate', () => states);
  web.get('/global/getfirmwarebackendserver', () => ['State server', 'Test server']);
  web.get('/esim/getFirmwareServiceProvider', () => ['Airtel', 'Vocal']);
  web.get('/global/getFirmwareUploadpassword', ({ query }) => ({
    message: query.password === 'firmware-demo' ? 'Password Correct..' : 'Password Incorrect',
  }));

  web.post<SentFirmware>('/global/savetFirmwareUploadDetails', ({ body }) => {
    const uploadfile = storeDocument(world, body.firmwareuploaddocument);
    uploads.push({ ...body.data, createddate: formatDateTime(new Date()), uploadfile });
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

/** Who devices report to beside the main server. */
function outsideServers({ web }: Routes, world: World) {
  const servers: BackendServer[] = ['City transport', 'State control room'].map((name, i) => ({
    id: i + 1,
    name,
    url: `https://server${i + 1}.example/report`,
    userid: `fleet${i + 1}`,
    password: `outside-demo-${i + 1}`,
    createdby: manufacturerId,
  }));
  web.get('/global/getbackendservercredintials', () => servers);
  web.post<Record<keyof BackendServer, string>>('/global/savebackendservercredintials', ({ body, query }) => {
    const held = servers.find(({ id }) => String(id) === body.id);
    if (body.id && !held) return { message: 'Backend Server Not Available' };
    if (servers.some(server => server !== held && server.name === body.name))
      return { message: 'Backend Server Already Exists' };
    const { name, url, userid, password } = body;
    const server = { id: held?.id ?? servers.length + 1, name, url, userid, password, createdby: query.createdby };
    if (held) Object.assign(held, server);
    else servers.push(server);
    return { message: 'Backend Server Credintial Details Saved Successfully' };
  });

  const receivers = ['Transport department', 'School board'].map((name, i) => ({
    name,
    url: `https://receiver${i + 1}.example/vehicles`,
    vins: world
      .fleet('acme')
      .slice(i * 3, i * 3 + 3 - i)
      .map(({ record }) => record.vin),
  }));
  const receiver = (name: string) => receivers.find(each => each.name === name);
  web.get('/global/getThirdparty', () => receivers.map(({ name }) => name));
  web.get('/global/getThirdpartyVinsAndUrl', ({ query }): Forwarding | undefined => {
    const found = receiver(query.thirdpartyservers);
    return (
      found && {
        thirdpartyurl: found.url,
        thirdpartyvins: found.vins.flatMap(vin => {
          const record = world.vehicle(vin)?.record;
          if (!record) return [];
          const isHeard = record.status !== 'Yet_to_transmit';
          return {
            imeino: record.imeiNo,
            vin,
            plateno: record.plateNo,
            'Data Received': isHeard ? 'Yes' : 'No',
            'Data Sent': isHeard ? 'Yes' : 'No',
            thirdpartyserver: found.name,
            updateddate: isHeard ? formatDateTime(new Date()) : '',
            deletestatus: ',',
          };
        }),
      }
    );
  });
  web.post<'thirdpartyservers' | 'url' | 'imeino'>('/global/saveThirdpartyVins', ({ body }) => {
    const found = receiver(body.thirdpartyservers);
    const vin = world.device(body.imeino)?.vin;
    if (!found || !vin) return { message: 'Imei No is not in a vehicle' };
    if (found.vins.includes(vin)) return { message: 'Vin Already Exists' };
    found.url = body.url;
    found.vins.push(vin);
    return { message: 'third party vin saved successfully' };
  });
  web.post<{ thirdpartyservers: string; vin: string }[]>('/global/DeleteThirdpartyVins', ({ body }) => {
    for (const { thirdpartyservers, vin } of body) {
      const found = receiver(thirdpartyservers);
      if (found) found.vins = found.vins.filter(held => held !== vin);
    }
    return { message: 'third party vins removed successfully' };
  });
}

function corrections({ web }: Routes, world: World) {
  web.post<SimChange[]>('/esim/SimProviderChange', ({ body }) => {
    const unknown = body.find(({ iccidno1 }) => !world.sim(iccidno1));
    if (unknown) return { message: `Invalid ICCID No ${unknown.iccidno1}` };
    for (const { iccidno1, iccidno2: iccidNo2, sim2: simNo2, provider2 } of body)
      Object.assign(world.sim(iccidno1)!, { iccidNo2, simNo2, provider2 });
    return { message: 'Sim Changed Successfully' };
  });

  web.post<'companyid' | 'plateNo' | 'startdate'>('/global/MissingSummaryReport', ({ body }) => ({
    message: world.fleet(body.companyid).some(({ record }) => record.plateNo === body.plateNo)
      ? 'Record Updated Successfully'
      : 'Invalid Company Id or Plate No',
  }));

  const changes = new Map<string, Pick<OdometerDetail, 'formerodometer' | 'changeddate' | 'changedby'>>();
  web.get(openPaths.odometerDetails, ({ query }) => {
    if (!world.company(query.companyid)) return { message: 'Invalid Company Id' };
    return world.fleet(query.companyid).map(({ record, enteredDetails }): OdometerDetail => ({
      imeino: record.imeiNo,
      plateno: record.plateNo,
      odometer: shownOdometer({ record, enteredDetails }),
      formerodometer: '',
      changeddate: '',
      changedby: '',
      ...changes.get(record.imeiNo),
    }));
  });
  web.post<'imeino' | 'odometer' | 'changedby'>(openPaths.odometerChange, ({ body }) => {
    const vehicle = world.vehicle(world.device(body.imeino)?.vin);
    if (!vehicle) return { message: 'Invalid IMEI No' };
    const formerodometer = shownOdometer(vehicle);
    changes.set(body.imeino, { formerodometer, changeddate: formatDateTime(new Date()), changedby: body.changedby });
    setOdometer(vehicle, body.odometer);
    world.events.emit('vehicleReported', vehicle);
    return { message: 'Odometer Changed Successfully' };
  });

  web.post<'serialno' | 'dealer'>(openPaths.boxDealerChange, ({ body }) => {
    const devices = world.devices.filterBy('boxNo', body.serialno);
    if (!devices.length) return { message: 'Invalid Box No' };
    if (!world.dealerById(body.dealer)) return { message: 'Invalid Dealer' };
    for (const device of devices) giveDeviceToDealer(world, device, body.dealer);
    return { message: 'Box Dealer Changed Successfully' };
  });
}
