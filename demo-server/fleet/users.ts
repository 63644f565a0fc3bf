import type { FleetUser } from '@app/fleet/administration/manage-fleet/users/user';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { WithMoreFields, Routes } from '../routes.ts';
import type { Company, User, World } from '../world.ts';
import { storeDocument } from '../world/documents.ts';
import { activateCard } from '../world/services.ts';
import { getUserDetails } from '../world/users.ts';
import { listFeatures } from './login.ts';
import { countryCodes } from './preferences.ts';

/** Fields that both requests for saving a user have in common. */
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

/**
 * Endpoints for managing a company's users (the fleet owner and the fleet managers), and for uploading logos and
 * customer documents.
 */
export function addUserRoutes(routes: Routes, world: World) {
  addUserManagementRoutes(routes, world);
  addFeatureRoutes(routes, world);
  addUploadRoutes(routes, world);
}

const findFleetManager = (world: World, companyId: string, userId: string) =>
  world.listFleetManagers(companyId).find(({ id }) => id === userId);

function addUserManagementRoutes({ web }: Routes, world: World) {
  web.get('/api/vts/company/branch/user/:company', ({ params }) => {
    const { companyID: companyId } = JSON.parse(params.company);
    return world.listFleetManagers(companyId).map(user => toFleetUser(user, companyId));
  });

  web.post<'companyId'>('/user/branch/user', ({ body: { companyId } }) =>
    world.listFleetManagers(companyId).map(user => toFleetUser(user, companyId)),
  );

  web.post<UserKey | 'pwd'>('/user/update/user', ({ body }) => {
    const user = world.findUser(body.companyId, body.userName);
    if (!user) return 'failed';
    updateUser(user, body, body.pwd);
    return 'successfully updated';
  });

  web.delete<'companyId' | 'userName'>('/user/delete/user', ({ body }) => {
    const company = world.company(body.companyId);
    const fleetManager = findFleetManager(world, body.companyId, body.userName);
    if (!company || !fleetManager) return 'failed';
    company.users.splice(company.users.indexOf(fleetManager), 1);
    for (const vehicle of world.fleet(company.id)) {
      vehicle.managerIds = vehicle.managerIds.filter(id => id !== fleetManager.id);
    }
    return 'deleted';
  });

  web.post<UserKey | 'userPassword' | 'lastName'>('/user/set/userdetail', ({ body }) => {
    const user = world.findUser(body.companyId, body.userName);
    if (!user) return 'failed';
    updateUser(user, body, body.userPassword);
    user.details = { ...user.details, lastName: body.lastName };
    return 'successfully Updated';
  });
}

/** Returns the company whose fleet owner logged in most recently. */
function findLastLoggedInCompany({ companies }: World) {
  const getLastLoginTime = ({ users: [fleetOwner] }: Company) => fleetOwner?.lastLoginTime ?? 0;
  return companies.toSorted((a, b) => getLastLoginTime(b) - getLastLoginTime(a))[0];
}

/** Endpoints for uploading company logos, and for the documents that dealers upload about their customers. */
function addUploadRoutes({ web }: Routes, world: World) {
  /**
   * Uploaded pictures, keyed by file name. The app uploads a picture first, then makes it the company logo in a second
   * request.
   */
  const pictures = new Map<string, File>();

  /** Dealers activate the SIM card in a customer's device by uploading the customer's documents. */
  const activateCardOfCustomer = (imeiNo: string) => {
    const isActivated = activateCard(world, imeiNo);
    return { message: isActivated ? 'Success' : 'Failed' };
  };

  web.put<{ file: File; data?: { imeiNO: string } | string }>('/site/insert/s3', ({ body: { file, data } }) => {
    // Dealers upload customer documents through this endpoint too, along with the IMEI of the customer's device.
    const isCustomerDocument = typeof data === 'object';
    if (isCustomerDocument) return activateCardOfCustomer(data.imeiNO);

    pictures.set(file.name, file);
    return { message: 'Success' };
  });

  web.post<'logoUrl'>('/global/updatesuperAdminlogo', ({ body: { logoUrl } }) => {
    const picture = pictures.get(logoUrl);
    if (!picture) return 'failed';
    // The request doesn't identify the company, so assume it's from the one that logged in last.
    const sendersCompany = findLastLoggedInCompany(world);
    sendersCompany.logo = storeDocument(world, picture) ?? sendersCompany.logo;
    return 'updated';
  });
}

/** Endpoints for reading and changing what a fleet manager is allowed to see and do. */
function addFeatureRoutes({ web }: Routes, world: World) {
  web.get(serverPaths.userFeatures, ({ query }) => {
    const company = world.company(query.companyId);
    if (!company) return [];
    return findFleetManager(world, company.id, query.userName)?.features ?? listFeatures(company);
  });

  web.post<{ companyId: string; userName: string; features: string[] }>(serverPaths.userFeatures, ({ body }) => {
    const fleetManager = findFleetManager(world, body.companyId, body.userName);
    if (!fleetManager) return 'failed';
    fleetManager.features = body.features;
    return 'success';
  });
}

function findCountryName(countryCode: string) {
  const country = Object.entries(countryCodes).find(([, code]) => code === countryCode);
  return country?.[0] ?? '';
}

function toFleetUser(user: User, companyId: string): WithMoreFields<FleetUser> {
  const { firstName, countryCode, ...address } = getUserDetails(user);
  return {
    ...address,
    emailAddress: user.id,
    userName: firstName,
    countryName: findCountryName(countryCode),
    contact: user.mobileNo,
    fax: user.email,
    companyId,
    branchId: companyId,
    pwd: user.password,
  };
}

function updateUser(user: User, sentDetails: Record<UserKey, string>, password: string) {
  const { firstName, addressLine1, addressLine2, addressCity, countryCode } = sentDetails;
  user.password = password;
  // The app sends the e-mail address as `fax`.
  user.email = sentDetails.fax;
  user.mobileNo = sentDetails.contact;
  user.details = { ...user.details, firstName, addressLine1, addressLine2, addressCity, countryCode };
}
