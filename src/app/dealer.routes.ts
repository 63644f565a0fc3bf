import { Routes } from '@angular/router';
import { consoleRoutes } from './delar-application/console/console.routes';
import { esimDashboardsRoutes } from './delar-application/esim-dashboards/esim-dashboards.routes';
import { onboardingRoutes } from './delar-application/onboarding/onboarding.routes';
import { stockRoutes } from './delar-application/stock/stock.routes';

/** All screens of the dealer application, which a fleet user never loads. */
export const dealerRoutes: Routes = [...consoleRoutes, ...stockRoutes, ...onboardingRoutes, ...esimDashboardsRoutes];
