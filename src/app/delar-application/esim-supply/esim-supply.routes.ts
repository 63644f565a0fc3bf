import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

export const esimSupplyRoutes: Routes = [
  {
    path: 'tabs-login/esim-details',
    loadComponent: () => import('./esim-details/esim-details.page').then(m => m.EsimDetailsPage),
  },
  {
    path: 'tabs-login/esim-details/download-msisdn',
    loadComponent: () => import('./esim-details/download-msisdn.component').then(m => m.DownloadMsisdnComponent),
    providers: [popupAsPage],
  },
  {
    path: 'tabs-login/esim-manufacture-details',
    loadComponent: () =>
      import('./esim-manufacture-details/esim-manufacture-details.page').then(m => m.EsimManufactureDetailsPage),
  },
  {
    path: 'tabs-login/esim-production-detail',
    loadComponent: () =>
      import('./esim-production-detail/esim-production-detail.page').then(m => m.EsimProductionDetailPage),
  },
  {
    path: 'tabs-login/esim-purchase-details',
    loadComponent: () =>
      import('./esim-purchase-details/esim-purchase-details.page').then(m => m.EsimPurchaseDetailsPage),
  },
  {
    path: 'tabs-login/esim-sales-detail',
    loadComponent: () => import('./esim-sales-detail/esim-sales-detail.page').then(m => m.EsimSalesDetailPage),
  },
  {
    path: 'tabs-login/esim-sales-invoice-details',
    loadComponent: () =>
      import('./esim-sales-invoice-details/esim-sales-invoice-details.page').then(m => m.EsimSalesInvoiceDetailsPage),
  },
  {
    path: 'tabs-login/esim-transport-details',
    loadComponent: () =>
      import('./esim-transport-details/esim-transport-details.page').then(m => m.EsimTransportDetailsPage),
  },
];
