import { Routes } from '@angular/router';
import { administrationRoutes } from './administration/administration.routes';
import { moneyRoutes } from './money/money.routes';
import { overviewRoutes } from './overview/overview.routes';
import { reportsRoutes } from './reports/reports.routes';
import { tripsRoutes } from './trips/trips.routes';
import { workshopRoutes } from './workshop/workshop.routes';

/** The fleet management pages, which are for hauliers. */
export const fmsRoutes: Routes = [
  ...overviewRoutes,
  ...tripsRoutes,
  ...moneyRoutes,
  ...workshopRoutes,
  ...reportsRoutes,
  ...administrationRoutes,
];
