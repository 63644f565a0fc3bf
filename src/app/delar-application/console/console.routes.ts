import { Routes } from '@angular/router';

export const consoleRoutes: Routes = [
  {
    path: 'tabs-login/new-dashboard',
    loadComponent: () => import('./new-dashboard/new-dashboard.page').then(m => m.NewDashboardPage),
  },
  {
    path: 'assert-status-list/:name',
    loadComponent: () => import('./assert-status-list/assert-status-list.page').then(m => m.AssertStatusListPage),
  },
  {
    path: 'profile-detail',
    loadComponent: () => import('./profile-detail/profile-detail.page').then(m => m.ProfileDetailPage),
  },
  {
    path: 'tabs-login/sales-report',
    loadComponent: () => import('./sales-report/sales-report.page').then(m => m.SalesReportPage),
  },
];
