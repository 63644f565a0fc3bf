import { Routes } from '@angular/router';

export const reportsRoutes: Routes = [
  {
    path: 'reports/:plateNo',
    children: [
      { path: '', loadComponent: () => import('./reports.page').then(m => m.ReportsPage) },
      {
        path: ':route',
        resolve: { reports: () => import('@app/components/reports/catalogue').then(m => m.catalogue) },
        loadComponent: () => import('@app/components/reports/result/result.page').then(m => m.ResultPage),
      },
    ],
  },
];
