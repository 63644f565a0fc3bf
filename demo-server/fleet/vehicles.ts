import type { VehicleRow } from '@app/components/fleet-form/vehicle-form-value';
import { manufacturerId } from '../world/dealers.ts';
import {
  addDevice,
  assignDeviceToCompany,
  installDevice,
  getShownOdometer,
  removeVehicle,
  setOdometer,
} from '../world/fleet.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import type { World } from '../world.ts';
import { addZone } from './zones.ts';

/** Endpoints for listing, adding, updating and removing a fleet's vehicles. */
export function addVehicleRoutes(routes: Routes, world: World) {
  setUnusualValues(world);
  addFormOptionRoutes(routes, world);
  addDeviceRoutes(routes, world);
  addVehicleChangeRoutes(routes, world);
  addVehicleListRoutes(routes, world);
}

/** Endpoints for the vehicle types and fleet managers to choose from in the vehicle form. */
function addFormOptionRoutes({ web }: Routes, world: World) {
  web.get('/device/assettype', () => [
    'CAR',
    'TRUCK',
    'BUS',
    'REFRIGERATOR',
    'BIKE',
    'AUTO',
    'LOADER',
    'GENERATOR',
    'FORKLIFTS',
  ]);

  web.get('/user/fleetmanager', ({ query }) => {
    const fleetManagerIds = world.listFleetManagers(query.companyId).map(({ id }) => id);
    return ['NoFleet', ...fleetManagerIds].map(fleetManager => ({ fleetManager }));
  });
}

/** Endpoints for checking and registering the devices that are installed in new vehicles. */
function addDeviceRoutes({ web }: Routes, world: World) {
  web.post<'imeiNo'>('/device/validate/imei', ({ body: { imeiNo } }) => {
    if (!/^\d+$/.test(imeiNo)) return { message: 'Error' };
    const device = world.device(imeiNo);
    if (!device) return { message: 'Imei Not Available' };
    if (device.vin) return { message: 'Imei Already Available' };
    const sim = world.sim(device.iccidNo);
    return {
      message: 'Imei Available',
      simcardNo: sim?.simNo1,
      deviceManufacturer: device.manufacturer,
      deviceModel: device.model,
      provider: sim?.provider1,
    };
  });

  web.post<'imei' | 'simNo' | 'manufactureName' | 'modelName' | 'providerName'>(
    '/device/branch/inventory',
    ({ body }) => {
      if (world.device(body.imei)) return { result: 'failed', imeiNo: 'exists' };
      const isSimNumberTaken = world.sims.some(({ simNo1 }) => simNo1 === body.simNo);
      if (isSimNumberTaken) return { result: 'failed', simCardNo: 'exists' };
      const isSimNumberValid = /^\d{10,}$/.test(body.simNo);
      if (!isSimNumberValid) return { result: 'failed' };
      const { imei: imeiNo, manufactureName: manufacturer, modelName: model, simNo: simNo1, providerName } = body;
      addDevice(
        world,
        { imeiNo, manufacturer, model, dealerId: manufacturerId, vltdNo: '' },
        { simNo1, provider1: providerName, simNo2: '', provider2: '' },
      );
      return { result: 'persisted successfully' };
    },
  );

  web.post<'imeiNo'>('/device/getimeiDetails', ({ body }) => {
    const device = world.device(body.imeiNo);
    const sim = device && world.sim(device.iccidNo);
    return {
      manufacturerName: device?.manufacturer,
      modelName: device?.model,
      provider: sim?.provider1,
      simCardNo: sim?.simNo1,
    };
  });

  web.post<{ imei: string; companyId: string }[]>('/simcard/assignimei', ({ body: [{ imei, companyId }] }) => {
    const device = world.device(imei);
    if (!device || device.vin) return { devicestatus: 'failed' };
    assignDeviceToCompany(world, device, companyId);
    return { devicestatus: 'persisted' };
  });
}

function addVehicleChangeRoutes({ web }: Routes, world: World) {
  web.get('/device/validate/vin', ({ query }) => (world.vehicle(query.vin) ? 'available' : 'notavailable'));

  web.post<'companyID' | 'vin' | 'odometer' | 'fleetUser' | 'mileageInit' | 'operatorID' | 'plateNo' | 'icon'>(
    '/site/add/vehicle',
    ({ body }) => {
      // The app doesn't always send the device's IMEI, so use the last device assigned to the company that isn't in a
      // vehicle.
      const device = world.devices.filterBy('companyId', body.companyID).findLast(({ vin }) => !vin);
      if (!device || world.vehicle(body.vin)) return 'failed';
      const { companyID: companyId, vin, plateNo, icon } = body;
      const vehicle = installDevice(world, device, { companyId, vin, plateNo, icon });
      vehicle.operator = world.operators.findBy('id', body.operatorID);
      const [_idOfAddingUser, ...managerIds] = splitIds(body.fleetUser);
      vehicle.managerIds = managerIds;
      vehicle.enteredDetails.mileageInit = body.mileageInit;
      setOdometer(vehicle, body.odometer);
      return 'persisted';
    },
  );

  web.post<
    | 'vin'
    | 'plateNo'
    | 'icon'
    | 'odometer'
    | 'checkedUser'
    | 'mileageInit'
    | 'location'
    | 'operatorID'
    | 'EngineHours'
    | 'totalEngineHours'
  >('/site/update/vehicleinfo', ({ body }) => {
    const vehicle = world.vehicle(body.vin);
    // "F" stands for failed, "U" for updated.
    if (!vehicle) return 'F';
    Object.assign(vehicle.record, { plateNo: body.plateNo, icon: body.icon });
    vehicle.operator = world.operators.findBy('id', body.operatorID);
    vehicle.managerIds = splitIds(body.checkedUser);
    const { mileageInit, location, EngineHours, totalEngineHours } = body;
    vehicle.enteredDetails = { mileageInit, location, EngineHours, totalEngineHours };
    setOdometer(vehicle, body.odometer);
    // The edit may have changed which fleet managers can see the vehicle.
    world.events.emit('fleetChanged', vehicle.companyId);
    return 'U';
  });

  web.delete<'vin' | 'operatorId'>('/site/delete/vehicle', ({ body }) => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle) return 'failed';
    // An empty string or 0 means that the vehicle has no operator.
    const hasOperator = !!Number(body.operatorId);
    if (hasOperator) return 'Operator is already Associated';
    removeVehicle(world, vehicle);
    return 'persisted';
  });

  web.post<'vin' | 'location' | 'latlng' | 'companyId' | 'zone' | 'shape'>('/device/addassetlocation', ({ body }) => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle) return { message: 'Failed' };
    vehicle.enteredDetails.location = body.location;
    if (!body.latlng) return { message: 'Success', geozone: 'Failed' };
    const { companyId, zone: name, latlng: latLng, shape } = body;
    const zone = addZone(world, { companyId, name, kind: 'Preferred', latLng, shape });
    return { message: 'Success', geozone: 'Success', geoId: zone.id };
  });
}

function addVehicleListRoutes({ web }: Routes, world: World) {
  const listVehicles = (companyId: string) =>
    world
      .visibleFleet(companyId)
      .map(({ record, operator, managerIds, enteredDetails }): WithMoreFields<VehicleRow> => ({
        vin: record.vin,
        plateNo: record.plateNo,
        imeiNo: record.imeiNo,
        iconUrl: record.icon,
        type: record.icon,
        mileageInit: enteredDetails.mileageInit,
        location: enteredDetails.location,
        engineHours: enteredDetails.EngineHours,
        totalEngineHours: enteredDetails.totalEngineHours,
        odometer: getShownOdometer({ record, enteredDetails }),
        model: record.model,
        make: record.make,
        operator: operator?.operatorID ?? '',
        // Despite its name, `alerts` contains the IDs of the vehicle's fleet managers.
        alerts: managerIds,
      }));
  web.get('/api/vts/company/assets/info/:companyId/:userName', ({ params }) => listVehicles(params.companyId));
  // The hauliers' version of the endpoint above.
  web.get('/global/assetsinfo', ({ query }) => listVehicles(query.companyId));
}

const splitIds = (ids: string) => ids.split(',').filter(Boolean);

/** Gives two vehicles unusual values that the app's forms must be able to handle. */
function setUnusualValues(world: World) {
  const fleet = world.fleet('acme');

  const vehicleAddedByDealer = fleet.at(4);
  if (vehicleAddedByDealer) {
    // Dealers' forms send values like these. "true" means that nothing was entered.
    vehicleAddedByDealer.managerIds = ['acme-ca', 'acme'];
    vehicleAddedByDealer.record.icon = 'Bike';
    Object.assign(vehicleAddedByDealer.enteredDetails, { mileageInit: 'true', odometer: 'true' });
  }

  const vehicleWithMileageAndLocation = fleet.at(9);
  if (vehicleWithMileageAndLocation) {
    vehicleWithMileageAndLocation.managerIds = ['asha', 'ravi'];
    Object.assign(vehicleWithMileageAndLocation.enteredDetails, {
      mileageInit: '12-Diesel-90.5',
      location: '12.9,77.5|Dock 4',
    });
  }
}
