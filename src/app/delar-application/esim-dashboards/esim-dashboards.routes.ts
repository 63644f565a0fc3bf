import { Routes } from '@angular/router';

export const esimDashboardsRoutes: Routes = [
  {
    path: 'tabs-login/esim-dashboards',
    loadComponent: () => import('./esim-dashboards/esim-dashboards.page').then(m => m.EsimDashboardsPage),
  },
  {
    path: 'tabs-login/esim-home',
    loadComponent: () => import('./esim-home/esim-home.page').then(m => m.EsimHomePage),
  },
];
