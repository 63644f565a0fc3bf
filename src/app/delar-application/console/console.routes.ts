import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

/**
 * Inputs for the renewal popup when it's opened by URL. In that case, no page has passed it a device, so it gets an
 * empty one.
 */
const inputsWithoutDevice = { value: {} };

export const consoleRoutes: Routes = [
  {
    path: 'tabs-login/new-dashboard',
    loadComponent: () => import('./new-dashboard/new-dashboard.page').then(m => m.NewDashboardPage),
  },
  {
    path: 'assert-status-list/:name',
    loadComponent: () => import('./assert-status-list/assert-status-list.page').then(m => m.AssertStatusListPage),
  },
  {
    path: 'profile-detail',
    loadComponent: () => import('./profile-detail/profile-detail.page').then(m => m.ProfileDetailPage),
  },
  {
    path: 'tabs-login/sales-report',
    loadComponent: () => import('./sales-report/sales-report.page').then(m => m.SalesReportPage),
  },
  {
    path: 'tabs-login/subscription',
    loadComponent: () => import('./subscription/subscription.page').then(m => m.SubscriptionPage),
  },
  {
    path: 'tabs-login/subscription/renewal',
    loadComponent: () => import('../shared/vehicles/renewal.page').then(m => m.RenewalPage),
    providers: [popupAsPage],
    data: inputsWithoutDevice,
  },
  {
    path: 'tabs-login/subscription/SusbscriptionReportComponent',
    loadComponent: () => import('./subscription/subscription-list.page').then(m => m.SubscriptionListPage),
  },
];
