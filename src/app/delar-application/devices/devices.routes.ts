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
    path: 'tabs-login/device-block',
    loadComponent: () => import('./device-block/device-block.page').then(m => m.DeviceBlockPage),
  },
  {
    path: 'tabs-login/device-return-details',
    loadComponent: () =>
      import('./device-return-details/device-return-details.page').then(m => m.DeviceReturnDetailsPage),
  },
  {
    path: 'tabs-login/device-replace-details',
    loadComponent: () =>
      import('./device-replace-details/device-replace-details.page').then(m => m.DeviceReplaceDetailsPage),
  },
  {
    path: 'tabs-login/device-replace-details/add-device',
    loadComponent: () => import('./device-replace-details/add-device.component').then(m => m.AddDeviceComponent),
    providers: [popupAsPage],
    data: { value: '' },
  },
  {
    path: 'tabs-login/device-replace-details/replace',
    loadComponent: () => import('./device-replace-details/replace.component').then(m => m.ReplaceComponent),
    providers: [popupAsPage],
    data: { value: {} },
  },
  {
    path: 'tabs-login/warranty-expiry',
    loadComponent: () => import('./warranty-expiry/warranty-expiry.page').then(m => m.WarrantyExpiryPage),
  },
  {
    path: 'tabs-login/backend-server-credential',
    loadComponent: () =>
      import('./backend-server-credential/backend-server-credential.page').then(m => m.BackendServerCredentialPage),
  },
  {
    path: 'tabs-login/third-party-vin',
    loadComponent: () => import('./third-party-vin/third-party-vin.page').then(m => m.ThirdPartyVinPage),
  },
  {
    path: 'tabs-login/sim-change-provider',
    loadComponent: () => import('./sim-change-provider/sim-change-provider.page').then(m => m.SimChangeProviderPage),
  },
  {
    path: 'tabs-login/missing-summary-report',
    loadComponent: () =>
      import('./missing-summary-report/missing-summary-report.page').then(m => m.MissingSummaryReportPage),
  },
  {
    path: 'tabs-login/odo-meter-change-details',
    loadComponent: () =>
      import('./odo-meter-change-details/odo-meter-change-details.page').then(m => m.OdoMeterChangeDetailsPage),
  },
  {
    path: 'tabs-login/box-dealer-change',
    loadComponent: () => import('./box-dealer-change/box-dealer-change.page').then(m => m.BoxDealerChangePage),
  },
  {
    path: 'tabs-login/odo-meter-change-details/edit-detail',
    loadComponent: () =>
      import('./odo-meter-change-details/edit-detail/edit-detail.component').then(m => m.EditDetailComponent),
    providers: [popupAsPage],
    data: { value: {} },
  },
  {
    path: 'tabs-login/device-commands',
    loadComponent: () => import('./device-commands/device-commands.page').then(m => m.DeviceCommandsPage),
  },
  {
    path: 'tabs-login/firmware-ais140-upload',
    loadComponent: () =>
      import('./firmware-ais140-upload/firmware-ais140-upload.page').then(m => m.FirmwareAis140UploadPage),
  },
  {
    path: 'tabs-login/firmware-ais140-upload/password-popup',
    loadComponent: () =>
      import('./firmware-ais140-upload/password-popup.component').then(m => m.PasswordPopupComponent),
    providers: [popupAsPage],
  },
  {
    path: 'tabs-login/firmware-ais140-view',
    loadComponent: () => import('./firmware-ais140-view/firmware-ais140-view.page').then(m => m.FirmwareAis140ViewPage),
  },
  {
    path: 'tabs-login/firmware-ais140-view/history',
    loadComponent: () => import('./firmware-ais140-view/history.component').then(m => m.HistoryComponent),
    providers: [popupAsPage],
    data: { value: {} },
  },
  {
    path: 'tabs-login/device-activation-history/comment',
    loadComponent: () => import('../shared/cards/comment.component').then(m => m.CommentComponent),
    providers: [popupAsPage],
    data: { value: {}, heading: 'Comment' },
  },
];
