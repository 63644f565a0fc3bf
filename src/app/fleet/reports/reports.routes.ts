import { Routes } from '@angular/router';

export const reportsRoutes: Routes = [
  {
    path: 'reports/:plateNo',
    children: [
      { path: '', loadComponent: () => import('./reports.page').then(m => m.ReportsPage) },
      { path: ':route', loadComponent: () => import('./result/result.page').then(m => m.ResultPage) },
    ],
  },
];
