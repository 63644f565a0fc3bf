import { fleetManagementMenu, fleetMenu, logOutNames, schoolMenu } from '../../src/app/menu.ts';
import { defaultActions, type LoginResponse } from '../../src/app/services/session/login-response.ts';
import { haulierReportNames, reportNames } from './reports.ts';
import type { Routes } from '../routes.ts';
import { getLogoPath } from '../world/users.ts';
import type { Company, User, World } from '../world.ts';

interface LoginRequest {
  username: string;
  password: string;
  corpid: string;
}

/** Login endpoints for company users. Dealers and parents log in elsewhere. */
export function addLoginRoutes({ web }: Routes, world: World) {
  web.post<LoginRequest>('/login/company/login', ({ body }) => {
    const company = world.company(body.corpid);
    const user = world.findUser(body.corpid, body.username);
    if (!company || user?.password !== body.password) return [];
    user.lastLoginTime = Date.now();
    return buildLoginResponse(company, user, world);
  });

  web.get('/login/test', () => '["Hi Web....!"]');

  web.post<'companyId' | 'userId'>(
    '/user/branch/InitialPageuser',
    ({ body }) => world.findUser(body.companyId, body.userId)?.initialPage ?? '',
  );

  web.post<'corpid' | 'username' | 'emailId'>('/login/company/branch/user/forgetpassword', ({ body }) =>
    world.findUser(body.corpid, body.username)?.email === body.emailId
      ? 'Your Login Details are Sended to your Email Id'
      : 'No user has this id, company and e-mail address',
  );

  web.post('/alert/pushnotification', () => ({ message: 'persisted' }));

  /**
   * Looks up which company logs in with this phone number. "Unchanged" means that the company's ID is the number
   * itself. We also return it for unknown numbers, because the login rejects those anyway.
   */
  web.get('/login/checkcompany/:number', ({ params: { number } }) => {
    const company = world.companies.find(({ phone }) => phone === number);
    const usesNumberAsId = company?.id === number;
    return company && !usesNumberAsId ? company.id : 'Unchanged';
  });

  web.get('/login/changeNo', ({ query }) => {
    const isTaken = world.companies.some(({ phone }) => phone === query.contactNo);
    if (isTaken) return 'Already Exist';
    const company = world.company(query.corpId);
    if (!company) return 'Failed';
    company.phone = query.contactNo;
    return 'Updated Successfully';
  });
}

/**
 * Commands for immobilizing and releasing vehicles, by device model. A reply confirms a command if it contains one of
 * the `immobilizeSuccess` texts. The TK003 never confirms these commands, and the NV20 isn't listed because it can't
 * immobilize vehicles.
 */
const immobilizeCommands = {
  TK003: { immobilizeOn: 'stop123456', immobilizeOff: 'resume123456', immobilizeSuccess: [] },
  AIS1401A: { immobilizeOn: 'SET RELAY:1', immobilizeOff: 'SET RELAY:0', immobilizeSuccess: ['RELAY OK', 'DONE'] },
  AIS1402A: { immobilizeOn: 'SET RELAY:1', immobilizeOff: 'SET RELAY:0', immobilizeSuccess: ['RELAY OK', 'DONE'] },
};

/** The order matters: the app shows the statuses in the same order. */
const statusColours = [
  { Running: '#1eb15d' },
  { Idle: '#1f5baa' },
  { Stop: '#FF0000' },
  { Overspeed: '#f28918' },
  { 'No Transmission': '#000000' },
  { Yet_to_transmit: '#7d410f' },
  { Online: '#00E1BC' },
  { Towed: '#c200b8' },
];

const applicationMenus = { fleetManagement: fleetManagementMenu, school: schoolMenu };

/** Maps menu entries for hauliers to the standard entries that they replace. */
const replacedEntries: Record<string, string> = {
  FmsReports: 'Reports',
  FmsVehicles: 'Vehicles',
  FmsOperators: 'Operators',
  FmsProfile: 'Company profile',
};

/** Returns the names of the menu entries, reports and rights that a company's fleet owner has. */
export function listFeatures({ id, phone, application }: Company) {
  const applicationEntries = Object.keys(application ? applicationMenus[application] : {});
  const hiddenEntries = applicationEntries.map(name => replacedEntries[name]);
  // Only companies with a phone number can change it.
  if (!phone) hiddenEntries.push('Change number');
  const usualEntries = Object.keys(fleetMenu).filter(name => !hiddenEntries.includes(name));
  return [
    ...usualEntries,
    ...applicationEntries,
    ...(application === 'fleetManagement' ? haulierReportNames : []),
    ...reportNames,
    // Not a menu entry, but the right to delete records.
    'Delete',
    // A display setting that shows the available reports as cards.
    ...(id === 'globex' ? ['new-report'] : []),
  ];
}

function buildLoginResponse(company: Company, user: User, world: World): LoginResponse {
  const [logOutName] = logOutNames;
  return [
    {
      staticIODatas: Object.fromEntries(
        world.fleet(company.id).map(({ record, ioDefinitions }) => [record.vin, ioDefinitions]),
      ),
    },
    {
      initialPage: user.initialPage,
      applicationSettings: JSON.stringify({
        pollingDuration: 10,
        liveTrackingDelay: 10,
        statusColor: statusColours,
        GoogleMapKey: 'demo',
        appComVersion: { Fleet: 1 },
      }),
      logo: getLogoPath(company.id, world),
      entryPoint: 'VTS',
      mapAllowed: JSON.stringify(['googlemap', 'openlayer']),
      mainmenu: JSON.stringify([...(user.features ?? listFeatures(company)), logOutName]),
      cardmenu: JSON.stringify({
        // The fallback for vehicle types that don't have a list of their own.
        ASSETS: defaultActions,
        REFRIGERATOR: ['Live Track', 'Track History', 'Reports', 'Alerts', 'Detail View', 'Settings', 'Share'],
      }),
      mapview: user.mapview ?? 'OpenLayer',
      CommandsData: JSON.stringify(immobilizeCommands),
    },
  ];
}
