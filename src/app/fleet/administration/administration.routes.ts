import { Routes } from '@angular/router';

export const administrationRoutes: Routes = [
  {
    path: 'manage-fleet/:pagecomp',
    canMatch: [(_, [, page]) => !page || ['vehicles', 'users', 'operators', 'profile'].includes(page.path)],
    loadComponent: () => import('./manage-fleet/manage-fleet.page').then(m => m.ManageFleetPage),
  },
  {
    path: 'generalform',
    loadComponent: () => import('./generalform/generalform.page').then(m => m.GeneralformPage),
  },
  {
    path: 'maintanence',
    loadComponent: () => import('./maintanence/maintanence.page').then(m => m.MaintanencePage),
  },
  {
    path: 'advanced-expense-maintenance',
    loadComponent: () =>
      import('./advanced-expense-maintenance/advanced-expense-maintenance.page').then(
        m => m.AdvancedExpenseMaintenancePage,
      ),
  },
];
