import { Routes } from '@angular/router';

/**
 * URL parameter that identifies the report. The router passes it to the result page's `route` input, so the names must
 * match.
 */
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
