import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

export const providerRenewalsRoutes: Routes = [
  {
    path: 'tabs-login/rsu-details',
    loadComponent: () => import('./rsu-details/rsu-details.page').then(m => m.RSUDetailsPage),
  },
  {
    path: 'tabs-login/rsu-details/renewal-details',
    loadComponent: () => import('./rsu-details/renewal-details.component').then(m => m.RenewalDetailsComponent),
    providers: [popupAsPage],
  },
  {
    path: 'tabs-login/rsu-request',
    loadComponent: () => import('./rsu-request/rsu-request.page').then(m => m.RSURequestPage),
  },
  {
    path: 'tabs-login/senorise-rsu',
    loadComponent: () => import('./senorise-rsu/senorise-rsu.page').then(m => m.SenoriseRSUPage),
  },
  {
    path: 'tabs-login/senorise-rsu/sensorise-renewal',
    loadComponent: () => import('./senorise-rsu/add-sensorise.component').then(m => m.AddSensoriseComponent),
  },
  {
    path: 'tabs-login/sensorise-rsu-status',
    loadComponent: () => import('./sensorise-rsu-status/sensorise-rsu-status.page').then(m => m.SensoriseRsuStatusPage),
  },
  {
    path: 'tabs-login/rsu-iccid-details',
    loadComponent: () => import('./rsu-iccid-details/rsu-iccid-details.page').then(m => m.RsuIccidDetailsPage),
  },
  {
    path: 'tabs-login/iccid-details',
    loadComponent: () => import('./iccid-details/iccid-details.page').then(m => m.IccidDetailsPage),
  },
  {
    path: 'tabs-login/sensorise-rsu-report',
    loadComponent: () => import('./sensorise-rsu-report/sensorise-rsu-report.page').then(m => m.SensoriseRsuReportPage),
  },
  {
    path: 'tabs-login/sensorise-product-detail',
    loadComponent: () =>
      import('./sensorise-product-detail/sensorise-product-detail.page').then(m => m.SensoriseProductDetailPage),
  },
  {
    path: 'tabs-login/sensorise-invoice-detail',
    loadComponent: () =>
      import('./sensorise-invoice-detail/sensorise-invoice-detail.page').then(m => m.SensoriseInvoiceDetailPage),
  },
  {
    path: 'tabs-login/sensorise-invoice-detail-new',
    loadComponent: () =>
      import('./sensorise-invoice-detail-new/sensorise-invoice-detail-new.page').then(
        m => m.SensoriseInvoiceDetailNewPage,
      ),
  },
  {
    path: 'tabs-login/sensorice-advance-payment',
    loadComponent: () =>
      import('./sensorice-advance-payment/sensorice-advance-payment.page').then(m => m.SensoriceAdvancePaymentPage),
  },
  {
    path: 'tabs-login/sensorise-payments',
    loadComponent: () => import('./sensorise-payments/sensorise-payments.page').then(m => m.SensorisePaymentsPage),
  },
];
