import type { CompanyAddress as FoundAddress } from '@app/delar-application/onboarding/vehicle-form/vehicle-form.component';
import type { ListedCompany, StockedDevice } from '@app/delar-application/shared/dealers/dealer-lists';
import type { DealerRecord } from '@app/delar-application/onboarding/dealer-hierarchy/dealer-tree';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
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
import { contactNumberOf } from '../world/users.ts';
import type { CompanyAddress, Dealer, World } from '../world.ts';

type NewCompany =
  'companyID' | 'companyName' | 'contactNo' | 'emailId' | 'address' | 'city' | 'countryCode' | 'password';

type NewUser =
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

/** Of the other states nobody has entered any. */
const rtoZones = {
  Karnataka: ['KA01 Koramangala', 'KA02 Rajajinagar', 'KA09 Mysuru West', 'KA19 Mangaluru'],
  Kerala: ['KL01 Thiruvananthapuram', 'KL07 Ernakulam'],
  'Tamil Nadu': ['TN01 Chennai Central', 'TN37 Coimbatore South', 'TN59 Madurai North'],
  Riyadh: ['Riyadh Central'],
  Johor: ['Johor Bahru'],
};

/** How dealers register others and their customers, and put these ones' vehicles into service. */
export function onboarding(routes: Routes, world: World) {
  dealers(routes, world);
  companies(routes, world);
  devices(routes, world);
  companyVehicles(routes, world);
}

const addressIn = ({ emailId, address, city, countryCode }: CompanyAddress) => ({
  emailId,
  address,
  city,
  countryCode,
});

/** How a company comes into being: itself, its fleet manager, its administrator. */
function companies({ web }: Routes, world: World) {
  const customers = (suffix: string) => world.companies.filterBy('dealerId', world.dealerBySuffix(suffix)?.id);

  /** "Available" means that somebody has the number already. */
  web.get('/global/validate/contact', ({ query }) => ({
    message: world.companies.some(({ id, phone }) => [id, phone].includes(query.contactNo))
      ? 'Available'
      : 'Not Available',
  }));

  /** Screens read the answer under different keys. */
  web.post<NewCompany>('/user/provider/company', ({ body, query }) => {
    const message = world.company(body.companyID) ? 'Company already exist.' : 'Company added successfully.';
    const CompanyID = body.companyID;
    if (world.company(CompanyID)) return { message, 'Error Message': message, CompanyID };
    const provider = world.dealers.findBy('companyId', query.providerName);
    const company = addCompany(world, body.companyID, body.companyName, provider?.id);
    company.users = [];
    company.phone = body.contactNo;
    company.address = addressIn(body);
    return { message, Message: message, CompanyID };
  });

  web.post<NewCompany>('/user/provider/editcompany', ({ body }) => {
    const company = world.company(body.companyID);
    if (!company) return { message: 'Invalid Company' };
    company.name = body.companyName;
    if (body.contactNo !== contactNumberOf(company)) company.phone = body.contactNo;
    company.address = addressIn(body);
    return { message: 'updated successfully' };
  });

  web.post<NewUser>('/global/newFleetCreation', ({ body }) => {
    const users = world.company(body.companyId)?.users;
    if (users?.some(({ id }) => id === body.userName)) return 'User Already Available';
    const { userName: id, password, emailId: email, contactNo: mobileNo } = body;
    const details = {
      firstName: body.firstName,
      addressLine1: body.useraddress1,
      addressLine2: body.useraddress2,
      addressCity: body.userCity,
      countryCode: body.userCountry,
    };
    users?.push({ id, password, email, mobileNo, initialPage: 'dashboard', details });
    return 'persisted';
  });

  /** The administrator's is the company's own login. Who logs in with a phone is manager and administrator in one. */
  web.post<'companyId' | 'userId' | 'fmid' | 'password'>('/global/companyCreation', ({ body }) => {
    const users = world.company(body.companyId)?.users;
    const manager = users?.find(({ id }) => id === body.fmid);
    if (!users || !manager) return { result: 'failed' };
    if (!users.some(({ id }) => id === body.userId)) {
      users.unshift({ ...manager, id: body.userId, password: body.password });
    }
    return { result: 'updated successfully' };
  });

  web.get('/global/getcompanylist', ({ query }) =>
    customers(query.suffix).map((company): WithMoreFields<ListedCompany> => {
      const { countryCode: country, ...address } = company.address;
      return {
        companyId: company.id,
        companyName: company.name,
        contact: contactNumberOf(company),
        vehicle_Count: world.fleet(company.id).length,
        password: company.users[0]?.password,
        ...address,
        country,
      };
    }),
  );

  web.get('/global/getDealerAddressInfo', ({ query }): FoundAddress => {
    const company = customers(query.suffix).find(({ id }) => id === query.companyid);
    if (!company) return {};
    const { emailId, address, city, countryCode } = company.address;
    return {
      contactno: contactNumberOf(company),
      addressemail: emailId,
      addressline1: address,
      addresscity: city,
      countrycode: countryCode,
    };
  });
}

/** Devices on their way from the inventory to a customer. */
function devices({ web }: Routes, world: World) {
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
    const holder = world.sims.find(({ simNo1 }) => simNo1 === simcardNo);
    const isOthersSim = holder && holder.iccidNo !== device?.iccidNo;
    const said = [
      world.company(companyId) && 'Company Name Already Available',
      device?.vin && 'ImeiNo Already Exist',
      isOthersSim && 'SimNo Already Exist',
      !/^\d{10,}$/.test(simcardNo) && 'SimNo Not Available',
    ].filter(Boolean);
    return { message: said.length ? [...said, 'Ok'].slice(0, 3) : 'Ok' };
  });

  web.post<'imei' | 'manufactureName' | 'modelName' | 'providerName' | 'simNo' | 'additionalSimcard1' | 'Provider2'>(
    '/simcard/company/branch/inventory',
    ({ body }) => {
      if (world.device(body.imei)) return { result: 'failed', imeiNo: 'exists' };
      if (world.sims.some(({ simNo1 }) => simNo1 === body.simNo)) return { result: 'failed', simCardNo: 'exists' };
      const { imei: imeiNo, manufactureName: manufacturer, modelName: model } = body;
      addDevice(
        world,
        { imeiNo, manufacturer, model, dealerId: manufacturerId },
        {
          simNo1: body.simNo,
          provider1: body.providerName,
          simNo2: body.additionalSimcard1,
          provider2: body.Provider2,
        },
      );
      return { result: 'persisted successfully' };
    },
  );

  web.put<{ imei: string; companyId: string }[]>('/api/vts/superadmin/device', ({ body: [{ imei, companyId }] }) => {
    const device = world.device(imei);
    if (!device || device.vin || !world.company(companyId)) return { devicestatus: 'failed' };
    assignDeviceToCompany(world, device, companyId);
    return { devicestatus: 'persisted' };
  });

  /** With these the device begins to report. */
  web.get('/device/initial/smsCommands', ({ query }) => {
    const vehicle = world.vehicle(world.device(query.imeiNo)?.vin);
    if (!vehicle) return { message: 'failed' };
    if (vehicle.record.status === 'Yet_to_transmit') startReporting(world, vehicle);
    return { message: 'success' };
  });
}

/** What a dealer does to the vehicles of one customer. */
function companyVehicles({ web }: Routes, world: World) {
  /** A company that is still being made may have its fleet manager before its administrator. */
  web.get('/api/vts/company/fleetmanager/:asked', ({ params }) => {
    const { id: own, users = [] } = world.company(JSON.parse(params.asked).companyID) ?? {};
    return users.filter(({ id }, i) => i > 0 || id === own).map(({ id }) => ({ fleetManager: id }));
  });

  web.get('/api/vts/superadmin/company/unused/device/:asked', ({ params }) =>
    world.devices
      .filterBy('companyId', JSON.parse(params.asked).companyID)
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
      vehicle.managerIds = body.fleetUser.split(',').slice(1);
      vehicle.enteredDetails.mileageInit = body.mileageInit;
      setOdometer(vehicle, body.odometer);
      return 'persisted';
    },
  );

  web.get('/api/vts/superadmin/company/assets/deleted/:asked', ({ params }) => {
    const vehicle = world.vehicle(JSON.parse(params.asked).vin);
    if (!vehicle) return '"no date"';
    const none = 'null';
    return {
      OperatorId: vehicle.operator?.operatorID || none,
      effFrom: none,
      freeformid: none,
      geozones_id: none,
      landmark: none,
      routeid: none,
    };
  });

  web.delete<'vin'>('/api/vts/company/assets', ({ body }) => {
    const vehicle = world.vehicle(body.vin);
    if (!vehicle) return 'failed';
    removeVehicle(world, vehicle);
    return 'persisted';
  });
}

function dealers({ web }: Routes, world: World) {
  web.get('/global/getrtozones', () => rtoZones);

  web.post<'userId' | 'delaarID' | 'password' | 'dealerName'>(openPaths.dealerCreation, ({ body }) => {
    const parent = world.dealerById(body.userId);
    if (!parent) return { message: 'Invalid User' };
    if (world.dealerById(body.delaarID)) return { message: 'User id already exists' };
    const { delaarID: id, password, dealerName: name } = body;
    const place = world.dealers.filterBy('parentId', parent.id).length + 1;
    world.dealers.add({ id, password, name, suffix: `${parent.suffix}${place}`, companyId: id, parentId: parent.id });
    return { message: 'Dealer created successfully' };
  });

  web.get(openPaths.dealerHierarchy, ({ query }) => {
    const top = world.dealerById(query.userId);
    return top ? [top, ...beneath(top, world)].map(dealer => hierarchyRecord(dealer, world)) : [];
  });
}

const beneath = ({ id }: Dealer, world: World): Dealer[] =>
  world.dealers.filterBy('parentId', id).flatMap(dealer => [dealer, ...beneath(dealer, world)]);

function hierarchyRecord({ id, name, parentId = '' }: Dealer, { companies, devices }: World): DealerRecord {
  const own = devices.filterBy('dealerId', id);
  return {
    dealerId: id,
    dealerName: name,
    parentId,
    companies: companies.filterBy('dealerId', id).length,
    devices: own.length,
    stocks: own.filter(({ vin }) => !vin).length,
  };
}
