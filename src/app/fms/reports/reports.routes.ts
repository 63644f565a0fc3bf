import { Routes } from '@angular/router';

/** URL segment with the name of a report. The result page has an input with the same name, `route`. */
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
