import { addPlaceRoutes } from './city/places.ts';
import { addTileRoutes } from './city/tiles.ts';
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
import { addAlertRoutes } from './fleet/alerts.ts';
import { addCommandRoutes } from './fleet/commands.ts';
import { addDashboardRoutes } from './fleet/dashboard.ts';
import { addDiagnosisRoutes } from './fleet/diagnosis.ts';
import { addLiveFleetRoutes } from './fleet/live-fleet.ts';
import { addLoginRoutes } from './fleet/login.ts';
import { addReminderRoutes } from './fleet/maintenance.ts';
import { addOperatorRoutes } from './fleet/operators.ts';
import { addPreferenceRoutes } from './fleet/preferences.ts';
import { addVehicleReportRoutes } from './fleet/reports.ts';
import { addSettingsRoutes } from './fleet/settings.ts';
import { addStationRoutes } from './fleet/stations.ts';
import { addTrackHistoryRoutes } from './fleet/track-history.ts';
import { addTripLinkRoutes } from './fleet/trip-links.ts';
import { addTripRoutes } from './fleet/trips.ts';
import { addUserRoutes } from './fleet/users.ts';
import { addVehicleDetailRoutes } from './fleet/vehicle-details.ts';
import { addVehicleHistoryRoutes } from './fleet/vehicle-history.ts';
import { addVehicleRoutes } from './fleet/vehicles.ts';
import { addZoneRoutes } from './fleet/zones.ts';
import { addBookkeepingRoutes } from './fms/books.ts';
import { addHaulierFigureRoutes } from './fms/figures.ts';
import { addHaulierTripRoutes } from './fms/journeys.ts';
import { addWorkshopRoutes } from './fms/workshop.ts';
import { addCommercialMapRoutes } from './third-party/commercial-map.ts';
import { addFileRoutes } from './third-party/files.ts';
import { addHelpdeskRoutes } from './third-party/helpdesk.ts';
import { addDirectionsRoutes } from './third-party/routing.ts';
import { addSmsRoutes } from './third-party/sms.ts';
import { addParentAppRoutes } from './school/parents.ts';
import { addSchoolMessageRoutes } from './school/school-messages.ts';
import { addSchoolRegisterRoutes } from './school/registers.ts';
import { addSchoolTripRoutes } from './school/school-trips.ts';
import { addStudentReportRoutes } from './school/student-reports.ts';
import { addStudentRoutes } from './school/students.ts';
import type { Routes } from './routes.ts';
import type { World } from './world.ts';

/**
 * Each function adds the endpoints for one area of the app or one third-party service. Keep data that only these
 * endpoints use inside the function, and put shared data in the world. Both are recreated on every `reset()`.
 */
export const areas: ((routes: Routes, world: World) => void)[] = [
  addLoginRoutes,
  addLiveFleetRoutes,
  addDashboardRoutes,
  addAlertRoutes,
  addVehicleRoutes,
  addVehicleDetailRoutes,
  addVehicleHistoryRoutes,
  addTrackHistoryRoutes,
  addTripRoutes,
  addVehicleReportRoutes,
  addZoneRoutes,
  addTripLinkRoutes,
  addStationRoutes,
  addOperatorRoutes,
  addUserRoutes,
  addReminderRoutes,
  addCommandRoutes,
  addSettingsRoutes,
  addPreferenceRoutes,
  addDiagnosisRoutes,

  addStudentRoutes,
  addSchoolRegisterRoutes,
  addSchoolTripRoutes,
  addSchoolMessageRoutes,
  addStudentReportRoutes,
  addParentAppRoutes,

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

  addHaulierTripRoutes,
  addBookkeepingRoutes,
  addHaulierFigureRoutes,
  addWorkshopRoutes,

  addPlaceRoutes,
  addTileRoutes,
  addFileRoutes,
  addCommercialMapRoutes,
  addHelpdeskRoutes,
  addDirectionsRoutes,
  addSmsRoutes,
];
