import { Routes } from '@angular/router';
import { edition } from '@env/editions';
import { dashboardRoutes, tabRoutes } from './fleet/live/live.routes';
import { tripLinkRoutes } from './fleet/tracking/tracking.routes';
import { fmsRoutes } from './fms/fms.routes';
import { fleetManagementMenu, schoolMenu } from './menu';
import { parentRoutes } from './parent-app/parent.routes';
import { anySession, dealerSession, fleetSession, parentSession } from './services/session/guards';
import { redirectToHome } from './services/session/home';
import { sktRoutes } from './skt/skt.routes';

const loginRoutes: Routes = [
  { path: 'members/login', loadComponent: () => import('./shell/login/login.page').then(m => m.LoginPage) },
];

/**
 * Each part of the app, such as `fms`, defines its routes in its own folder. The guards that check the user's session
 * are set here.
 */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: redirectToHome },
  { path: 'dashboard', redirectTo: redirectToHome },
  { path: 'login', redirectTo: '/tabs-login/members/login' },
  {
    path: 'tabs',
    loadComponent: () => import('./shell/tabs/tabs.page').then(m => m.TabsPage),
    children: [
      { path: '', pathMatch: 'full', redirectTo: '/tabs/members/dashboard' },
      { path: 'tabs', redirectTo: '/tabs/members/dashboard' },
      ...loginRoutes,
      { path: '', canActivateChild: [fleetSession], children: tabRoutes },
    ],
  },
  {
    path: 'tabs-login',
    loadComponent: () => import('./shell/tabs-login/tabs-login.page').then(m => m.TabsLoginPage),
    children: [
      { path: '', pathMatch: 'full', redirectTo: '/tabs-login/members/login' },
      { path: 'tabs-login', redirectTo: '/tabs-login/members/login' },
      ...loginRoutes,
      { path: 'members', canActivateChild: [fleetSession], children: dashboardRoutes },
      {
        path: 'dealarlogin/login',
        loadComponent: () => import('./delar-application/console/login/login.page').then(m => m.LoginPage),
      },
      {
        path: 'dashboard/add-company',
        // The sign-up page, which only exists in `phoneCode` editions. In all others, this URL falls through to the
        // dealers' own route in `onboardingRoutes`.
        canMatch: [() => edition().login === 'phoneCode'],
        loadComponent: () =>
          import('./delar-application/onboarding/add-company/add-company.page').then(m => m.AddCompanyPage),
      },
    ],
  },
  ...tripLinkRoutes,
  {
    path: 'fms-login',
    loadComponent: () => import('./fms/administration/fms-login/fms-login.page').then(m => m.FmsLoginPage),
  },
  { path: '', canActivateChild: [parentSession], children: parentRoutes },
  // Any fleet user can open these pages by URL, but we only preload them for users who have the matching menu.
  { path: '', canActivateChild: [fleetSession], data: { preloadForMenu: fleetManagementMenu }, children: fmsRoutes },
  { path: '', canActivateChild: [fleetSession], data: { preloadForMenu: schoolMenu }, children: sktRoutes },
  {
    path: '',
    canActivateChild: [fleetSession],
    loadChildren: () => import('./fleet/fleet.routes').then(m => m.fleetRoutes),
  },
  {
    path: '',
    canActivateChild: [dealerSession],
    loadChildren: () => import('./delar-application/dealer.routes').then(m => m.dealerRoutes),
  },
  // Unknown URLs. This route must stay last.
  {
    path: '**',
    canActivate: [anySession],
    loadComponent: () => import('./shell/not-found/not-found.page').then(m => m.NotFoundPage),
  },
];
