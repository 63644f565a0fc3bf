import type { FleetUser } from '@app/fleet/administration/manage-fleet/users/user';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import type { Company, World } from '../world.ts';
import { storeDocument } from '../world/documents.ts';
import { activateCard } from '../world/services.ts';
import { detailsOf } from '../world/users.ts';
import { allFeatures } from './login.ts';
import { countryCodes } from './preferences.ts';

/** The fleet managers of each company, whom its own login adds and removes. */
export function users({ web }: Routes, world: World) {
  const find = (companyId: string, userName: string) =>
    world
      .company(companyId)
      ?.users.slice(1)
      .find(({ id }) => id === userName);

  const list = (companyId: string) =>
    (world.company(companyId)?.users.slice(1) ?? []).map((user): WithMoreFields<FleetUser> => {
      const { firstName, countryCode, ...address } = detailsOf(user);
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
    });

  web.get('/api/vts/company/branch/user/:company', ({ params }) => list(JSON.parse(params.company).companyID));

  web.post<'companyId'>('/user/branch/user', ({ body }) => list(body.companyId));

  web.post<
    | 'companyId'
    | 'userName'
    | 'pwd'
    | 'firstName'
    | 'addressLine1'
    | 'addressLine2'
    | 'addressCity'
    | 'countryCode'
    | 'contact'
    | 'fax'
  >('/user/update/user', ({ body }) => {
    const user = world.company(body.companyId)?.users.find(({ id }) => id === body.userName);
    if (!user) return 'failed';
    const { pwd: password, fax: email, contact: mobileNo, firstName, countryCode } = body;
    const { addressLine1, addressLine2, addressCity } = body;
    const details = { ...user.details, firstName, addressLine1, addressLine2, addressCity, countryCode };
    Object.assign(user, { password, email, mobileNo, details });
    return 'successfully updated';
  });

  web.delete<'companyId' | 'userName'>('/user/delete/user', ({ body }) => {
    const company = world.company(body.companyId);
    const user = find(body.companyId, body.userName);
    if (!company || !user) return 'failed';
    company.users.splice(company.users.indexOf(user), 1);
    for (const vehicle of world.fleet(company.id)) vehicle.managerIds = vehicle.managerIds.filter(id => id !== user.id);
    return 'deleted';
  });

  web.post<
    | 'companyId'
    | 'userName'
    | 'userPassword'
    | 'firstName'
    | 'lastName'
    | 'addressLine1'
    | 'addressLine2'
    | 'addressCity'
    | 'countryCode'
    | 'contact'
    | 'fax'
  >('/user/set/userdetail', ({ body }) => {
    const user = world.company(body.companyId)?.users.find(({ id }) => id === body.userName);
    if (!user) return 'failed';
    const { userPassword: password, fax: email, contact: mobileNo, firstName, lastName, countryCode } = body;
    const { addressLine1, addressLine2, addressCity } = body;
    const details = { firstName, lastName, addressLine1, addressLine2, addressCity, countryCode };
    Object.assign(user, { password, email, mobileNo, details });
    return 'successfully Updated';
  });

  /** Pictures by their names, until one of them is made a logo. */
  const pictures = new Map<string, File>();

  /** Takes the papers of a customer too, who is given a device. */
  web.put<{ file: File; data?: { imeiNO: string } | string }>('/site/insert/s3', ({ body: { file, data } }) => {
    if (typeof data === 'object') return { message: activateCard(world, data.imeiNO) ? 'Success' : 'Failed' };
    pictures.set(file.name, file);
    return { message: 'Success' };
  });

  /** Fleet owners name no company: the last to log in is meant. */
  web.post<'logoUrl'>('/global/updatesuperAdminlogo', ({ body: { logoUrl } }) => {
    const file = pictures.get(logoUrl);
    const since = ({ users }: Company) => users[0]?.lastLoginTime ?? 0;
    const company = [...world.companies].sort((a, b) => since(b) - since(a))[0];
    if (!file) return 'failed';
    company.logo = storeDocument(world, file) ?? company.logo;
    return 'updated';
  });

  web.get(openPaths.userFeatures, ({ query }) => {
    const company = world.company(query.companyId);
    return company ? (find(company.id, query.userName)?.features ?? allFeatures(company)) : [];
  });

  web.post<{ companyId: string; userName: string; features: string[] }>(openPaths.userFeatures, ({ body }) => {
    const user = find(body.companyId, body.userName);
    if (!user) return 'failed';
    user.features = body.features;
    return 'success';
  });
}
