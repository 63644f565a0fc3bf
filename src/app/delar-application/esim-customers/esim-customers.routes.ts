import { Routes } from '@angular/router';

export const esimCustomersRoutes: Routes = [
  {
    path: 'tabs-login/esim-dealer-detail',
    loadComponent: () => import('./esim-dealer-detail/esim-dealer-detail.page').then(m => m.EsimDealerDetailPage),
  },
];
