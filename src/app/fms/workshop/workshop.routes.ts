import { Routes } from '@angular/router';

export const workshopRoutes: Routes = [
  { path: 'inventory', loadComponent: () => import('./inventory/inventory.page').then(m => m.InventoryPage) },
  {
    path: 'job-card-details',
    loadComponent: () => import('./job-card-details/job-card-details.page').then(m => m.JobCardDetailsPage),
  },
];
