import type { CompanyAddress as FoundAddress } from '@app/delar-application/onboarding/vehicle-form/vehicle-form.component';
import type { ListedCompany, StockedDevice } from '@app/delar-application/shared/dealers/dealer-lists';
import type { DealerRecord } from '@app/delar-application/onboarding/dealer-hierarchy/dealer-tree';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import { manufacturerId } from '../world/dealers.ts';
import {
  addCompany,
  addDevice,
  assignDeviceToCompany,
  startReporting,
  installDevice,
  removeVehicle,
  setOdometer,
} from '../world/fleet.ts';
import { getContactNumber } from '../world/users.ts';
import type { CompanyAddress, Dealer, World } from '../world.ts';

type CompanyForm =
  'companyID' | 'companyName' | 'contactNo' | 'emailId' | 'address' | 'city' | 'countryCode' | 'password';

type FleetManagerForm =
  | 'companyId'
  | 'userName'
  | 'password'
  | 'firstName'
  | 'useraddress1'
  | 'useraddress2'
  | 'userCity'
  | 'userCountry'
  | 'emailId'
  | 'contactNo';

/** Regional transport offices (RTOs), keyed by state. The demo has none for other states. */
const rtoZones = {
  Karnataka: ['KA01 Koramangala', 'KA02 Rajajinagar', 'KA09 Mysuru West', 'KA19 Mangaluru'],
  Kerala: ['KL01 Thiruvananthapuram', 'KL07 Ernakulam'],
  'Tamil Nadu': ['TN01 Chennai Central', 'TN37 Coimbatore South', 'TN59 Madurai North'],
  Riyadh: ['Riyadh Central'],
  Johor: ['Johor Bahru'],
};

/**
 * Adds the routes for creating sub-dealers, customers' companies and vehicles, and for assigning devices to customers.
 */
export function onboarding(routes: Routes, world: World) {
  addDealerRoutes(routes, world);
  addCompanyCreationRoutes(routes, world);
  addCompanyRoutes(routes, world);
  addDeviceRoutes(routes, world);
  addVehicleRoutes(routes, world);
}

function addDealerRoutes({ web }: Routes, world: World) {
  web.get('/global/getrtozones', () => rtoZones);

  web.post<'userId' | 'delaarID' | 'password' | 'dealerName'>(serverPaths.dealerCreation, ({ body }) => {
    const parent = world.dealerById(body.userId);
    if (!parent) return { message: 'Invalid User' };
    if (world.dealerById(body.delaarID)) return { message: 'User id already exists' };
    const { delaarID: id, password, dealerName: name } = body;
    const numberBelowParent = world.dealers.filterBy('parentId', parent.id).length + 1;
    const code = `${parent.code}${numberBelowParent}`;
    world.dealers.add({ id, password, name, code, companyId: id, parentId: parent.id });
    return { message: 'Dealer created successfully' };
  });

  web.get(serverPaths.dealerHierarchy, ({ query }) => {
    const dealer = world.dealerById(query.userId);
    if (!dealer) return [];
    const dealers = [dealer, ...listAllSubDealers(world, dealer)];
    return dealers.map(dealer => toDealerRecord(world, dealer));
  });
}

/** Lists all dealers below this one in the hierarchy, not just its direct sub-dealers. */
const listAllSubDealers = (world: World, { id }: Dealer): Dealer[] =>
  world.dealers.filterBy('parentId', id).flatMap(dealer => [dealer, ...listAllSubDealers(world, dealer)]);

function toDealerRecord(world: World, { id, name, parentId = '' }: Dealer): DealerRecord {
  const devices = world.devices.filterBy('dealerId', id);
  return {
    dealerId: id,
    dealerName: name,
    parentId,
    companies: world.companies.filterBy('dealerId', id).length,
    devices: devices.length,
    stocks: devices.filter(({ vin }) => !vin).length,
  };
}

/**
 * Adds the routes for creating a company in three steps: the company itself, its fleet manager and its administrator.
 */
function addCompanyCreationRoutes({ web }: Routes, world: World) {
  web.post<CompanyForm>('/user/provider/company', ({ body, query }) => {
    const companyId = body.companyID;
    // The app accepts the message under `message`, `Message` or `Error Message`.
    if (world.company(companyId)) {
      const message = 'Company already exist.';
      return { message, 'Error Message': message, CompanyID: companyId };
    }
    const dealer = world.dealers.findBy('companyId', query.providerName);
    const company = addCompany(world, companyId, body.companyName, dealer?.id);
    company.users = [];
    company.phone = body.contactNo;
    company.address = readAddress(body);
    const message = 'Company added successfully.';
    return { message, Message: message, CompanyID: companyId };
  });

  web.post<FleetManagerForm>('/global/newFleetCreation', ({ body }) => {
    const users = world.company(body.companyId)?.users;
    if (users?.some(({ id }) => id === body.userName)) return 'User Already Available';
    users?.push({
      id: body.userName,
      password: body.password,
      email: body.emailId,
      mobileNo: body.contactNo,
      initialPage: 'dashboard',
      details: {
        firstName: body.firstName,
        addressLine1: body.useraddress1,
        addressLine2: body.useraddress2,
        addressCity: body.userCity,
        countryCode: body.userCountry,
      },
    });
    return 'persisted';
  });

  web.post<'companyId' | 'userId' | 'fmid' | 'password'>('/global/companyCreation', ({ body }) => {
    const users = world.company(body.companyId)?.users;
    const fleetManager = users?.find(({ id }) => id === body.fmid);
    if (!users || !fleetManager) return { result: 'failed' };
    // Customers who log in with a phone number have a single user, who is both fleet manager and administrator.
    const hasAdministrator = users.some(({ id }) => id === body.userId);
    // Put the administrator first, because a company's first user counts as its main user.
    if (!hasAdministrator) users.unshift({ ...fleetManager, id: body.userId, password: body.password });
    return { result: 'updated successfully' };
  });
}

function addCompanyRoutes({ web }: Routes, world: World) {
  const listCustomers = (dealerCode: string) =>
    world.companies.filterBy('dealerId', world.dealerByCode(dealerCode)?.id);

  /**
   * Checks whether a company already has this phone number. Confusingly, "Available" means that the number is taken.
   */
  web.get('/global/validate/contact', ({ query }) => {
    const isTaken = world.companies.some(({ id, phone }) => query.contactNo === id || query.contactNo === phone);
    return { message: isTaken ? 'Available' : 'Not Available' };
  });

  web.post<CompanyForm>('/user/provider/editcompany', ({ body }) => {
    const company = world.company(body.companyID);
    if (!company) return { message: 'Invalid Company' };
    company.name = body.companyName;
    if (body.contactNo !== getContactNumber(company)) company.phone = body.contactNo;
    company.address = readAddress(body);
    return { message: 'updated successfully' };
  });

  web.get('/global/getcompanylist', ({ query }) =>
    listCustomers(query.suffix).map((company): WithMoreFields<ListedCompany> => {
      const { countryCode: country, ...address } = company.address;
      return {
        companyId: company.id,
        companyName: company.name,
        contact: getContactNumber(company),
        vehicle_Count: world.fleet(company.id).length,
        password: company.users[0]?.password,
        ...address,
        country,
      };
    }),
  );

  web.get('/global/getDealerAddressInfo', ({ query }): FoundAddress => {
    const company = listCustomers(query.suffix).find(({ id }) => id === query.companyid);
    if (!company) return {};
    return {
      contactno: getContactNumber(company),
      addressemail: company.address.emailId,
      addressline1: company.address.address,
      addresscity: company.address.city,
      countrycode: company.address.countryCode,
    };
  });
}

const readAddress = ({ emailId, address, city, countryCode }: Record<CompanyForm, string>): CompanyAddress => ({
  emailId,
  address,
  city,
  countryCode,
});

/**
 * Adds the routes for adding devices to the inventory, assigning them to customers and sending them their first
 * commands.
 */
function addDeviceRoutes({ web }: Routes, world: World) {
  web.get('/global/getInventorydevice', ({ query }): StockedDevice => {
    const device = world.device(query.imeiNo);
    const sim = world.sim(device?.iccidNo);
    if (!device || !sim) return {};
    return {
      manufacturerName: device.manufacturer,
      modelName: device.model,
      provider: sim.provider1,
      simCardNo: sim.simNo1,
      additionalSimcard1: sim.simNo2,
      additionalProvider1: sim.provider2,
    };
  });

  web.get('/device/validate/info', ({ query: { companyId, imeiNo, simcardNo } }) => {
    const device = world.device(imeiNo);
    const simCard = world.sims.find(({ simNo1 }) => simNo1 === simcardNo);
    const isSimTaken = simCard && simCard.iccidNo !== device?.iccidNo;
    const problems = [];
    if (world.company(companyId)) problems.push('Company Name Already Available');
    if (device?.vin) problems.push('ImeiNo Already Exist');
    if (isSimTaken) problems.push('SimNo Already Exist');
    if (!/^\d{10,}$/.test(simcardNo)) problems.push('SimNo Not Available');
    if (!problems.length) return { message: 'Ok' };
    // Real servers add "Ok" after any problems, but only send the first three texts.
    const maxTexts = 3;
    return { message: [...problems, 'Ok'].slice(0, maxTexts) };
  });

  web.post<'imei' | 'manufactureName' | 'modelName' | 'providerName' | 'simNo' | 'additionalSimcard1' | 'Provider2'>(
    '/simcard/company/branch/inventory',
    ({ body }) => {
      if (world.device(body.imei)) return { result: 'failed', imeiNo: 'exists' };
      if (world.sims.some(({ simNo1 }) => simNo1 === body.simNo)) return { result: 'failed', simCardNo: 'exists' };
      const device = {
        imeiNo: body.imei,
        manufacturer: body.manufactureName,
        model: body.modelName,
        dealerId: manufacturerId,
      };
      const sim = {
        simNo1: body.simNo,
        provider1: body.providerName,
        simNo2: body.additionalSimcard1,
        provider2: body.Provider2,
      };
      addDevice(world, device, sim);
      return { result: 'persisted successfully' };
    },
  );

  web.put<{ imei: string; companyId: string }[]>('/api/vts/superadmin/device', ({ body: [{ imei, companyId }] }) => {
    const device = world.device(imei);
    if (!device || device.vin || !world.company(companyId)) return { devicestatus: 'failed' };
    assignDeviceToCompany(world, device, companyId);
    return { devicestatus: 'persisted' };
  });

  /** Simulates texting the device its first commands, which make a newly installed device start reporting. */
  web.get('/device/initial/smsCommands', ({ query }) => {
    const vehicle = world.vehicle(world.device(query.imeiNo)?.vin);
    if (!vehicle) return { message: 'failed' };
    if (vehicle.record.status === 'Yet_to_transmit') startReporting(world, vehicle);
    return { message: 'success' };
  });
}

/** Adds the routes for installing devices in customers' vehicles, and for deleting vehicles. */
function addVehicleRoutes({ web }: Routes, world: World) {
  web.get('/api/vts/company/fleetmanager/:filter', ({ params }) => {
    const company = world.company(JSON.parse(params.filter).companyID);
    if (!company) return [];
    // The first user is normally the administrator, so leave them out. But if their ID is the same as the company's,
    // they may be the fleet manager of a company that doesn't have an administrator yet.
    const lacksAdministrator = company.users[0]?.id === company.id;
    const fleetManagers = lacksAdministrator ? company.users : company.users.slice(1);
    return fleetManagers.map(({ id }) => ({ fleetManager: id }));
  });
  web.get('/api/vts/superadmin/company/unused/device/:filter', ({ params }) =>
    world.devices
      .filterBy('companyId', JSON.parse(params.filter).companyID)
      .filter(({ vin }) => !vin)
      .map(({ imeiNo }) => ({ imeiNo })),
  );
  web.get('/api/vts/company/assets/validate/vin/:vin', ({ params }) =>
    world.vehicle(params.vin) ? 'available' : 'notavailable',
  );

  web.put<'vin' | 'companyID' | 'imeiNo' | 'plateNo' | 'icon' | 'fleetUser' | 'odometer' | 'mileageInit'>(
    '/api/vts/company/assets',
    ({ body }) => {
      const device = world.device(body.imeiNo);
      if (!device || device.vin || world.vehicle(body.vin)) return 'failed';
      const { companyID: companyId, vin, plateNo, icon } = body;
      const vehicle = installDevice(world, device, { companyId, vin, plateNo, icon });
      const [_administrator, ...fleetManagerIds] = body.fleetUser.split(',');
      vehicle.managerIds = fleetManagerIds;
      vehicle.enteredDetails.mileageInit = body.mileageInit;
      setOdometer(vehicle, body.odometer);
      return 'persisted';
    },
  );

  /** Returns the IDs of the records linked to a vehicle. The app sends them along when it deletes the vehicle. */
  web.get('/api/vts/superadmin/company/assets/deleted/:filter', ({ params }) => {
    const vehicle = world.vehicle(JSON.parse(params.filter).vin);
    // Returned strings are sent as plain text, so add the quotes that make this one valid JSON.
    if (!vehicle) return JSON.stringify('no date');
    const noRecord = 'null';
    return {
      OperatorId: vehicle.operator?.operatorID || noRecord,
      effFrom: noRecord,
      freeformid: noRecord,
      geozones_id: noRecord,
      landmark: noRecord,
      routeid: noRecord,
    };
  });
  web.delete<'vin'>('/api/vts/company/assets', ({ body }) => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle) return 'failed';
    removeVehicle(world, vehicle);
    return 'persisted';
  });
}
