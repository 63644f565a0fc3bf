import { Routes } from '@angular/router';
import { popupAsPage } from '@app/blocks/popup/popup-as-page';

export const reportsRoutes: Routes = [
  {
    path: 'reports/:plateNo',
    children: [
      { path: '', loadComponent: () => import('./reports.page').then(m => m.ReportsPage) },
      {
        path: 'latlongData',
        loadComponent: () =>
          import('@app/components/lat-long-map-picker/lat-long-map-picker.page').then(m => m.LatLongMapPickerPage),
        providers: [popupAsPage],
        // Without this value, the router would set the input `currentLocation` to `undefined`.
        data: { currentLocation: '' },
      },
      {
        // Matches the `route` of a report in the catalogue.
        path: ':route',
        resolve: { reports: () => import('@app/components/reports/catalogue').then(m => m.allReports) },
        loadComponent: () => import('@app/components/reports/result/result.page').then(m => m.ResultPage),
      },
    ],
  },
];
