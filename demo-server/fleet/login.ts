import { fleetManagementMenu, fleetMenu, logOutNames, schoolMenu } from '../../src/app/menu.ts';
import { usualActions, type LoginResponse } from '../../src/app/services/session/login-response.ts';
import { haulierReportNames, reportNames } from './reports.ts';
import type { Routes } from '../routes.ts';
import { logoPathOf } from '../world/users.ts';
import type { Company, User, World } from '../world.ts';

interface LoginRequest {
  username: string;
  password: string;
  corpid: string;
}

/** How fleet users get in, and what they may do then. */
export function login({ web }: Routes, world: World) {
  const find = (companyId: string, userId: string) => {
    const company = world.company(companyId);
    const user = company?.users.find(({ id }) => id === userId);
    return company && user && { company, user };
  };

  web.post<LoginRequest>('/login/company/login', ({ body }) => {
    const found = find(body.corpid, body.username);
    if (found?.user.password !== body.password) return [];
    found.user.lastLoginTime = Date.now();
    return accepted(found.company, found.user, world);
  });

  web.get('/login/test', () => '["Hi Web....!"]');

  web.post<'companyId' | 'userId'>(
    '/user/branch/InitialPageuser',
    ({ body }) => find(body.companyId, body.userId)?.user.initialPage ?? '',
  );

  web.post<'corpid' | 'username' | 'emailId'>('/login/company/branch/user/forgetpassword', ({ body }) =>
    find(body.corpid, body.username)?.user.email === body.emailId
      ? 'Your Login Details are Sended to your Email Id'
      : 'No user has this id, company and e-mail address',
  );

  web.post('/alert/pushnotification', () => ({ message: 'persisted' }));

  /** An id that is no company's is unchanged too; the login then refuses it. */
  web.get('/login/checkcompany/:number', ({ params: { number } }) => {
    const company = world.companies.find(({ phone }) => phone === number);
    return !company || company.id === number ? 'Unchanged' : company.id;
  });

  web.get('/login/changeNo', ({ query }) => {
    if (world.companies.some(({ phone }) => phone === query.contactNo)) return 'Already Exist';
    const company = world.company(query.corpId);
    if (!company) return 'Failed';
    company.phone = query.contactNo;
    return 'Updated Successfully';
  });
}

/** "TK003" has no reply to look for, and "NV20" cannot be immobilized at all. */
const commands = {
  TK003: { immobilizeOn: 'stop123456', immobilizeOff: 'resume123456', immobilizeSuccess: [] },
  AIS1401A: { immobilizeOn: 'SET RELAY:1', immobilizeOff: 'SET RELAY:0', immobilizeSuccess: ['RELAY OK', 'DONE'] },
  AIS1402A: { immobilizeOn: 'SET RELAY:1', immobilizeOff: 'SET RELAY:0', immobilizeSuccess: ['RELAY OK', 'DONE'] },
};

/** In the order in which the screens show them. */
const statusColor = [
  { Running: '#1eb15d' },
  { Idle: '#1f5baa' },
  { Stop: '#FF0000' },
  { Overspeed: '#f28918' },
  { 'No Transmission': '#000000' },
  { Yet_to_transmit: '#7d410f' },
  { Online: '#00E1BC' },
  { Towed: '#c200b8' },
];

const applications = { fleetManagement: fleetManagementMenu, school: schoolMenu };

/** Screens of the fleet management that take the place of others. */
const replacements: Record<string, string> = {
  FmsReports: 'Reports',
  FmsVehicles: 'Vehicles',
  FmsOperators: 'Operators',
  FmsProfile: 'Company profile',
};

/** What a company's own login may open and do. */
export function allFeatures({ id, phone, application }: Company) {
  const own = Object.keys(application ? applications[application] : {});
  const replaced = own.map(name => replacements[name]);
  return [
    ...Object.keys(fleetMenu).filter(name => !replaced.includes(name) && (name !== 'Change number' || phone)),
    ...own,
    ...(application === 'fleetManagement' ? haulierReportNames : []),
    ...reportNames,
    'Delete',
    ...(id === 'globex' ? ['new-report'] : []),
  ];
}

function accepted(company: Company, user: User, world: World): LoginResponse {
  return [
    { staticIODatas: Object.fromEntries(world.fleet(company.id).map(({ record, ioDefinitions }) => [record.vin, ioDefinitions])) },
    {
      initialPage: user.initialPage,
      applicationSettings: JSON.stringify({
        pollingDuration: 10,
        liveTrackingDelay: 10,
        statusColor,
        GoogleMapKey: 'demo',
        appComVersion: { Fleet: 1 },
      }),
      logo: logoPathOf(company.id, world),
      entryPoint: 'VTS',
      mapAllowed: JSON.stringify(['googlemap', 'openlayer']),
      mainmenu: JSON.stringify([...(user.features ?? allFeatures(company)), logOutNames[0]]),
      cardmenu: JSON.stringify({
        ASSETS: usualActions,
        REFRIGERATOR: ['Live Track', 'Track History', 'Reports', 'Alerts', 'Detail View', 'Settings', 'Share'],
      }),
      mapview: user.mapview ?? 'OpenLayer',
      CommandsData: JSON.stringify(commands),
    },
  ];
}
