import { Routes } from '@angular/router';

export const devicesRoutes: Routes = [
  {
    path: 'tabs-login/device-status-update',
    loadComponent: () => import('./device-status-update/device-status-update.page').then(m => m.DeviceStatusUpdatePage),
  },
];
