import { Routes } from '@angular/router';

/**
 * Pages for shared trips. They have no session guard, so visitors can open them without logging in. For logged-in
 * users, `livetrack/vin` shows the selected vehicle.
 */
export const tripLinkRoutes: Routes = [
  { path: 'livetrack/:key', loadComponent: () => import('./livetrack/livetrack.page').then(m => m.LivetrackPage) },
  {
    path: 'live-track',
    loadComponent: () => import('./live-track/akmessages.component').then(m => m.AkmessagesComponent),
  },
];

export const trackingRoutes: Routes = [
  {
    path: 'odometer-history',
    loadComponent: () => import('./odometer-history/odometer-history.page').then(m => m.OdometerHistoryPage),
  },
  { path: 'nearby', loadComponent: () => import('./nearby/nearby.page').then(m => m.NearbyPage) },
  { path: 'stations/:type', loadComponent: () => import('./stations/stations.page').then(m => m.StationsPage) },
  {
    path: 'geofence/:type/:vin',
    loadComponent: () => import('./geofence/geofence.page').then(m => m.GeofencePage),
  },
  {
    path: 'trackhistory',
    loadComponent: () => import('./trackhistory/trackhistory.page').then(m => m.TrackhistoryPage),
  },
  {
    path: 'trip-summary',
    loadComponent: () => import('./trip-summary/vehicle-trip-summary.page').then(m => m.VehicleTripSummaryPage),
  },
];
