import { inject } from '@angular/core';
import { Routes } from '@angular/router';
import { Session } from '@app/services/session/session';

/** The dashboards, available under both `/tabs/members` and `/tabs-login/members`. */
export const dashboardRoutes: Routes = [
  { path: 'dashboard', loadComponent: () => import('./dashboard/dashboard.page').then(m => m.DashboardPage) },
  {
    path: 'ais-dashboard',
    loadComponent: () => import('./ais-dashboard/ais-dashboard.page').then(m => m.AisDashboardPage),
  },
];

/** Returns the grid's URL for the status tile that the user last clicked on a dashboard. Falls back to all vehicles. */
function findGridUrl() {
  const lastStatus = inject(Session).getText('filterActive');
  return `/tabs/gridview/${lastStatus ?? 'All'}`;
}

export const tabRoutes: Routes = [
  { path: 'members', children: dashboardRoutes },
  { path: 'gridview', pathMatch: 'full', redirectTo: findGridUrl },
  // `type` is a status, "All", or "Vin" for a list of vehicles from another page. The map ignores statuses and shows
  // the whole fleet. The alerts page ignores `type` altogether.
  {
    path: 'gridview/:type',
    loadComponent: () => import('./gridview-tab/gridview-tab.page').then(m => m.GridviewTabPage),
  },
  {
    path: 'mapview/:type',
    loadComponent: () => import('./mapview-tab/mapview-tab.page').then(m => m.MapviewTabPage),
  },
  {
    path: 'alerts/:type',
    loadComponent: () => import('./alerts-tab/alerts-tab.page').then(m => m.AlertsTabPage),
  },
];

export const liveRoutes: Routes = [
  {
    path: 'detail-view',
    loadComponent: () => import('./gridview-tab/detail-view/detail-view.page').then(m => m.DetailViewPage),
  },
  { path: 'asset-info', loadComponent: () => import('./asset-info/asset-info.page').then(m => m.AssetInfoPage) },
];
