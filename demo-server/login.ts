import { fleetMenu, logOutNames } from '../src/app/menu.ts';
import type { LoginResponse } from '../src/app/services/login-response.ts';
import type { Routes } from './routes.ts';
import type { Company, User, World } from './world.ts';

interface LoginRequest {
  username: string;
  password: string;
  corpid: string;
}

/** How fleet users get in. */
export function login({ web }: Routes, world: World) {
  const find = (companyId: string, userId: string) => {
    const company = world.companies.find(({ id }) => id === companyId);
    const user = company?.users.find(({ id }) => id === userId);
    return company && user && { company, user };
  };

  web.post<LoginRequest>('/login/company/login', ({ body }) => {
    const found = find(body.corpid, body.username);
    return found?.user.password === body.password ? accepted(found.company, found.user, world) : [];
  });

  web.get('/login/test', () => '["Hi Web....!"]');

  web.post('/user/branch/InitialPageuser', ({ body }) => find(body.companyId, body.userId)?.user.initialPage ?? '');
}

function accepted(company: Company, user: User, world: World): LoginResponse {
  const vehicles = world.vehicles.filter(({ companyId }) => companyId === company.id);
  return [
    { staticIODatas: Object.fromEntries(vehicles.map(({ record, ios }) => [record.vin, ios])) },
    {
      initialPage: user.initialPage,
      applicationSettings: JSON.stringify({
        pollingDuration: 10,
        liveTrackingDelay: 10,
        GoogleMapKey: 'demo',
        appComVersion: {},
      }),
      logo: 'assets/logo.svg',
      entryPoint: 'VTS',
      mapAllowed: JSON.stringify(['googlemap', 'openlayer']),
      mainmenu: JSON.stringify([...Object.keys(fleetMenu), ...logOutNames.slice(0, 1), 'Delete', 'new-report']),
      cardmenu: JSON.stringify({
        ASSETS: ['Live Track', 'Track History', 'Reports', 'Alerts', 'Immobilize', 'Settings'],
      }),
      mapview: 'OpenLayer',
      CommandsData: JSON.stringify({}),
    },
  ];
}
