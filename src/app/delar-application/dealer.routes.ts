import { Routes } from '@angular/router';
import { certificatesRoutes } from './certificates/certificates.routes';
import { consoleRoutes } from './console/console.routes';
import { deviceUpkeepRoutes } from './device-upkeep/device-upkeep.routes';
import { devicesRoutes } from './devices/devices.routes';
import { esimBillingRoutes } from './esim-billing/esim-billing.routes';
import { esimCustomersRoutes } from './esim-customers/esim-customers.routes';
import { esimDashboardsRoutes } from './esim-dashboards/esim-dashboards.routes';
import { esimServicesRoutes } from './esim-services/esim-services.routes';
import { esimSupplyRoutes } from './esim-supply/esim-supply.routes';
import { invoicingRoutes } from './invoicing/invoicing.routes';
import { onboardingRoutes } from './onboarding/onboarding.routes';
import { providerRenewalsRoutes } from './provider-renewals/provider-renewals.routes';
import { sensoriseSupplyRoutes } from './sensorise-supply/sensorise-supply.routes';
import { stockRoutes } from './stock/stock.routes';
import { whitelistingRoutes } from './whitelisting/whitelisting.routes';

const pages: Routes = [
  ...consoleRoutes,
  ...stockRoutes,
  ...onboardingRoutes,
  ...esimDashboardsRoutes,
  ...esimBillingRoutes,
  ...esimSupplyRoutes,
  ...esimCustomersRoutes,
  ...esimServicesRoutes,
  ...invoicingRoutes,
  ...sensoriseSupplyRoutes,
  ...providerRenewalsRoutes,
  ...devicesRoutes,
  ...deviceUpkeepRoutes,
  ...certificatesRoutes,
  ...whitelistingRoutes,
];

/** The pages that require a dealer login. They're lazy-loaded, so fleet users don't have to download them. */
export const dealerRoutes: Routes = [
  ...pages,
  // Most popups have no route of their own, so redirect their URLs to the page that opens them.
  ...pages.map(({ path }) => ({ path: `${path}/:popup`, redirectTo: `/${path}` })),
];
