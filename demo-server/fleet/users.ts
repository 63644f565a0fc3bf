import type { FleetUser } from '@app/fleet/administration/manage-fleet/users/user';
import { provisionalPaths } from '../../src/app/services/server/provisional-paths.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import type { User, World } from '../world.ts';
import { storeDocument } from '../world/documents.ts';
import { activateCard } from '../world/services.ts';
import { getUserDetails } from '../world/users.ts';
import { listFeatures } from './login.ts';
import { countryCodes } from './preferences.ts';

/** The keys of both requests that save a user. */
type UserKey =
  | 'companyId'
  | 'userName'
  | 'firstName'
  | 'addressLine1'
  | 'addressLine2'
  | 'addressCity'
  | 'countryCode'
  | 'contact'
  | 'fax';

/** Manages the users of companies. The main user of a company adds and removes the other ones, the fleet managers. */
export function users({ web }: Routes, world: World) {
  const listFleetManagers = (companyId: string) => world.company(companyId)?.users.slice(1) ?? [];
  const findFleetManager = (companyId: string, userId: string) =>
    listFleetManagers(companyId).find(({ id }) => id === userId);
  const findUser = (companyId: string, userId: string) =>
    world.company(companyId)?.users.find(({ id }) => id === userId);

  web.get('/api/vts/company/branch/user/:company', ({ params }) => {
    const { companyID: companyId } = JSON.parse(params.company);
    return listFleetManagers(companyId).map(user => toFleetUser(user, companyId));
  });

  web.post<'companyId'>('/user/branch/user', ({ body: { companyId } }) =>
    listFleetManagers(companyId).map(user => toFleetUser(user, companyId)),
  );

  web.post<UserKey | 'pwd'>('/user/update/user', ({ body }) => {
    const user = findUser(body.companyId, body.userName);
    if (!user) return 'failed';
    updateUser(user, body, body.pwd);
    return 'successfully updated';
  });

  web.delete<'companyId' | 'userName'>('/user/delete/user', ({ body }) => {
    const company = world.company(body.companyId);
    const user = findFleetManager(body.companyId, body.userName);
    if (!company || !user) return 'failed';
    company.users.splice(company.users.indexOf(user), 1);
    for (const vehicle of world.fleet(company.id)) vehicle.managerIds = vehicle.managerIds.filter(id => id !== user.id);
    return 'deleted';
  });

  web.post<UserKey | 'userPassword' | 'lastName'>('/user/set/userdetail', ({ body }) => {
    const user = findUser(body.companyId, body.userName);
    if (!user) return 'failed';
    updateUser(user, body, body.userPassword);
    user.details = { ...user.details, lastName: body.lastName };
    return 'successfully Updated';
  });

  /** Uploaded pictures by file name. The app uploads a picture first, and then makes it the logo. */
  const pictures = new Map<string, File>();

  web.put<{ file: File; data?: { imeiNO: string } | string }>('/site/insert/s3', ({ body: { file, data } }) => {
    // Dealers use this request too: they upload a customer's documents, and thereby activate the customer's device.
    const isActivation = typeof data === 'object';
    if (isActivation) return { message: activateCard(world, data.imeiNO) ? 'Success' : 'Failed' };
    pictures.set(file.name, file);
    return { message: 'Success' };
  });

  web.post<'logoUrl'>('/global/updatesuperAdminlogo', ({ body: { logoUrl } }) => {
    const picture = pictures.get(logoUrl);
    if (!picture) return 'failed';
    // The request doesn't contain the company, so this is the one whose main user logged in last.
    const [company] = world.companies.toSorted(
      (a, b) => (b.users[0]?.lastLoginTime ?? 0) - (a.users[0]?.lastLoginTime ?? 0),
    );
    company.logo = storeDocument(world, picture) ?? company.logo;
    return 'updated';
  });

  web.get(provisionalPaths.userFeatures, ({ query }) => {
    const company = world.company(query.companyId);
    if (!company) return [];
    return findFleetManager(company.id, query.userName)?.features ?? listFeatures(company);
  });

  web.post<{ companyId: string; userName: string; features: string[] }>(provisionalPaths.userFeatures, ({ body }) => {
    const user = findFleetManager(body.companyId, body.userName);
    if (!user) return 'failed';
    user.features = body.features;
    return 'success';
  });
}

function toFleetUser(user: User, companyId: string): WithMoreFields<FleetUser> {
  const { firstName, countryCode, ...address } = getUserDetails(user);
  return {
    ...address,
    emailAddress: user.id,
    userName: firstName,
    countryName: Object.entries(countryCodes).find(([, code]) => code === countryCode)?.[0] ?? '',
    contact: user.mobileNo,
    fax: user.email,
    companyId,
    branchId: companyId,
    pwd: user.password,
  };
}

function updateUser(user: User, sent: Record<UserKey, string>, password: string) {
  const { firstName, addressLine1, addressLine2, addressCity, countryCode } = sent;
  user.password = password;
  // The app sends the e-mail address as `fax`.
  user.email = sent.fax;
  user.mobileNo = sent.contact;
  user.details = { ...user.details, firstName, addressLine1, addressLine2, addressCity, countryCode };
}
