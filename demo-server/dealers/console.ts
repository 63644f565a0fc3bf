import type { Profile } from '@app/delar-application/console/profile-detail/profile-detail.page';
import type { Installation } from '@app/delar-application/console/sales-report/installation';
import type { Expiry } from '@app/delar-application/console/subscription/expiry';
import type { ReceivedVehicle } from '@app/delar-application/shared/dealers/dealer-lists';
import { dealerMenu, logOutNames } from '../../src/app/menu.ts';
import type { DealerLogin, InventoryDevice } from '@app/services/session/login-response';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import { formatDate, addYear } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { removeDevice } from '../world/fleet.ts';
import { defaultDetails, contactNumberOf, detailsOf, logoPathOf } from '../world/users.ts';
import type { Dealer, Device, Sim, Vehicle, World } from '../world.ts';

/** How dealers get in, and the devices that they see at home. */
export function dealerConsole({ web }: Routes, world: World) {
  web.post<'userId' | 'password'>('/global/checkAuthenticateDealer', ({ body }) => {
    const dealer = world.dealerById(body.userId);
    if (!dealer) return { message: 'Invalid User' };
    if (dealer.password !== body.password) return 'Invalid';
    dealer.lastLoginTime = Date.now();
    return accepted(dealer, world);
  });

  web.post<'username' | 'emailId'>('/login/company/branch/dealer/forgetpassword', ({ body }) =>
    world.dealerById(body.username) && body.emailId === `${body.username}@dealers.example`
      ? 'Your Login Details are Sended to your Email Id'
      : 'No dealer has this id and e-mail address',
  );

  /** Fleet users and dealers alike; the key for the user's id is a misnomer. */
  web.post<'companyId' | 'userName'>('/user/getUserDetails', ({ body }): WithMoreFields<Profile> | undefined => {
    const user = world.company(body.companyId)?.users.find(({ id }) => id === body.userName);
    const dealer = world.dealerById(body.userName);
    const found = user ?? dealer;
    return (
      found && {
        emailAddress: found.id,
        company_companyId: body.companyId,
        ...(user ? detailsOf(user) : { ...defaultDetails, firstName: dealer!.name, lastName: '' }),
        contactNo: user?.mobileNo ?? '9000000200',
        fax: user?.email ?? `${found.id}@dealers.example`,
        addressId: 1,
        ...(user && user === world.company(body.companyId)?.users[0] && { logo: logoPathOf(body.companyId, world) }),
        userPasswd: found.password,
      }
    );
  });

  web.get('/global/validate/pass', ({ query }) => {
    const users = world.company(query.companyId)?.users;
    return { message: users?.some(user => user.password === query.pass) ? 'Available' : 'Not Available' };
  });

  web.delete('/global/delete/imei', ({ query }) => {
    const device = world.device(query.imeiNo);
    if (!device) return { message: 'Invalid IMEI' };
    removeDevice(world, device);
    return { message: 'success' };
  });

  sales({ web }, world);
}

function accepted(dealer: Dealer, world: World): DealerLogin & { password: string } {
  const held = world.devices.filterBy('dealerId', dealer.id).map(device => {
    const vehicle = world.vehicle(device.vin);
    return { vehicle, record: inventory(device, dealer, world.sim(device.iccidNo)!, vehicle) };
  });
  const listed = (belongs: (vehicle?: Vehicle) => boolean | undefined) =>
    held.filter(({ vehicle }) => belongs(vehicle)).map(({ record }) => record);

  const names = Object.keys(dealerMenu).filter(name => dealer.id === manufacturerId || !dealerMenu[name].isBackOffice);
  const today = formatDate(new Date());
  return {
    companyId: dealer.companyId,
    companyName: dealer.name,
    companySuffix: dealer.suffix,
    userId: dealer.id,
    password: dealer.password,
    logo: `/files/logo/${dealer.companyId}`,
    mainmenu: JSON.stringify([...names, logOutNames[1]]),
    esimremovemenu: JSON.stringify(['Subscription']),
    zohoInvoice: 1,
    assets: {
      All: listed(() => true),
      Online: listed(vehicle => vehicle && !isSilent(vehicle)),
      Offline: listed(vehicle => vehicle && isSilent(vehicle)),
      Stocks: listed(vehicle => !vehicle),
      Expiry: listed(vehicle => vehicle && vehicle.record.warrantyExpiryDate! < today),
    },
  };
}

const isSilent = ({ record }: Vehicle) => ['No Transmission', 'Yet_to_transmit'].includes(record.status);

const none = '---';

const inventory = (device: Device, { suffix }: Dealer, sim: Sim, vehicle?: Vehicle): InventoryDevice => ({
  imeiNo: device.imeiNo,
  simcardNo: sim.simNo1,
  additional_simcard1: sim.simNo2,
  plateNo: vehicle?.record.plateNo ?? none,
  vin: vehicle?.record.vin ?? none,
  icon: vehicle?.record.icon ?? none,
  companyId: vehicle?.companyId ?? none,
  warrantyExpiryDate: vehicle?.record.warrantyExpiryDate ?? none,
  serverTimeStamp: vehicle ? `${vehicle.record.lastUpdDate}.0` : none,
  currentAgency: suffix,
});

/** What was installed at the dealers' customers. */
function sales({ web }: Pick<Routes, 'web'>, world: World) {
  web.post<'fromDate' | 'toDate' | 'suffix'>('/device/installationreport', ({ body }) => {
    const { fromDate, toDate, suffix } = body;
    const installedIn = (companyId: string) =>
      world.fleet(companyId).filter(({ installedAt }) => installedAt >= fromDate && installedAt.slice(0, 10) <= toDate);
    return world.companies.filterBy('dealerId', world.dealerBySuffix(suffix)?.id).flatMap(company =>
      installedIn(company.id).map(({ record, installedAt, hasNeverReported }): Installation => {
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
          Suffix: suffix,
          ContactNo: contactNumberOf(company),
          Fax: company.address.emailId,
          WarrantyExpiryDate: addYear(installedAt),
          ExpiredDate: record.warrantyExpiryDate!,
        };
      }),
    );
  });

  web.post<'fromExpiryDate' | 'toExpiryDate' | 'suffix'>('/global/getExpiryList', ({ body }) => {
    const { fromExpiryDate, toExpiryDate, suffix } = body;
    return world.companies
      .filterBy('dealerId', world.dealerBySuffix(suffix)?.id)
      .flatMap(company =>
        world.fleet(company.id).map(({ record, installedAt, hasNeverReported }): Expiry => ({
          companyId: company.id,
          vin: record.vin,
          plateNo: record.plateNo,
          companyName: company.name,
          initialTrans: hasNeverReported ? '' : installedAt,
          lastTrans: record.lastUpdDate,
          contactNo: contactNumberOf(company),
          email: company.address.emailId,
          imeiNo: record.imeiNo,
          simCardNo: world.sim(world.device(record.imeiNo)!.iccidNo)!.simNo1,
          status: record.status,
          suffix,
          warrantyExpiryDate: record.warrantyExpiryDate!,
        })),
      )
      .filter(({ warrantyExpiryDate: ends }) => ends >= fromExpiryDate && ends <= toExpiryDate);
  });

  web.get('/global/getlistofvehiclesinfo', ({ query }) =>
    world
      .fleet(query.companyId)
      .map(({ installedAt, record: { vin, plateNo, imeiNo, warrantyExpiryDate } }): WithMoreFields<ReceivedVehicle> => {
        const sim = world.sim(world.device(imeiNo)!.iccidNo)!.simNo1;
        const dop = installedAt.slice(0, 10);
        return { vin, plateno: plateNo, imei: imeiNo, sim, dop, warrantyExpiryDate };
      }),
  );

  web.post<'imeiNo' | 'todayDate'>(openPaths.subscriptionRenewal, ({ body }) => {
    const record = world.vehicle(world.device(body.imeiNo)?.vin)?.record;
    if (!record) return { message: 'This device is in no vehicle' };
    record.warrantyExpiryDate = addYear(body.todayDate);
    record.warrantyExpiry = record.warrantyExpiryDate > formatDate(new Date());
    return { message: 'Subscription renewed successfully' };
  });
}
