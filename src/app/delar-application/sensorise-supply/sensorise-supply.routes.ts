import { Routes } from '@angular/router';

export const sensoriseSupplyRoutes: Routes = [
  {
    path: 'tabs-login/purchase-detail',
    loadComponent: () => import('./purchase-detail/purchase-detail.page').then(m => m.PurchaseDetailPage),
  },
  {
    path: 'tabs-login/manufacture-detail',
    loadComponent: () => import('./manufacture-detail/manufacture-detail.page').then(m => m.ManufactureDetailPage),
  },
  {
    path: 'tabs-login/production-details',
    loadComponent: () => import('./production-details/production-details.page').then(m => m.ProductionDetailsPage),
  },
  {
    path: 'tabs-login/sales-detail',
    loadComponent: () => import('./sales-detail/sales-detail.page').then(m => m.SalesDetailPage),
  },
  {
    path: 'tabs-login/dealer-detail',
    loadComponent: () => import('./dealer-detail/dealer-detail.page').then(m => m.DealerDetailPage),
  },
];
