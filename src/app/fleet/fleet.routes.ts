import { Routes } from '@angular/router';
import { administrationRoutes } from './administration/administration.routes';
import { liveRoutes } from './live/live.routes';
import { phoneRoutes } from './phone/phone.routes';
import { reportsRoutes } from './reports/reports.routes';
import { settingsRoutes } from './settings/settings.routes';
import { ticketsRoutes } from './tickets/tickets.routes';
import { trackingRoutes } from './tracking/tracking.routes';

/** Most pages for fleet users. The live tabs, fleet management and school transport have routes of their own. */
export const fleetRoutes: Routes = [
  // The pages are prefetched in this order.
  ...reportsRoutes,
  ...administrationRoutes,
  ...liveRoutes,
  ...trackingRoutes,
  ...ticketsRoutes,
  ...settingsRoutes,
  ...phoneRoutes,
];
