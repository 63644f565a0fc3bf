import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

export const devicesRoutes: Routes = [
  {
    path: 'tabs-login/device-status-update',
    loadComponent: () => import('./device-status-update/device-status-update.page').then(m => m.DeviceStatusUpdatePage),
  },
  {
    path: 'tabs-login/device-activation',
    loadComponent: () => import('./device-activation/device-activation.page').then(m => m.DeviceActivationPage),
  },
  {
    path: 'tabs-login/device-activation-history',
    loadComponent: () =>
      import('./device-activation-history/device-activation-history.page').then(m => m.DeviceActivationHistoryPage),
  },
  {
    path: 'tabs-login/ca-report',
    loadComponent: () => import('./ca-report/ca-report.page').then(m => m.CaReportPage),
  },
  {
    path: 'tabs-login/ca-request',
    loadComponent: () => import('./ca-request/ca-request.page').then(m => m.CARequestPage),
  },
  {
    path: 'tabs-login/dealer-imeicheck-details',
    loadComponent: () =>
      import('./dealer-imeicheck-details/dealer-imeicheck-details.page').then(m => m.DealerImeicheckDetailsPage),
  },
  {
    path: 'tabs-login/imei-full-details',
    loadComponent: () => import('./imei-full-details/imei-full-details.page').then(m => m.ImeiFullDetailsPage),
  },
  {
    path: 'tabs-login/check-imei',
    loadComponent: () => import('./check-imei/check-imei.page').then(m => m.CheckImeiPage),
  },
  {
    path: 'tabs-login/device-data-last-received',
    loadComponent: () =>
      import('./device-data-last-received/device-data-last-received.page').then(m => m.DeviceDataLastReceivedPage),
  },
  {
    path: 'tabs-login/device-activation-history/comment',
    loadComponent: () => import('../shared/cards/comment.component').then(m => m.CommentComponent),
    providers: [popupAsPage],
    data: { value: {}, heading: 'Comment' },
  },
];
