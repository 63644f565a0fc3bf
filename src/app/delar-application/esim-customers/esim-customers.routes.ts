/*
 * Maps the paths of the eSIM customer pages to their components, each imported on demand when its
 * route is activated rather than along with this list.
 */
import { Routes } from '@angular/router';

export const esimCustomersRoutes: Routes = [
  {
    path: 'tabs-login/esim-bsnl-certificate',
    // The router needs the component class, so `then` takes the named export out of the loaded
    // module. Renaming the class means changing it here too.
    loadComponent: () =>
      import('./esim-bsnl-certificate/esim-bsnl-certificate.page').then(m => m.EsimBsnlCertificatePage),
  },
  {
    path: 'tabs-login/esim-ca-report',
    loadComponent: () => import('./esim-ca-report/esim-ca-report.page').then(m => m.EsimCaReportPage),
  },
  {
    path: 'tabs-login/esim-ca-request',
    loadComponent: () => import('./esim-ca-request/esim-ca-request.page').then(m => m.EsimCaRequestPage),
  },
  {
    path: 'tabs-login/esim-customer-ca-details',
    loadComponent: () =>
      import('./esim-customer-ca-details/esim-customer-ca-details.page').then(m => m.EsimCustomerCaDetailsPage),
  },
  {
    path: 'tabs-login/esim-dealer-detail',
    loadComponent: () => import('./esim-dealer-detail/esim-dealer-detail.page').then(m => m.EsimDealerDetailPage),
  },
];
