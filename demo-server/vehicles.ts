/*
 * Handles a device's way from stock into a vehicle, and the later changes to that vehicle. A
 * device is first registered together with its SIM card, then assigned to a company, and only then
 * can a vehicle be added, which takes a device assigned to that company. Devices, SIM cards and
 * vehicles are in the shared world, while the notes about vehicles are in a map that only these
 * routes can reach.
 */
import { addVehicle } from './fleet.ts';
import type { Routes } from './routes.ts';
import { daysFromNow, dateStamp } from './stamp.ts';
import type { World } from './world.ts';

/** What a company notes down about a vehicle, beside its live state. */
interface Notes {
  alerts: string[];
  mileageInit: string;
  location: string;
  operator: string;
  engineHours: string;
  totalEngineHours: string;
}

/**
 * Only ever spread into new objects, never stored in the map itself. That's why a route can change
 * one vehicle's notes in place without affecting these defaults.
 */
const noNotes: Notes = {
  alerts: [],
  mileageInit: '',
  location: '',
  operator: '',
  engineHours: '',
  totalEngineHours: '',
};

/** Devices on their way from the inventory into a company's vehicles, and these vehicles. */
export function vehicles({ web }: Routes, world: World) {
  // Keyed by VIN. Vehicles that weren't added or updated through these routes have no entry.
  const notes = new Map<string, Notes>();
  const findDevice = (imeiNo: string) => world.devices.find(device => device.imeiNo === imeiNo);
  const findVehicle = (vin: string) => world.vehicles.find(({ record }) => record.vin === vin);
  const simOf = (iccidNo: string) => world.sims.find(sim => sim.iccidNo === iccidNo);
  // Splits a comma-separated list and drops empty parts, so "a,,b" gives two entries.
  const list = (text: string) => text.split(',').filter(Boolean);

  web.get('/device/assettype', () => ['CAR', 'TRUCK', 'BUS', 'REFRIGERATOR', 'BIKE', 'AUTO', 'LOADER', 'GENERATOR']);

  web.get('/user/fleetmanager', ({ query }) => {
    const company = world.companies.find(({ id }) => id === query.companyId);
    // Skips the company's first user, who is the fleet owner. An unknown company gets just the
    // "NoFleet" entry.
    return ['NoFleet', ...(company?.users.slice(1).map(({ id }) => id) ?? [])].map(fleetManager => ({ fleetManager }));
  });

  // A device can be used if it's in stock and has no VIN yet. The SIM details are `undefined` if
  // its card isn't found.
  web.post('/device/validate/imei', ({ body: { imeiNo } }) => {
    if (!/^\d+$/.test(imeiNo)) return { message: 'Error' };
    const device = findDevice(imeiNo);
    if (!device) return { message: 'Imei Not Available' };
    if (device.vin) return { message: 'Imei Already Available' };
    const sim = simOf(device.iccidNo);
    return {
      message: 'Imei Available',
      simcardNo: sim?.simNo1,
      deviceManufacturer: device.manufacturer,
      deviceModel: device.model,
      provider: sim?.provider1,
    };
  });

  // All checks come before the first change, so a rejected request leaves neither a SIM card nor a
  // device behind. The new ICCID is stored in both records, which is how `simOf` gets from a
  // device to its card.
  web.post('/device/branch/inventory', ({ body }) => {
    if (findDevice(body.imei)) return { result: 'failed', imeiNo: 'exists' };
    if (world.sims.some(({ simNo1 }) => simNo1 === body.simNo)) return { result: 'failed', simCardNo: 'exists' };
    if (!/^\d{10,}$/.test(body.simNo)) return { result: 'failed' };
    const iccidNo = `8991${world.random.digits(15)}`;
    world.sims.push({
      iccidNo,
      simNo1: body.simNo,
      provider1: body.providerName,
      simNo2: '',
      provider2: '',
      validUntil: dateStamp(daysFromNow(365)),
    });
    world.devices.push({
      imeiNo: body.imei,
      manufacturer: body.manufactureName,
      model: body.modelName,
      iccidNo,
      dealerId: 'north',
      vltdNo: '',
      boxNo: '',
      slotNo: '',
    });
    return { result: 'persisted successfully' };
  });

  web.post('/device/getimeiDetails', ({ body }) => {
    const device = findDevice(body.imeiNo);
    const sim = device && simOf(device.iccidNo);
    return {
      manufacturerName: device?.manufacturer,
      modelName: device?.model,
      provider: sim?.provider1,
      simCardNo: sim?.simNo1,
    };
  });

  // Only handles the first assignment in the list. A device that's already in a vehicle is
  // refused.
  web.post<{ imei: string; companyId: string }[]>('/simcard/assignimei', ({ body: [{ imei, companyId }] }) => {
    const device = findDevice(imei);
    if (!device || device.vin) return { devicestatus: 'failed' };
    device.companyId = companyId;
    // The next vehicle of the company gets the device that was assigned last.
    world.devices.push(...world.devices.splice(world.devices.indexOf(device), 1));
    return { devicestatus: 'persisted' };
  });

  web.get('/device/validate/vin', ({ query }) => (findVehicle(query.vin) ? 'available' : 'notavailable'));

  web.post('/site/add/vehicle', ({ body }) => {
    // Relies on the order set by `/device/assignimei`'s counterpart above: if devices A, B and C
    // are free and A is assigned last, the order becomes B, C, A, and the search from the end
    // finds A.
    const device = world.devices.findLast(({ companyId, vin }) => companyId === body.companyID && !vin);
    if (!device || findVehicle(body.vin)) return 'failed';
    const { companyID: companyId, vin, plateNo, icon } = body;
    const record = addVehicle(world, device, { companyId, vin, plateNo, icon, status: 'Yet_to_transmit' });
    // The record counts in thousandths of the unit used in requests, so 120 is stored as 120000.
    // The asset list divides by 1000 again.
    record.odometer = Number(body.odometer) * 1000;
    // Leaves out the first name in `fleetUser`, so "x,a,b" is noted as "a" and "b". The update
    // route below keeps all names in its list.
    notes.set(vin, {
      ...noNotes,
      alerts: list(body.fleetUser).slice(1),
      mileageInit: body.mileageInit,
      operator: body.operatorID,
    });
    return 'persisted';
  });

  web.post('/site/update/vehicleinfo', ({ body }) => {
    const vehicle = findVehicle(body.vin);
    if (!vehicle) return 'F';
    Object.assign(vehicle.record, { plateNo: body.plateNo, icon: body.icon, odometer: Number(body.odometer) * 1000 });
    // Replaces the notes as a whole instead of merging them, so a field that's missing from the
    // request loses its earlier value.
    notes.set(body.vin, {
      alerts: list(body.checkedUser),
      mileageInit: body.mileageInit,
      location: body.location,
      operator: body.operatorID,
      engineHours: body.EngineHours,
      totalEngineHours: body.totalEngineHours,
    });
    return 'U';
  });

  web.delete('/site/delete/vehicle', ({ body }) => {
    const vehicle = findVehicle(body.vin);
    if (!vehicle) return 'failed';
    // Any number other than zero blocks the deletion, e.g. "7". Both "0" and text that isn't a
    // number let it go ahead.
    if (Number(body.operatorId)) return 'Operator is already Associated';
    world.vehicles.splice(world.vehicles.indexOf(vehicle), 1);
    const device = findDevice(vehicle.record.imeiNo);
    // Makes the device available again. It keeps its `companyId`, so the company's next vehicle
    // can get it without a new assignment.
    if (device) device.vin = undefined;
    return 'persisted';
  });

  web.get('/api/vts/company/assets/info/:companyId/:userName', ({ params }) =>
    world.vehicles
      .filter(({ companyId }) => companyId === params.companyId)
      .map(({ record }) => ({
        vin: record.vin,
        plateNo: record.plateNo,
        imeiNo: record.imeiNo,
        iconUrl: record.icon,
        type: record.icon,
        odometer: Math.round(record.odometer / 1000),
        model: record.model,
        make: record.make,
        ...(notes.get(record.vin) ?? noNotes),
      })),
  );

  web.post('/device/addassetlocation', ({ body }) => {
    const noted = notes.get(body.vin);
    if (!noted) return { message: 'Failed' };
    // Changes the stored notes directly, and does so even if `latlng` is missing and the geozone
    // is reported as failed.
    noted.location = body.location;
    return { message: 'Success', geozone: body.latlng ? 'Success' : 'Failed', geoId: world.random.whole(1000, 9999) };
  });

  web.post('/zone/geozone/vehicle/associate', () => 'Success');
}
