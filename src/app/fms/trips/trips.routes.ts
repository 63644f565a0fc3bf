import { Routes } from '@angular/router';

export const tripsRoutes: Routes = [
  { path: 'trip', loadComponent: () => import('./trip/trip.page').then(m => m.TripPage) },
];
