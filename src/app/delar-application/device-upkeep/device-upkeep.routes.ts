import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

export const deviceUpkeepRoutes: Routes = [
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
];
