import { Routes } from '@angular/router';

export const overviewRoutes: Routes = [
  {
    path: 'fms-dashboard',
    loadComponent: () => import('./fms-dashboard/fms-dashboard.page').then(m => m.FmsDashboardPage),
  },
];
