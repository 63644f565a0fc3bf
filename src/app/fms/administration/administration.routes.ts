import { Routes } from '@angular/router';

export const administrationRoutes: Routes = [
  { path: 'fms-manage', loadComponent: () => import('./fms-manage/fms-manage.page').then(m => m.FmsManagePage) },
  {
    path: 'fms-operators',
    loadComponent: () => import('./fms-operators/fms-operators.page').then(m => m.FmsOperatorsPage),
  },
  { path: 'fms-profile', loadComponent: () => import('./fms-profile/fms-profile.page').then(m => m.FmsProfilePage) },
];
