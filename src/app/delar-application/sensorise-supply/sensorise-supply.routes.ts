import { Routes } from '@angular/router';

export const sensoriseSupplyRoutes: Routes = [
  {
    path: 'tabs-login/dealer-detail',
    loadComponent: () => import('./dealer-detail/dealer-detail.page').then(m => m.DealerDetailPage),
  },
];
