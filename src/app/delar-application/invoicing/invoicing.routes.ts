import { Routes } from '@angular/router';

export const invoicingRoutes: Routes = [
  {
    path: 'pending-invoice',
    loadComponent: () => import('./pending-invoice/pending-invoice.page').then(m => m.PendingInvoicePage),
  },
  {
    path: 'tabs-login/renewal-invoice-details',
    loadComponent: () =>
      import('./renewal-invoice-details/renewal-invoice-details.page').then(m => m.RenewalInvoiceDetailsPage),
  },
  {
    path: 'tabs-login/topup-invoice-details',
    loadComponent: () =>
      import('./topup-invoice-details/topup-invoice-details.page').then(m => m.TopupInvoiceDetailsPage),
  },
  {
    path: 'tabs-login/extend-oneyear-invoice-details',
    loadComponent: () =>
      import('./extend-oneyear-invoice-details/extend-oneyear-invoice-details.page').then(
        m => m.ExtendOneyearInvoiceDetailsPage,
      ),
  },
  {
    path: 'tabs-login/certificate-invoice-details',
    loadComponent: () =>
      import('./certificate-invoice-details/certificate-invoice-details.page').then(
        m => m.CertificateInvoiceDetailsPage,
      ),
  },
  {
    path: 'tabs-login/sales-invoice-details',
    loadComponent: () =>
      import('./sales-invoice-details/sales-invoice-details.page').then(m => m.SalesInvoiceDetailsPage),
  },
  {
    path: 'tabs-login/device-extend-oneyear-invoice-details',
    loadComponent: () =>
      import('./device-extend-oneyear-invoice-details/device-extend-oneyear-invoice-details.page').then(
        m => m.DeviceExtendOneyearInvoiceDetailsPage,
      ),
  },
  {
    path: 'tabs-login/device-renewal-invoice-details',
    loadComponent: () =>
      import('./device-renewal-invoice-details/device-renewal-invoice-details.page').then(
        m => m.DeviceRenewalInvoiceDetailsPage,
      ),
  },
  {
    path: 'tabs-login/device-topup-invoice-details',
    loadComponent: () =>
      import('./device-topup-invoice-details/device-topup-invoice-details.page').then(
        m => m.DeviceTopupInvoiceDetailsPage,
      ),
  },
  {
    path: 'tabs-login/device-certificate-invoice-details',
    loadComponent: () =>
      import('./device-certificate-invoice-details/device-certificate-invoice-details.page').then(
        m => m.DeviceCertificateInvoiceDetailsPage,
      ),
  },
  {
    path: 'tabs-login/zoho-books-customers',
    loadComponent: () => import('./zoho-books-customers/zoho-books-customers.page').then(m => m.ZohoBooksCustomersPage),
  },
  {
    path: 'tabs-login/zoho-books-products',
    loadComponent: () => import('./zoho-books-products/zoho-books-products.page').then(m => m.ZohoBooksProductsPage),
  },
];
