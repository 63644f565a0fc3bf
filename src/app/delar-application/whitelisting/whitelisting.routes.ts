import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

export const whitelistingRoutes: Routes = [
  {
    path: 'tabs-login/whitelisting-sms-details',
    loadComponent: () =>
      import('./whitelisting-sms-details/whitelisting-sms-details.page').then(m => m.WhitelistingSmsDetailsPage),
  },
  {
    path: 'tabs-login/whitelisting-sms-details/edit-detail',
    providers: [popupAsPage],
    loadComponent: () => import('./whitelisting-sms-details/edit-detail.component').then(m => m.EditDetailComponent),
  },
  {
    path: 'tabs-login/whitelisting-data-details',
    loadComponent: () =>
      import('./whitelisting-data-details/whitelisting-data-details.page').then(m => m.WhitelistingDataDetailsPage),
  },
  {
    path: 'tabs-login/whitelisting-data-details/edit-detail',
    providers: [popupAsPage],
    loadComponent: () => import('./whitelisting-data-details/edit-detail.component').then(m => m.EditDetailComponent),
  },
  {
    path: 'tabs-login/whitelisting-details',
    loadComponent: () =>
      import('./whitelisting-details/whitelisting-details.page').then(m => m.WhitelistingDetailsPage),
  },
  {
    path: 'tabs-login/whitelisting-master-detail',
    loadComponent: () =>
      import('./whitelisting-master-detail/whitelisting-master-detail.page').then(m => m.WhitelistingMasterDetailPage),
  },
  {
    path: 'tabs-login/whitelisting-master-detail/add-dealer-details',
    providers: [popupAsPage],
    loadComponent: () =>
      import('./whitelisting-master-detail/add-dealer-details.component').then(m => m.AddDealerDetailsComponent),
  },
];
