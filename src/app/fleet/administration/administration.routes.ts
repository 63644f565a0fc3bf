import { Routes } from '@angular/router';

export const administrationRoutes: Routes = [
  {
    path: 'manage-fleet/:pagecomp',
    loadComponent: () => import('./manage-fleet/manage-fleet.page').then(m => m.ManageFleetPage),
  },
];
