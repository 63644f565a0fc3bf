import { Routes } from '@angular/router';

export const esimServicesRoutes: Routes = [
  {
    path: 'tabs-login/device-certificate-request',
    loadComponent: () =>
      import('./device-certificate-request/device-certificate-request.page').then(m => m.DeviceCertificateRequestPage),
  },
  {
    path: 'tabs-login/device-extend-one-year-request',
    loadComponent: () =>
      import('./device-extend-one-year-request/device-extend-one-year-request.page').then(
        m => m.DeviceExtendOneYearRequestPage,
      ),
  },
  {
    path: 'tabs-login/device-extend-oneyear-request-details',
    loadComponent: () =>
      import('./device-extend-oneyear-request-details/device-extend-oneyear-request-details.page').then(
        m => m.DeviceExtendOneyearRequestDetailsPage,
      ),
  },
  {
    path: 'tabs-login/device-extend-status-update',
    loadComponent: () =>
      import('./device-extend-status-update/device-extend-status-update.page').then(
        m => m.DeviceExtendStatusUpdatePage,
      ),
  },
  {
    path: 'tabs-login/device-topup-request',
    loadComponent: () => import('./device-topup-request/device-topup-request.page').then(m => m.DeviceTopupRequestPage),
  },
  {
    path: 'tabs-login/device-topup-request-details',
    loadComponent: () =>
      import('./device-topup-request-details/device-topup-request-details.page').then(
        m => m.DeviceTopupRequestDetailsPage,
      ),
  },
  {
    path: 'tabs-login/device-topup-status-update',
    loadComponent: () =>
      import('./device-topup-status-update/device-topup-status-update.page').then(m => m.DeviceTopupStatusUpdatePage),
  },
  {
    path: 'tabs-login/esim-device-detail-update',
    loadComponent: () =>
      import('./esim-device-detail-update/esim-device-detail-update.page').then(m => m.EsimDeviceDetailUpdatePage),
  },
  {
    path: 'tabs-login/esim-device-renewal-request',
    loadComponent: () =>
      import('./esim-device-renewal-request/esim-device-renewal-request.page').then(
        m => m.EsimDeviceRenewalRequestPage,
      ),
  },
  {
    path: 'tabs-login/esim-renewal',
    loadComponent: () => import('./esim-renewal/esim-renewal.page').then(m => m.EsimRenewalPage),
  },
  {
    path: 'tabs-login/esim-renewal-status-update',
    loadComponent: () =>
      import('./esim-renewal-status-update/esim-renewal-status-update.page').then(m => m.EsimRenewalStatusUpdatePage),
  },
];
