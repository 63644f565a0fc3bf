import { Routes } from '@angular/router';

export const settingsRoutes: Routes = [
  { path: 'settings/:type', loadComponent: () => import('./settings/settings.page').then(m => m.SettingsPage) },
  {
    path: 'change-number',
    loadComponent: () => import('./change-number/change-number.page').then(m => m.ChangeNumberPage),
  },
  {
    path: 'diagnosis-user',
    loadComponent: () => import('./diagnosis-user/diagnosis-user.page').then(m => m.DiagnosisUserPage),
  },
  { path: 'diagnosis', loadComponent: () => import('./diagnosis/diagnosis.page').then(m => m.DiagnosisPage) },
];
