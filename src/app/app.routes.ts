import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { edition } from '@env/editions';
import { anySession, dealerSession, fleetSession, ownHome } from './services/session/guards';
import { Session } from './services/session/session';

const member: Routes = [
  {
    path: 'dashboard',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/live/dashboard/dashboard.page').then(m => m.DashboardPage),
  },
  {
    path: 'ais-dashboard',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/live/ais-dashboard/ais-dashboard.page').then(m => m.AisDashboardPage),
  },
  { path: 'login', loadComponent: () => import('./shell/login/login.page').then(m => m.LoginPage) },
];

export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: ownHome },
  {
    path: 'tabs',
    loadComponent: () => import('./shell/tabs/tabs.page').then(m => m.TabsPage),
    children: [
      { path: '', pathMatch: 'full', redirectTo: '/tabs/members/dashboard' },
      { path: 'members', children: member },
      {
        path: 'gridview',
        pathMatch: 'full',
        redirectTo: () => `/tabs/gridview/${inject(Session).text('filterActive') ?? 'All'}`,
      },
      {
        path: 'gridview/:type',
        canActivate: [fleetSession],
        loadComponent: () => import('./fleet/live/gridview-tab/gridview-tab.page').then(m => m.GridviewTabPage),
      },
      {
        path: 'mapview/:type',
        canActivate: [fleetSession],
        loadComponent: () => import('./fleet/live/mapview-tab/mapview-tab.page').then(m => m.MapviewTabPage),
      },
      {
        path: 'alerts/:type',
        canActivate: [fleetSession],
        loadComponent: () => import('./fleet/live/alerts-tab/alerts-tab.page').then(m => m.AlertsTabPage),
      },
    ],
  },
  {
    path: 'tabs-login',
    loadComponent: () => import('./shell/tabs-login/tabs-login.page').then(m => m.TabsLoginPage),
    children: [
      { path: '', pathMatch: 'full', redirectTo: '/tabs-login/members/login' },
      { path: 'members', children: member },
      {
        path: 'dealarlogin/login',
        loadComponent: () => import('./delar-application/console/login/login.page').then(m => m.LoginPage),
      },
      {
        path: 'dashboard/add-company',
        // Companies that dealers create ask for more than a person who signs up.
        canMatch: [() => edition().login === 'phoneCode'],
        loadComponent: () =>
          import('./delar-application/onboarding/add-company/add-company.page').then(m => m.AddCompanyPage),
      },
    ],
  },
  { path: 'dashboard', redirectTo: ownHome },
  { path: 'login', redirectTo: '/tabs-login/members/login' },
  {
    path: 'trip-summary',
    canActivate: [fleetSession],
    loadComponent: () =>
      import('./fleet/tracking/trip-summary/vehicle-trip-summary.page').then(m => m.VehicleTripSummaryPage),
  },
  {
    path: 'livetrack/:key',
    loadComponent: () => import('./fleet/tracking/livetrack/livetrack.page').then(m => m.LivetrackPage),
  },
  {
    path: 'live-track',
    loadComponent: () => import('./fleet/tracking/live-track/akmessages.component').then(m => m.AkmessagesComponent),
  },
  {
    path: 'detail-view',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/live/gridview-tab/detail-view/detail-view.page').then(m => m.DetailViewPage),
  },
  {
    path: 'asset-info',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/live/asset-info/asset-info.page').then(m => m.AssetInfoPage),
  },
  {
    path: 'poc-geolocation',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/phone/poc-geolocation/poc-geolocation.page').then(m => m.PocGeolocationPage),
  },
  {
    path: 'change-number',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/settings/change-number/change-number.page').then(m => m.ChangeNumberPage),
  },
  {
    path: 'student-dashboard',
    canActivate: [fleetSession],
    loadComponent: () =>
      import('./parent-app/student-dashboard/student-dashboard.page').then(m => m.StudentDashboardPage),
  },
  {
    path: 'camera-list',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/phone/camera/camera.page').then(m => m.CameraPage),
  },
  {
    path: 'add-camera',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/phone/camera/add-camera.page').then(m => m.AddCameraPage),
  },
  {
    path: 'home',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/phone/home/home.page').then(m => m.HomePage),
  },
  {
    path: 'list',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/phone/list/list.page').then(m => m.ListPage),
  },
  {
    path: 'settings/:type',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/settings/settings/settings.page').then(m => m.SettingsPage),
  },
  {
    path: 'diagnosis-user',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/settings/diagnosis-user/diagnosis-user.page').then(m => m.DiagnosisUserPage),
  },
  {
    path: 'diagnosis',
    canActivate: [fleetSession],
    loadComponent: () => import('./fleet/settings/diagnosis/diagnosis.page').then(m => m.DiagnosisPage),
  },
  {
    path: '',
    canActivateChild: [dealerSession],
    loadChildren: () => import('./dealer.routes').then(m => m.dealerRoutes),
  },
  // An address that nothing answers; stays last.
  {
    path: '**',
    canActivate: [anySession],
    loadComponent: () => import('./shell/not-found/not-found.page').then(m => m.NotFoundPage),
  },
];
