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
  {
    path: 'tabs-login/card-activation-dashboard',
    loadComponent: () =>
      import('./card-activation-dashboard/card-activation-dashboard.page').then(m => m.CardActivationDashboardPage),
  },
  {
    path: 'tabs-login/card-end-dashboard',
    loadComponent: () => import('./card-end-dashboard/card-end-dashboard.page').then(m => m.CardEndDashboardPage),
  },
  {
    path: 'tabs-login/card-end-dashboard/dashboardgrid',
    loadComponent: () =>
      import('./card-end-dashboard/dashboardgrid/card-end-grid.component').then(m => m.CardEndGridComponent),
  },
  {
    path: 'tabs-login/esim-dashboard',
    loadComponent: () => import('./esim-dashboard/esim-dashboard.page').then(m => m.EsimDashboardPage),
  },
  {
    path: 'tabs-login/esim-change-password',
    loadComponent: () => import('./esim-change-password/esim-change-password.page').then(m => m.EsimChangePasswordPage),
  },
  {
    path: 'tabs-login/renewal',
    loadComponent: () => import('./renewal/renewal-placeholder.page').then(m => m.RenewalPlaceholderPage),
  },
];
