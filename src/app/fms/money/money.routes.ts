import { Routes } from '@angular/router';

export const moneyRoutes: Routes = [
  {
    path: 'expense-maintanence',
    loadComponent: () => import('./expense-maintanence/expense-maintanence.page').then(m => m.ExpenseMaintanencePage),
  },
  {
    path: 'income-maintanence',
    loadComponent: () => import('./income-maintanence/income-maintanence.page').then(m => m.IncomeMaintanencePage),
  },
  {
    path: 'currency-settings',
    loadComponent: () => import('./currency-settings/currency-settings.page').then(m => m.CurrencySettingsPage),
  },
];
