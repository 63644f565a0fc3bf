import { Routes } from '@angular/router';

/** Stands for the `route` of a report, which the result page receives as an input. */
const reportRoute = ':route';

export const reportsRoutes: Routes = [
  {
    path: 'fmsreports/:plateNo',
    children: [
      { path: '', loadComponent: () => import('./fmsreports/fmsreports.page').then(m => m.FmsreportsPage) },
      {
        path: reportRoute,
        resolve: { reports: () => import('./catalogue').then(m => m.haulierReports) },
        loadComponent: () => import('@app/components/reports/result/result.page').then(m => m.ResultPage),
      },
    ],
  },
  {
    path: 'fms-tripreport',
    loadComponent: () => import('./fms-tripreport/fms-tripreport.page').then(m => m.FmsTripreportPage),
  },
];
