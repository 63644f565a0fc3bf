import { dealerMenu, logOutNames } from '../src/app/menu.ts';
import type { DealerLogin, InventoryDevice } from '../src/app/services/session/login-response.ts';
import { addFleet } from './fleet.ts';
import type { Routes } from './routes.ts';
import { dateStamp } from './stamp.ts';
import { addCompany, type Dealer, type Device, type Sim, type Vehicle, type World } from './world.ts';

const maker = 'qenta-sa';
const password = 'dealer-demo';

/** The first three keep the stock; below the first stand others, one of them two steps down. */
export const createDealers = (): Dealer[] => [
  { id: 'north', password, name: 'North Telematics', suffix: '12', companyId: 'north', parentId: maker },
  { id: maker, password, name: 'Qenta', suffix: '21', companyId: 'qenta' },
  { id: 'brenk-sa', password, name: 'Brenk', suffix: '34', companyId: 'brenk', parentId: maker },
  { id: 'east', password, name: 'East Fitments', suffix: '121', companyId: 'east', parentId: 'north' },
  { id: 'hill', password, name: 'Hill Road Motors', suffix: '122', companyId: 'hill', parentId: 'north' },
  {
    id: 'quay',
    password,
    name: 'Quay <img src=x onerror=alert(1)>',
    suffix: '123',
    companyId: 'quay',
    parentId: 'north',
  },
  { id: 'pier', password, name: 'Pier Auto Electric', suffix: '1231', companyId: 'pier', parentId: 'quay' },
];

/** Hands part of the stock on, and gives the maker and a sub-dealer customers of their own. */
export function addCustomers(world: World) {
  const stock = world.devices.of('dealerId', 'north').filter(({ vin }) => !vin);
  for (const [i, device] of stock.slice(0, 24).entries()) {
    world.devices.change(device, { dealerId: ['east', 'hill', 'quay', 'pier'][i % 4] });
  }

  for (const [id, name, dealerId, vehicles] of [
    ['ridge', 'Ridge Works <img src=x onerror=alert(1)>', maker, 14],
    ['ferry', 'Ferry Street Cabs', 'hill', 5],
  ] as const) {
    addCompany(world, id, name, dealerId);
    addFleet(world, id, vehicles);
  }
}

/** How dealers get in, and the devices that they see at home. */
export function dealers({ web }: Routes, world: World) {
  web.post('/global/checkAuthenticateDealer', ({ body }) => {
    const dealer = world.dealerById(body.userId);
    if (!dealer) return { message: 'Invalid User' };
    return dealer.password === body.password ? accepted(dealer, world) : 'Invalid';
  });

  web.post('/login/company/branch/dealer/forgetpassword', ({ body }) =>
    world.dealerById(body.username) && body.emailId === `${body.username}@dealers.example`
      ? 'Your Login Details are Sended to your Email Id'
      : 'No dealer has this id and e-mail address',
  );

  /** Fleet users and dealers alike; the key for the user's id is a misnomer. */
  web.post('/user/getUserDetails', ({ body }) => {
    const user = world.company(body.companyId)?.users.find(({ id }) => id === body.userName);
    const dealer = world.dealerById(body.userName);
    const found = user ?? dealer;
    return (
      found && {
        emailAddress: found.id,
        company_companyId: body.companyId,
        firstName: dealer?.name ?? 'Asha',
        lastName: dealer ? '' : 'Rao',
        contactNo: user?.mobileNo ?? '9000000200',
        fax: user?.email ?? `${found.id}@dealers.example`,
        addressLine1: '14 Market Road',
        addressLine2: 'Tulsihalli',
        addressCity: 'Bengaluru',
        countryCode: 'IN',
        addressId: 1,
        userPasswd: found.password,
      }
    );
  });

  web.get('/global/validate/pass', ({ query }) => {
    const users = world.company(query.companyId)?.users;
    return { message: users?.some(user => user.password === query.pass) ? 'Available' : 'Not Available' };
  });

  /** The vehicle goes with its device: nothing reports from it any more. */
  web.delete('/global/delete/imei', ({ query }) => {
    const device = world.device(query.imeiNo);
    if (!device) return { message: 'Invalid IMEI' };
    world.devices.remove(device);
    const vehicle = world.vehicle(device.vin);
    if (vehicle) world.vehicles.remove(vehicle);
    return { message: 'success' };
  });
}

function accepted(dealer: Dealer, world: World): DealerLogin & { password: string } {
  const held = world.devices.of('dealerId', dealer.id).map(device => {
    const vehicle = world.vehicle(device.vin);
    return { vehicle, record: inventory(device, dealer, world.sim(device.iccidNo)!, vehicle) };
  });
  const listed = (belongs: (vehicle?: Vehicle) => boolean | undefined) =>
    held.filter(({ vehicle }) => belongs(vehicle)).map(({ record }) => record);

  const names = Object.keys(dealerMenu).filter(name => dealer.id === maker || name !== 'EsimMenus');
  const today = dateStamp(new Date());
  return {
    companyId: dealer.companyId,
    companyName: dealer.name,
    companySuffix: dealer.suffix,
    userId: dealer.id,
    password: dealer.password,
    logo: `/files/logo/${dealer.companyId}`,
    mainmenu: JSON.stringify([...names, logOutNames[1]]),
    esimremovemenu: JSON.stringify(['Subscription']),
    esimdashboardmenu: '[]',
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
