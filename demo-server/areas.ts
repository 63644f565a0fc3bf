import { places } from './city/places.ts';
import { tiles } from './city/tiles.ts';
import { cardFigures } from './dealers/card-figures.ts';
import { certificates } from './dealers/certificates.ts';
import { customerDevices } from './dealers/customer-devices.ts';
import { dealerConsole } from './dealers/console.ts';
import { dealerInvoices } from './dealers/dealer-invoices.ts';
import { deviceCards } from './dealers/device-cards.ts';
import { deviceExchange } from './dealers/device-exchange.ts';
import { deviceLookUps } from './dealers/device-look-ups.ts';
import { deviceUpkeep } from './dealers/device-upkeep.ts';
import { esimBilling } from './dealers/esim-billing.ts';
import { esimCustomers } from './dealers/esim-customers.ts';
import { esimDashboards } from './dealers/esim-dashboards.ts';
import { esimSupply } from './dealers/esim-supply.ts';
import { onboarding } from './dealers/onboarding.ts';
import { pendingBills, pendingInvoices } from './dealers/pending-invoices.ts';
import { providerBilling } from './dealers/provider-billing.ts';
import { providerRenewals } from './dealers/provider-renewals.ts';
import { requestedServices } from './dealers/requested-services.ts';
import { sensoriseSupply } from './dealers/sensorise-supply.ts';
import { serviceInvoices } from './dealers/service-invoices.ts';
import { serviceRequests } from './dealers/service-requests.ts';
import { stock } from './dealers/stock.ts';
import { whitelisting } from './dealers/whitelisting.ts';
import { accountMappings } from './dealers/account-mappings.ts';
import { alerts } from './fleet/alerts.ts';
import { commands } from './fleet/commands.ts';
import { dashboard } from './fleet/dashboard.ts';
import { diagnosis } from './fleet/diagnosis.ts';
import { liveFleet } from './fleet/live-fleet.ts';
import { login } from './fleet/login.ts';
import { maintenance } from './fleet/maintenance.ts';
import { operators } from './fleet/operators.ts';
import { preferences } from './fleet/preferences.ts';
import { reports } from './fleet/reports.ts';
import { settings } from './fleet/settings.ts';
import { stations } from './fleet/stations.ts';
import { trackHistory } from './fleet/track-history.ts';
import { tripLinks } from './fleet/trip-links.ts';
import { trips } from './fleet/trips.ts';
import { users } from './fleet/users.ts';
import { vehicleDetails } from './fleet/vehicle-details.ts';
import { vehicleHistory } from './fleet/vehicle-history.ts';
import { vehicles } from './fleet/vehicles.ts';
import { zones } from './fleet/zones.ts';
import { books } from './fms/books.ts';
import { figures } from './fms/figures.ts';
import { journeys } from './fms/journeys.ts';
import { workshop } from './fms/workshop.ts';
import { commercialMap } from './third-party/commercial-map.ts';
import { files } from './third-party/files.ts';
import { helpdesk } from './third-party/helpdesk.ts';
import { routing } from './third-party/routing.ts';
import { sms } from './third-party/sms.ts';
import { parents } from './school/parents.ts';
import { schoolMessages } from './school/school-messages.ts';
import { schoolRegisters } from './school/registers.ts';
import { schoolTrips } from './school/school-trips.ts';
import { studentReports } from './school/student-reports.ts';
import { students } from './school/students.ts';
import type { Routes } from './routes.ts';
import type { World } from './world.ts';

/**
 * To add an area, write a function that takes the routes and the world, and name it here. What only the area reads
 * lives inside that function; what others read too is in the world. Both begin anew at every reset.
 */
export const areas: ((routes: Routes, world: World) => void)[] = [
  login,
  liveFleet,
  dashboard,
  alerts,
  vehicles,
  vehicleDetails,
  vehicleHistory,
  trackHistory,
  trips,
  reports,
  zones,
  tripLinks,
  stations,
  operators,
  users,
  maintenance,
  commands,
  settings,
  preferences,
  diagnosis,

  students,
  schoolRegisters,
  schoolTrips,
  schoolMessages,
  studentReports,
  parents,

  dealerConsole,
  stock,
  onboarding,
  esimDashboards,
  cardFigures,
  esimBilling,
  esimSupply,
  esimCustomers,
  serviceRequests,
  requestedServices,
  serviceInvoices,
  pendingInvoices,
  pendingBills,
  dealerInvoices,
  accountMappings,
  customerDevices,
  certificates,
  sensoriseSupply,
  providerRenewals,
  providerBilling,
  deviceCards,
  deviceLookUps,
  deviceExchange,
  deviceUpkeep,
  whitelisting,

  journeys,
  books,
  figures,
  workshop,

  places,
  tiles,
  files,
  commercialMap,
  helpdesk,
  routing,
  sms,
];
