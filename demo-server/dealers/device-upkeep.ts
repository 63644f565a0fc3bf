import type { BackendServer } from '@app/delar-application/device-upkeep/backend-server-credential/backend-server-credential.page';
import type { CommandedVehicle } from '@app/delar-application/device-upkeep/device-commands/device-commands.page';
import type { Firmware } from '@app/delar-application/device-upkeep/firmware-ais140-view/firmware';
import type { OdometerDetail } from '@app/delar-application/device-upkeep/odo-meter-change-details/edit-detail/edit-detail.component';
import type { SimChange } from '@app/delar-application/device-upkeep/sim-change-provider/sim-change-provider.page';
import type { Forwarding } from '@app/delar-application/device-upkeep/third-party-vin/third-party-vin.page';
import type { StockRecord } from '@app/delar-application/device-upkeep/warranty-expiry/warranty-expiry.page';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { StringFields, Routes } from '../routes.ts';
import { daysFromNow, formatDateTime, today } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { giveDeviceToDealer, getShownOdometer, removeDevice, setOdometer } from '../world/fleet.ts';
import { missingValue } from '../world/missing-value.ts';
import type { World } from '../world.ts';
import { buildDocumentUrl, storeDocument } from '../world/documents.ts';

/**
 * Adds the routes for maintaining device records, uploading firmware and forwarding vehicle data to external servers.
 */
export function deviceUpkeep(routes: Routes, world: World) {
  addStockRecordRoutes(routes, world);
  addFirmwareRoutes(routes, world);
  addBackendServerRoutes(routes);
  addForwardingRoutes(routes, world);
  addOdometerRoutes(routes, world);
  addCorrectionRoutes(routes, world);
  addCommandedVehicleRoute(routes, world);
}

function addStockRecordRoutes({ web }: Routes, world: World) {
  /**
   * The purchase date, warranty date and agency that users have entered for each device, keyed by IMEI. Once a device
   * is installed, its vehicle's warranty date takes precedence over the entered one.
   */
  const enteredRecords = new Map<string, Pick<StockRecord, 'dateofpurchase' | 'warrantyexpirydate' | 'agency'>>();

  web.get('/global/getWarrantyandSimcardno', ({ query }): StockRecord | { message: string } => {
    const device = world.device(query.imeino);
    if (!device) return { message: 'IMEI No Not Available' };
    const { simNo1, simNo2 } = world.sim(device.iccidNo)!;
    const vehicle = world.vehicle(device.vin);
    const enteredRecord = enteredRecords.get(device.imeiNo);
    return {
      dateofpurchase: enteredRecord?.dateofpurchase ?? vehicle?.installedAt.slice(0, 10) ?? '',
      agency: enteredRecord?.agency ?? device.dealerId,
      warrantyexpirydate: vehicle?.record.warrantyExpiryDate ?? enteredRecord?.warrantyexpirydate ?? '',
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
    enteredRecords.set(device.imeiNo, {
      dateofpurchase: body.dateofpurchase,
      warrantyexpirydate: body.warrantyexpirydate,
      agency: body.agency,
    });
    const vehicleRecord = world.vehicle(device.vin)?.record;
    if (vehicleRecord) {
      vehicleRecord.warrantyExpiryDate = body.warrantyexpirydate;
      vehicleRecord.warrantyExpiry = body.warrantyexpirydate > today();
      vehicleRecord.model = body.device_model;
    }
    const sim = world.sim(device.iccidNo)!;
    sim.simNo1 = body.simcardno1;
    sim.simNo2 = body.simcardno2;
    device.model = body.device_model;
    // `giveDeviceToDealer` may also set the previous dealer, so call it before storing the one that the user entered.
    giveDeviceToDealer(world, device, body.current_agency);
    device.previousDealerId = body.previous_agency;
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

interface FirmwareForm {
  firmwareuploaddocument: File;
  data: Omit<Firmware, 'createddate' | 'uploadfile'>;
}

function addFirmwareRoutes({ web }: Routes, world: World) {
  const states = ['Karnataka', 'Kerala', 'Tamil Nadu', 'Maharashtra'];
  /** Oldest first. */
  const uploads = [40, 25, 9, 3].map((daysAgo, i): Firmware => ({
    manufacture: ['QENTA', 'BRENK'][i % 2],
    serviceprovider: 'Airtel',
    state: states[i % 2],
    backendserver: 'State server',
    reason: i === 3 ? '' : 'Emergency button',
    createddate: formatDateTime(daysFromNow(-daysAgo)),
    uploadfile: null,
  }));
  const listUploads = (state: string, headers: StringFields) =>
    uploads
      .filter(upload => upload.state === state)
      .map(upload => ({ ...upload, uploadfile: buildDocumentUrl(upload.uploadfile, headers) }))
      .reverse();

  web.get('/global/getfirmwarestate', () => states);
  web.get('/global/getfirmwarebackendserver', () => ['State server', 'Test server']);
  web.get('/esim/getFirmwareServiceProvider', () => ['Airtel', 'Vocal']);
  web.get('/global/getFirmwareUploadpassword', ({ query }) => ({
    message: query.password === 'firmware-demo' ? 'Password Correct..' : 'Password Incorrect',
  }));

  web.post<FirmwareForm>('/global/savetFirmwareUploadDetails', ({ body }) => {
    const uploadfile = storeDocument(world, body.firmwareuploaddocument);
    uploads.push({ ...body.data, createddate: formatDateTime(new Date()), uploadfile });
    return { message: 'Firmware Upload Successfully' };
  });
  web.get('/global/getFirmwareUploadDetails', ({ query, headers }) => listUploads(query.state, headers));
  web.get('/global/getMaxFirmwareUploadDetails', ({ headers }) =>
    states.flatMap(state => listUploads(state, headers).slice(0, 1)),
  );
}

/** Adds the routes for managing the URLs and logins of external servers, such as those run by authorities. */
function addBackendServerRoutes({ web }: Routes) {
  const servers: BackendServer[] = ['City transport', 'State control room'].map((name, i) => ({
    id: i + 1,
    name,
    url: `https://server${i + 1}.example/report`,
    userid: `fleet${i + 1}`,
    password: `outside-demo-${i + 1}`,
    createdby: manufacturerId,
  }));

  web.get('/global/getbackendservercredintials', () => servers);
  /** Updates the external server with the given ID, or adds a new one if the ID is empty. */
  web.post<Record<keyof BackendServer, string>>('/global/savebackendservercredintials', ({ body, query }) => {
    const existingServer = servers.find(({ id }) => String(id) === body.id);
    if (body.id && !existingServer) return { message: 'Backend Server Not Available' };
    const isNameTaken = servers.some(server => server !== existingServer && server.name === body.name);
    if (isNameTaken) return { message: 'Backend Server Already Exists' };

    const { name, url, userid, password } = body;
    const details = { name, url, userid, password, createdby: query.createdby };
    if (existingServer) Object.assign(existingServer, details);
    else servers.push({ id: servers.length + 1, ...details });
    return { message: 'Backend Server Credintial Details Saved Successfully' };
  });
}

/** Adds the routes for choosing which vehicles' data is forwarded to third parties, such as a school board. */
function addForwardingRoutes({ web }: Routes, world: World) {
  const vins = world.fleet('acme').map(({ record }) => record.vin);
  const thirdParties = [
    { name: 'Transport department', url: 'https://receiver1.example/vehicles', vins: vins.slice(0, 3) },
    { name: 'School board', url: 'https://receiver2.example/vehicles', vins: vins.slice(3, 5) },
  ];
  const findThirdParty = (name: string) => thirdParties.find(thirdParty => thirdParty.name === name);

  web.get('/global/getThirdparty', () => thirdParties.map(({ name }) => name));
  web.get('/global/getThirdpartyVinsAndUrl', ({ query }): Forwarding | undefined => {
    const thirdParty = findThirdParty(query.thirdpartyservers);
    if (!thirdParty) return undefined;
    const records = thirdParty.vins.flatMap(vin => world.vehicle(vin)?.record ?? []);
    return {
      thirdpartyurl: thirdParty.url,
      thirdpartyvins: records.map(record => {
        const hasReported = record.status !== 'Yet_to_transmit';
        return {
          imeino: record.imeiNo,
          vin: record.vin,
          plateno: record.plateNo,
          'Data Received': hasReported ? 'Yes' : 'No',
          'Data Sent': hasReported ? 'Yes' : 'No',
          thirdpartyserver: thirdParty.name,
          updateddate: hasReported ? formatDateTime(new Date()) : '',
          deletestatus: missingValue,
        };
      }),
    };
  });

  web.post<'thirdpartyservers' | 'url' | 'imeino'>('/global/saveThirdpartyVins', ({ body }) => {
    const thirdParty = findThirdParty(body.thirdpartyservers);
    const vin = world.device(body.imeino)?.vin;
    if (!thirdParty || !vin) return { message: 'Imei No is not in a vehicle' };
    if (thirdParty.vins.includes(vin)) return { message: 'Vin Already Exists' };
    thirdParty.url = body.url;
    thirdParty.vins.push(vin);
    return { message: 'third party vin saved successfully' };
  });
  web.post<{ thirdpartyservers: string; vin: string }[]>('/global/DeleteThirdpartyVins', ({ body }) => {
    for (const { thirdpartyservers, vin: removedVin } of body) {
      const thirdParty = findThirdParty(thirdpartyservers);
      if (thirdParty) thirdParty.vins = thirdParty.vins.filter(vin => vin !== removedVin);
    }
    return { message: 'third party vins removed successfully' };
  });
}

function addOdometerRoutes({ web }: Routes, world: World) {
  /** The back office's latest odometer correction for each vehicle, keyed by IMEI. */
  const lastChanges = new Map<string, Pick<OdometerDetail, 'formerodometer' | 'changeddate' | 'changedby'>>();
  const emptyChange = { formerodometer: '', changeddate: '', changedby: '' };

  web.get(serverPaths.odometerDetails, ({ query }) => {
    if (!world.company(query.companyid)) return { message: 'Invalid Company Id' };
    return world.fleet(query.companyid).map((vehicle): OdometerDetail => ({
      imeino: vehicle.record.imeiNo,
      plateno: vehicle.record.plateNo,
      odometer: getShownOdometer(vehicle),
      ...(lastChanges.get(vehicle.record.imeiNo) ?? emptyChange),
    }));
  });
  web.post<'imeino' | 'odometer' | 'changedby'>(serverPaths.odometerChange, ({ body }) => {
    const vehicle = world.vehicle(world.device(body.imeino)?.vin);
    if (!vehicle) return { message: 'Invalid IMEI No' };
    lastChanges.set(body.imeino, {
      formerodometer: getShownOdometer(vehicle),
      changeddate: formatDateTime(new Date()),
      changedby: body.changedby,
    });
    setOdometer(vehicle, body.odometer);
    world.events.emit('vehicleChanged', vehicle);
    return { message: 'Odometer Changed Successfully' };
  });
}

function addCorrectionRoutes({ web }: Routes, world: World) {
  web.post<SimChange[]>('/esim/SimProviderChange', ({ body }) => {
    const invalidRow = body.find(({ iccidno1 }) => !world.sim(iccidno1));
    if (invalidRow) return { message: `Invalid ICCID No ${invalidRow.iccidno1}` };
    for (const { iccidno1, iccidno2, sim2, provider2 } of body) {
      const sim = world.sim(iccidno1)!;
      sim.iccidNo2 = iccidno2;
      sim.simNo2 = sim2;
      sim.provider2 = provider2;
    }
    return { message: 'Sim Changed Successfully' };
  });

  web.post<'companyid' | 'plateNo' | 'startdate'>('/global/MissingSummaryReport', ({ body }) => {
    // There's nothing to create here: the demo server calculates summaries when a report is opened, so none are ever
    // missing.
    const isKnownVehicle = world.fleet(body.companyid).some(({ record }) => record.plateNo === body.plateNo);
    return { message: isKnownVehicle ? 'Record Updated Successfully' : 'Invalid Company Id or Plate No' };
  });

  web.post<'serialno' | 'dealer'>(serverPaths.boxDealerChange, ({ body }) => {
    const devices = world.devices.filterBy('boxNo', body.serialno);
    if (!devices.length) return { message: 'Invalid Box No' };
    if (!world.dealerById(body.dealer)) return { message: 'Invalid Dealer' };
    for (const device of devices) giveDeviceToDealer(world, device, body.dealer);
    return { message: 'Box Dealer Changed Successfully' };
  });
}

/**
 * Adds the route that lists the vehicles users can send commands to. `:filter` is JSON that contains the company ID.
 */
function addCommandedVehicleRoute({ web }: Routes, world: World) {
  web.get('/api/vts/superadmin/company/assets/:filter', ({ params }) =>
    world.fleet(JSON.parse(params.filter).companyid).map(({ record }): CommandedVehicle => ({
      imei: record.imeiNo,
      devicetype: record.make!,
      model: record.model!,
      plateNo: record.plateNo,
    })),
  );
}
