import type { DealerRecord } from '@app/delar-application/onboarding/dealer-hierarchy/dealer-tree';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { addCompany, type Dealer, type World } from '../world.ts';

interface NewCompany {
  companyID: string;
  companyName: string;
  contactNo: string;
}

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

/** How dealers register others, and how a company comes into being: itself, its fleet manager, its administrator. */
export function onboarding({ web }: Routes, world: World) {
  /** "Available" means that somebody has the number already. */
  web.get('/global/validate/contact', ({ query }) => ({
    message: world.companies.some(({ id, phone }) => [id, phone].includes(query.contactNo))
      ? 'Available'
      : 'Not Available',
  }));

  web.post<NewCompany>('/user/provider/company', ({ body }) => {
    const message = world.company(body.companyID) ? 'Company already exist.' : 'Company added successfully.';
    if (world.company(body.companyID)) return { message, 'Error Message': message };
    const company = addCompany(world, body.companyID, body.companyName);
    company.users = [];
    company.phone = body.contactNo;
    return { message, Message: message };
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

  web.post<'companyId'>('/global/companyCreation', ({ body }) => ({
    result: world.company(body.companyId)?.users.length ? 'updated successfully' : 'failed',
  }));

  web.get('/global/getrtozones', () => rtoZones);

  web.post<'userId' | 'delaarID' | 'password' | 'dealerName'>(openPaths.dealerCreation, ({ body }) => {
    const parent = world.dealerById(body.userId);
    if (!parent) return { message: 'Invalid User' };
    if (world.dealerById(body.delaarID)) return { message: 'User id already exists' };
    const { delaarID: id, password, dealerName: name } = body;
    const place = world.dealers.of('parentId', parent.id).length + 1;
    world.dealers.add({ id, password, name, suffix: `${parent.suffix}${place}`, companyId: id, parentId: parent.id });
    return { message: 'Dealer created successfully' };
  });

  web.get(openPaths.dealerHierarchy, ({ query }) => {
    const top = world.dealerById(query.userId);
    return top ? [top, ...beneath(top, world)].map(dealer => hierarchyRecord(dealer, world)) : [];
  });
}

const beneath = ({ id }: Dealer, world: World): Dealer[] =>
  world.dealers.of('parentId', id).flatMap(dealer => [dealer, ...beneath(dealer, world)]);

function hierarchyRecord({ id, name, parentId = '' }: Dealer, { companies, devices }: World): DealerRecord {
  const own = devices.of('dealerId', id);
  return {
    dealerId: id,
    dealerName: name,
    parentId,
    companies: companies.of('dealerId', id).length,
    devices: own.length,
    stocks: own.filter(({ vin }) => !vin).length,
  };
}
