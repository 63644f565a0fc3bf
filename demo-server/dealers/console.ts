import type { Profile } from '@app/delar-application/console/profile-detail/profile-detail.page';
import type { InstalledDevice } from '@app/delar-application/console/sales-report/installation';
import type { ExpiringDevice } from '@app/delar-application/console/subscription/expiry';
import type { ReceivedVehicle } from '@app/delar-application/shared/dealers/dealer-lists';
import { dealerMenu } from '../../src/app/menu.ts';
import type { DealerLogin, InventoryDevice } from '@app/services/session/login-response';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import { today, addYear } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { removeDevice } from '../world/fleet.ts';
import { defaultUserDetails, getContactNumber, getUserDetails, getLogoPath } from '../world/users.ts';
import type { Company, Dealer, Device, User, Vehicle, World } from '../world.ts';

/** Adds endpoints for dealer logins, profiles, installation reports and subscriptions, and for deleting devices. */
export function dealerConsole(routes: Routes, world: World) {
  addLoginRoutes(routes, world);
  addProfileRoute(routes, world);
  addInstallationRoutes(routes, world);
  addSubscriptionRoutes(routes, world);

  routes.web.delete('/global/delete/imei', ({ query }) => {
    const device = world.device(query.imeiNo);
    if (!device) return { message: 'Invalid IMEI' };
    removeDevice(world, device);
    return { message: 'success' };
  });
}

function addLoginRoutes({ web }: Routes, world: World) {
  web.post<'userId' | 'password'>('/global/checkAuthenticateDealer', ({ body }) => {
    const dealer = world.dealerById(body.userId);
    if (!dealer) return { message: 'Invalid User' };
    if (dealer.password !== body.password) return 'Invalid';
    dealer.lastLoginTime = Date.now();
    return buildLoginResponse(world, dealer);
  });

  web.post<'username' | 'emailId'>('/login/company/branch/dealer/forgetpassword', ({ body }) => {
    const isDealer = world.dealerById(body.username) && body.emailId === getDealerEmail(body.username);
    return isDealer ? 'Your Login Details are Sended to your Email Id' : 'No dealer has this id and e-mail address';
  });

  web.get('/global/validate/pass', ({ query }) => {
    const users = world.company(query.companyId)?.users;
    const isPasswordOfUser = users?.some(({ password }) => password === query.pass);
    return { message: isPasswordOfUser ? 'Available' : 'Not Available' };
  });
}

function buildLoginResponse(world: World, dealer: Dealer): DealerLogin & { password: string } {
  const devices = world.devices.filterBy('dealerId', dealer.id);
  const toRow = (device: Device) => toInventoryDevice(world, device, dealer);
  const listInstalledDevices = (isIncluded: (vehicle: Vehicle) => boolean) =>
    devices
      .filter(({ vin }) => {
        const vehicle = world.vehicle(vin);
        return vehicle && isIncluded(vehicle);
      })
      .map(toRow);

  const isBackOffice = dealer.id === manufacturerId;
  const menuNames = Object.keys(dealerMenu).filter(name => isBackOffice || !dealerMenu[name].isBackOffice);
  return {
    companyId: dealer.companyId,
    companyName: dealer.name,
    companySuffix: dealer.code,
    userId: dealer.id,
    password: dealer.password,
    logo: `/files/logo/${dealer.companyId}`,
    mainmenu: JSON.stringify([...menuNames, 'Log-out']),
    esimremovemenu: JSON.stringify(['Subscription']),
    zohoInvoice: 1,
    assets: {
      All: devices.map(toRow),
      Online: listInstalledDevices(vehicle => !isOffline(vehicle)),
      Offline: listInstalledDevices(isOffline),
      Stocks: devices.filter(({ vin }) => !world.vehicle(vin)).map(toRow),
      Expiry: listInstalledDevices(({ record }) => record.warrantyExpiryDate! < today()),
    },
  };
}

const isOffline = ({ record }: Vehicle) => ['No Transmission', 'Yet_to_transmit'].includes(record.status);

/** Servers send this placeholder for the vehicle data of a device that isn't installed. */
const noVehicleData = '---';

/** Some timestamps from servers end in a fraction of a second, e.g. "2026-03-25 18:30:00.0". */
const addSecondFraction = (time: string) => `${time}.0`;

function toInventoryDevice(world: World, device: Device, dealer: Dealer): InventoryDevice {
  const sim = world.sim(device.iccidNo)!;
  const vehicle = world.vehicle(device.vin);
  return {
    imeiNo: device.imeiNo,
    simcardNo: sim.simNo1,
    additional_simcard1: sim.simNo2,
    plateNo: vehicle?.record.plateNo ?? noVehicleData,
    vin: vehicle?.record.vin ?? noVehicleData,
    icon: vehicle?.record.icon ?? noVehicleData,
    companyId: vehicle?.companyId ?? noVehicleData,
    warrantyExpiryDate: vehicle?.record.warrantyExpiryDate ?? noVehicleData,
    serverTimeStamp: vehicle ? addSecondFraction(vehicle.record.lastUpdDate) : noVehicleData,
    currentAgency: dealer.code,
  };
}

function addProfileRoute({ web }: Routes, world: World) {
  web.post<'companyId' | 'userName'>('/user/getUserDetails', ({ body }): WithMoreFields<Profile> | undefined => {
    const company = world.company(body.companyId);
    const user = company?.users.find(({ id }) => id === body.userName);
    if (company && user) return toUserProfile(world, company, user);
    const dealer = world.dealerById(body.userName);
    return dealer && toDealerProfile(dealer, body.companyId);
  });
}

/** Two of the server's keys are misnomers: `emailAddress` holds the user id, and `fax` the e-mail address. */
function toUserProfile(world: World, company: Company, user: User): WithMoreFields<Profile> {
  const isMainUser = user === company.users[0];
  return {
    emailAddress: user.id,
    company_companyId: company.id,
    ...getUserDetails(user),
    contactNo: user.mobileNo,
    fax: user.email,
    addressId: 1,
    ...(isMainUser && { logo: getLogoPath(company.id, world) }),
    userPasswd: user.password,
  };
}

const toDealerProfile = (dealer: Dealer, companyId: string): WithMoreFields<Profile> => ({
  emailAddress: dealer.id,
  company_companyId: companyId,
  ...defaultUserDetails,
  firstName: dealer.name,
  lastName: '',
  contactNo: '9000000200',
  fax: getDealerEmail(dealer.id),
  addressId: 1,
  userPasswd: dealer.password,
});

const getDealerEmail = (dealerId: string) => `${dealerId}@dealers.example`;

function addInstallationRoutes({ web }: Routes, world: World) {
  web.post<'fromDate' | 'toDate' | 'suffix'>('/device/installationreport', ({ body }) =>
    listCustomerVehicles(world, body.suffix)
      .filter(({ vehicle }) => {
        const installationDate = vehicle.installedAt.slice(0, 10);
        return installationDate >= body.fromDate && installationDate <= body.toDate;
      })
      .map(({ company, vehicle: { record, installedAt, hasNeverReported } }): InstalledDevice => {
        const device = world.device(record.imeiNo)!;
        return {
          CompanyId: company.id,
          CompanyName: company.name,
          InitialTrans: hasNeverReported ? '' : installedAt,
          LastTrans: record.lastUpdDate,
          Vin: record.vin,
          PlateNo: record.plateNo,
          ManufacturerName: device.manufacturer,
          ModelName: device.model,
          SimCardNo: world.sim(device.iccidNo)!.simNo1,
          Suffix: body.suffix,
          ContactNo: getContactNumber(company),
          Fax: company.address.emailId,
          WarrantyExpiryDate: addYear(installedAt),
          ExpiredDate: record.warrantyExpiryDate!,
        };
      }),
  );

  web.get('/global/getlistofvehiclesinfo', ({ query }) =>
    world.fleet(query.companyId).map(({ installedAt, record }): WithMoreFields<ReceivedVehicle> => ({
      vin: record.vin,
      plateno: record.plateNo,
      imei: record.imeiNo,
      sim: world.sim(world.device(record.imeiNo)!.iccidNo)!.simNo1,
      dop: installedAt.slice(0, 10),
      warrantyExpiryDate: record.warrantyExpiryDate,
    })),
  );
}

function addSubscriptionRoutes({ web }: Routes, world: World) {
  web.post<'fromExpiryDate' | 'toExpiryDate' | 'suffix'>('/global/getExpiryList', ({ body }) =>
    listCustomerVehicles(world, body.suffix)
      .map(({ company, vehicle: { record, installedAt, hasNeverReported } }): ExpiringDevice => ({
        companyId: company.id,
        vin: record.vin,
        plateNo: record.plateNo,
        companyName: company.name,
        initialTrans: hasNeverReported ? '' : installedAt,
        lastTrans: record.lastUpdDate,
        contactNo: getContactNumber(company),
        email: company.address.emailId,
        imeiNo: record.imeiNo,
        simCardNo: world.sim(world.device(record.imeiNo)!.iccidNo)!.simNo1,
        status: record.status,
        suffix: body.suffix,
        warrantyExpiryDate: record.warrantyExpiryDate!,
      }))
      .filter(
        ({ warrantyExpiryDate }) =>
          warrantyExpiryDate >= body.fromExpiryDate && warrantyExpiryDate <= body.toExpiryDate,
      ),
  );

  web.post<'imeiNo' | 'todayDate'>(serverPaths.subscriptionRenewal, ({ body }) => {
    const record = world.vehicle(world.device(body.imeiNo)?.vin)?.record;
    if (!record) return { message: 'This device is in no vehicle' };
    const currentEnd = record.warrantyExpiryDate ?? '';
    record.warrantyExpiryDate = addYear(currentEnd > body.todayDate ? currentEnd : body.todayDate);
    record.warrantyExpiry = record.warrantyExpiryDate > today();
    return { message: 'Subscription renewed successfully' };
  });
}

/** Returns the vehicles of a dealer's customers, each with its company. */
const listCustomerVehicles = (world: World, dealerCode: string) =>
  world.companies
    .filterBy('dealerId', world.dealerByCode(dealerCode)?.id)
    .flatMap(company => world.fleet(company.id).map(vehicle => ({ company, vehicle })));
