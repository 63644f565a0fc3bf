// All menu entries, with one table for each part of the app. Within a table, they're in the order of the side menu. The
// server sends the names of the entries that a user may open, so each name must be unique across the tables.
//
// The side menu, the dealer's tiles, the start pages, the route guards and the demo server share this file. It must not
// import anything, so that it works in all of them.

interface MenuEntry {
  icon: string;
  route: string;
  /** Text on the screen, if it differs from the server's name for the entry. */
  label?: string;
  /** Heading that the entry is listed under. */
  area: string;
  /** Whether the entry is only for the back office. */
  isBackOffice?: true;
}

/** Puts a group of entries under a shared heading. */
const buildArea = (area: string, entries: Record<string, Omit<MenuEntry, 'area'>>): Record<string, MenuEntry> =>
  Object.fromEntries(Object.entries(entries).map(([name, entry]) => [name, { ...entry, area }]));

export const fleetMenu: Record<string, MenuEntry> = {
  ...buildArea('Fleet', {
    Dashboard: { icon: 'speedometer-outline', route: '/tabs/members/dashboard' },
    'AIS dashboard': { icon: 'pie-chart-outline', route: '/tabs/members/ais-dashboard' },
    'Grid view': { icon: 'car-outline', route: '/tabs/gridview/All' },
    'Map view': { icon: 'map-outline', route: '/tabs/mapview/All' },
    Alerts: { icon: 'notifications-outline', route: '/tabs/alerts/All' },
    Reports: { icon: 'document-text-outline', route: '/reports/null' },
    Cameras: { icon: 'videocam-outline', route: '/camera-list' },
  }),
  ...buildArea('Administration', {
    Vehicles: { icon: 'car-sport-outline', route: '/manage-fleet/vehicles' },
    Users: { icon: 'person-add-outline', route: '/manage-fleet/users' },
    Operators: { icon: 'people-outline', route: '/manage-fleet/operators' },
    GeoFence: { icon: 'scan-circle-outline', route: '/geofence/All/null', label: 'Zones' },
    'Company profile': { icon: 'business-outline', route: '/manage-fleet/profile' },
    Maintenance: { icon: 'build-outline', route: '/maintanence' },
    Tickets: { icon: 'chatbubbles-outline', route: '/ticket' },
  }),
  ...buildArea('Set-up', {
    Settings: { icon: 'settings-outline', route: '/settings/All' },
    Diagnosis: { icon: 'pulse-outline', route: '/diagnosis-user' },
    'IMEI diagnosis': { icon: 'hardware-chip-outline', route: '/diagnosis' },
    'Change number': { icon: 'call-outline', route: '/change-number' },
  }),
};

/** Menu entries for hauliers, who record what each trip earns and costs. */
export const fleetManagementMenu: Record<string, MenuEntry> = {
  ...buildArea('Earnings', {
    FmsDashboard: { icon: 'trending-up-outline', route: '/fms-dashboard', label: 'Income and expense' },
    FmsTrips: { icon: 'navigate-outline', route: '/trip', label: 'Trips' },
    FmsExpenses: { icon: 'receipt-outline', route: '/expense-maintanence', label: 'Expenses' },
    FmsIncomes: { icon: 'cash-outline', route: '/income-maintanence', label: 'Incomes' },
    FmsReports: { icon: 'document-text-outline', route: '/fmsreports/null', label: 'Reports' },
  }),
  ...buildArea('Workshop', {
    FmsJobCards: { icon: 'construct-outline', route: '/job-card-details', label: 'Job cards' },
    FmsInventory: { icon: 'cube-outline', route: '/inventory', label: 'Inventory' },
  }),
  ...buildArea('Company', {
    FmsVehicles: { icon: 'car-sport-outline', route: '/fms-manage', label: 'Vehicles' },
    FmsOperators: { icon: 'people-outline', route: '/fms-operators', label: 'Operators' },
    FmsCurrency: { icon: 'wallet-outline', route: '/currency-settings', label: 'Currency' },
    FmsProfile: { icon: 'business-outline', route: '/fms-profile', label: 'Company profile' },
  }),
};

export const schoolMenu: Record<string, MenuEntry> = {
  ...buildArea('School', {
    Students: { icon: 'school-outline', route: '/student-details' },
    'Student upload': { icon: 'cloud-upload-outline', route: '/skt-excell' },
    Parents: { icon: 'people-circle-outline', route: '/parent-table' },
    Classes: { icon: 'library-outline', route: '/class-table' },
    Gates: { icon: 'enter-outline', route: '/gate-table' },
    Tags: { icon: 'pricetag-outline', route: '/tag-table' },
  }),
  ...buildArea('School buses', {
    'Routes and trips': { icon: 'bus-outline', route: '/route-trip' },
    'School days': { icon: 'calendar-number-outline', route: '/school-enable' },
    'Messages to parents': { icon: 'megaphone-outline', route: '/broadcast-sms' },
  }),
};

export const dealerMenu: Record<string, MenuEntry> = {
  ...buildArea('Overview', {
    Home: { icon: 'home-outline', route: '/tabs-login/new-dashboard' },
    SalesReport: { icon: 'logo-buffer', route: '/tabs-login/sales-report', label: 'Sales report' },
    Subscription: { icon: 'list-outline', route: '/tabs-login/subscription' },
    Profile: { icon: 'person-outline', route: '/profile-detail' },
  }),
  ...buildArea('Dealers', {
    DealerCreation: { icon: 'people-outline', route: '/tabs-login/add-delar', label: 'Dealer creation' },
    DealerHierarchy: { icon: 'git-network-outline', route: '/tabs-login/dealer-hierarchy', label: 'Dealer hierarchy' },
  }),
  ...buildArea('Stock', {
    Stocks: { icon: 'cube-outline', route: '/stocks' },
    StockUploader: { icon: 'cloud-upload-outline', route: '/tabs-login/stock-uploader', label: 'Stock upload' },
    DealerStockList: { icon: 'stats-chart-outline', route: '/tabs-login/dealer-stock-list', label: 'Dealer stock' },
    InventoryDetails: {
      icon: 'hardware-chip-outline',
      route: '/tabs-login/inventory-details',
      label: 'Device inventory',
    },
    InventoryDetailsNew: {
      icon: 'layers-outline',
      route: '/tabs-login/inventory-details-new',
      label: 'Inventory by dealer',
    },
    DealerAssign: { icon: 'enter-outline', route: '/tabs-login/dealer-assign', label: 'Assign vehicles to company' },
    DealerVehicleAssign: {
      icon: 'git-compare-outline',
      route: '/tabs-login/dealer-vehicle-assign',
      label: 'Assign vehicles to me',
    },
  }),
  ...buildArea('Customers', {
    Company: { icon: 'business-outline', route: '/tabs-login/dashboard', label: 'Companies' },
    CompanyCreation: { icon: 'albums-outline', route: '/tabs-login/dashboard/add-company', label: 'Company creation' },
    VehicleCreation: { icon: 'car-outline', route: '/tabs-login/vehicle-creation', label: 'Vehicle creation' },
    VehicleRegistration: {
      icon: 'clipboard-outline',
      route: '/tabs-login/vehicle-registration',
      label: 'Vehicle registration',
    },
    CompanyVehicles: { icon: 'car-sport-outline', route: '/company-vehicle', label: 'Company vehicles' },
  }),
  ...buildArea('Devices', {
    DeviceActivation: { icon: 'card-outline', route: '/tabs-login/device-activation', label: 'Device activation' },
    DealerDetail: { icon: 'flash-outline', route: '/tabs-login/dealer-detail', label: 'CA request' },
    DeviceStatusUpdate: {
      icon: 'radio-outline',
      route: '/tabs-login/device-status-update',
      label: 'Card status',
      isBackOffice: true,
    },
    DeviceActivationHistory: {
      icon: 'time-outline',
      route: '/tabs-login/device-activation-history',
      label: 'Activation history',
    },
    CaReport: { icon: 'reader-outline', route: '/tabs-login/ca-report', label: 'CA report' },
    CaRequest: {
      icon: 'file-tray-outline',
      route: '/tabs-login/ca-request',
      label: 'Provider CA requests',
      isBackOffice: true,
    },
    CheckImei: { icon: 'search-outline', route: '/tabs-login/check-imei', label: 'Check IMEI' },
    ImeiFullDetails: {
      icon: 'information-circle-outline',
      route: '/tabs-login/imei-full-details',
      label: 'IMEI details',
    },
    DealerImeicheckDetails: {
      icon: 'person-circle-outline',
      route: '/tabs-login/dealer-imeicheck-details',
      label: 'IMEIs by dealer',
    },
    DeviceDataLastReceived: {
      icon: 'pulse-outline',
      route: '/tabs-login/device-data-last-received',
      label: 'Data last received',
    },
  }),
  ...buildArea('Fitment certificates', {
    Certificate: { icon: 'shield-checkmark-outline', route: '/tabs-login/certificate', label: 'Fitment certificate' },
    CertificateGeneration: {
      icon: 'shield-checkmark-outline',
      route: '/tabs-login/certificate-generation',
      label: 'Distributor fitment',
    },
    CustomCertificate: {
      icon: 'shield-checkmark-outline',
      route: '/tabs-login/custom-certificate',
      label: 'RTO fitment',
    },
  }),
  ...buildArea('Whitelisting', {
    WhitelistingSms: {
      icon: 'chatbox-outline',
      route: '/tabs-login/whitelisting-sms-details',
      label: 'SMS whitelisting',
    },
    WhitelistingData: {
      icon: 'globe-outline',
      route: '/tabs-login/whitelisting-data-details',
      label: 'Data whitelisting',
    },
    WhitelistingDetails: {
      icon: 'list-outline',
      route: '/tabs-login/whitelisting-details',
      label: 'Whitelisting orders',
    },
    WhitelistingMaster: {
      icon: 'server-outline',
      route: '/tabs-login/whitelisting-master-detail',
      label: 'Whitelisting master',
      isBackOffice: true,
    },
  }),
  ...buildArea('Device upkeep', {
    DeviceBlock: { icon: 'ban-outline', route: '/tabs-login/device-block', label: 'Device block' },
    DeviceReplaceDetails: {
      icon: 'repeat-outline',
      route: '/tabs-login/device-replace-details',
      label: 'Device replacement',
    },
    DeviceReturnDetails: {
      icon: 'return-up-back-outline',
      route: '/tabs-login/device-return-details',
      label: 'Device return',
    },
    WarrantyExpiry: {
      icon: 'shield-checkmark-outline',
      route: '/tabs-login/warranty-expiry',
      label: 'Warranty and inventory',
      isBackOffice: true,
    },
    BackendServerCredential: {
      icon: 'key-outline',
      route: '/tabs-login/backend-server-credential',
      label: 'Backend servers',
      isBackOffice: true,
    },
    ThirdPartyVin: { icon: 'share-social-outline', route: '/tabs-login/third-party-vin', label: 'VIN forwarding' },
    SimChangeProvider: {
      icon: 'swap-horizontal-outline',
      route: '/tabs-login/sim-change-provider',
      label: 'SIM provider change',
      isBackOffice: true,
    },
    MissingSummaryReport: {
      icon: 'calendar-outline',
      route: '/tabs-login/missing-summary-report',
      label: 'Missing summary report',
      isBackOffice: true,
    },
    OdoMeterChangeDetails: {
      icon: 'speedometer-outline',
      route: '/tabs-login/odo-meter-change-details',
      label: 'Odometer changes',
      isBackOffice: true,
    },
    BoxDealerChange: {
      icon: 'cube-outline',
      route: '/tabs-login/box-dealer-change',
      label: 'Box dealer change',
      isBackOffice: true,
    },
    DeviceCommands: { icon: 'terminal-outline', route: '/tabs-login/device-commands', label: 'Device commands' },
    FirmwareAis140Upload: {
      icon: 'cloud-upload-outline',
      route: '/tabs-login/firmware-ais140-upload',
      label: 'Firmware upload',
    },
    FirmwareAis140View: {
      icon: 'code-download-outline',
      route: '/tabs-login/firmware-ais140-view',
      label: 'Firmware',
    },
  }),
  ...buildArea('Provider supply', {
    PurchaseDetail: {
      icon: 'bag-outline',
      route: '/tabs-login/purchase-detail',
      label: 'Provider purchases',
      isBackOffice: true,
    },
    ManufactureDetail: {
      icon: 'construct-outline',
      route: '/tabs-login/manufacture-detail',
      label: 'Manufacture',
      isBackOffice: true,
    },
    ProductionDetails: {
      icon: 'archive-outline',
      route: '/tabs-login/production-details',
      label: 'Provider boxes',
      isBackOffice: true,
    },
    SalesDetail: {
      icon: 'pricetags-outline',
      route: '/tabs-login/sales-detail',
      label: 'Provider box sales',
      isBackOffice: true,
    },
  }),
  ...buildArea('Provider renewals (RSU)', {
    RsuDetails: { icon: 'hourglass-outline', route: '/tabs-login/rsu-details', label: 'Provider card renewal' },
    RsuRequest: {
      icon: 'file-tray-outline',
      route: '/tabs-login/rsu-request',
      label: 'Provider renewal requests',
      isBackOffice: true,
    },
    SenoriseRsu: {
      icon: 'albums-outline',
      route: '/tabs-login/senorise-rsu',
      label: 'Renewal batches',
      isBackOffice: true,
    },
    SensoriseRsuStatus: {
      icon: 'checkbox-outline',
      route: '/tabs-login/sensorise-rsu-status',
      label: 'Cards to renew',
      isBackOffice: true,
    },
    RsuIccidDetails: {
      icon: 'cloud-upload-outline',
      route: '/tabs-login/rsu-iccid-details',
      label: 'Renewal card upload',
      isBackOffice: true,
    },
    IccidDetails: {
      icon: 'search-outline',
      route: '/tabs-login/iccid-details',
      label: 'ICCID status',
      isBackOffice: true,
    },
    SensoriseRsuReport: {
      icon: 'reader-outline',
      route: '/tabs-login/sensorise-rsu-report',
      label: 'Renewal report',
      isBackOffice: true,
    },
    SensoriseProductDetail: {
      icon: 'pricetags-outline',
      route: '/tabs-login/sensorise-product-detail',
      label: 'Provider products',
      isBackOffice: true,
    },
    SensoriseInvoiceDetail: {
      icon: 'document-text-outline',
      route: '/tabs-login/sensorise-invoice-detail',
      label: 'Provider invoices',
      isBackOffice: true,
    },
    SensoriseInvoiceDetailNew: {
      icon: 'checkmark-done-outline',
      route: '/tabs-login/sensorise-invoice-detail-new',
      label: 'Provider bills',
      isBackOffice: true,
    },
    SensoriceAdvancePayment: {
      icon: 'wallet-outline',
      route: '/tabs-login/sensorice-advance-payment',
      label: 'Advance payments',
      isBackOffice: true,
    },
    SensorisePayments: {
      icon: 'cash-outline',
      route: '/tabs-login/sensorise-payments',
      label: 'Provider payments',
      isBackOffice: true,
    },
  }),
  ...buildArea('eSIM overview', {
    EsimHome: { icon: 'file-tray-full-outline', route: '/tabs-login/esim-home', label: 'eSIM home' },
    EsimDashboards: { icon: 'bar-chart-outline', route: '/tabs-login/esim-dashboards', label: 'eSIM dashboards' },
    CardActivationDashboard: {
      icon: 'flash-outline',
      route: '/tabs-login/card-activation-dashboard',
      label: 'Card activations',
    },
    CardEndDashboard: { icon: 'hourglass-outline', route: '/tabs-login/card-end-dashboard', label: 'Card end dates' },
    EsimChangePassword: { icon: 'key-outline', route: '/tabs-login/esim-change-password', label: 'eSIM password' },
    EsimMenus: { icon: 'folder-outline', route: '/tabs-login/esim-dashboard', label: 'Esim Menus', isBackOffice: true },
  }),
  ...buildArea('eSIM supply', {
    EsimPurchaseDetails: {
      icon: 'receipt-outline',
      route: '/tabs-login/esim-purchase-details',
      label: 'eSIM purchases',
    },
    EsimDetails: { icon: 'card-outline', route: '/tabs-login/esim-details', label: 'eSIM cards' },
    EsimManufactureDetails: {
      icon: 'duplicate-outline',
      route: '/tabs-login/esim-manufacture-details',
      label: 'eSIM 2-profile cards',
    },
    EsimProductionDetail: {
      icon: 'cube-outline',
      route: '/tabs-login/esim-production-detail',
      label: 'eSIM boxes',
      isBackOffice: true,
    },
    EsimSalesInvoiceDetails: {
      icon: 'document-text-outline',
      route: '/tabs-login/esim-sales-invoice-details',
      label: 'eSIM sales invoices',
      isBackOffice: true,
    },
    EsimSalesDetail: {
      icon: 'paper-plane-outline',
      route: '/tabs-login/esim-sales-detail',
      label: 'eSIM deliveries',
      isBackOffice: true,
    },
    EsimTransportDetails: {
      icon: 'bus-outline',
      route: '/tabs-login/esim-transport-details',
      label: 'eSIM transports',
      isBackOffice: true,
    },
    EsimDealerDetail: { icon: 'flash-outline', route: '/tabs-login/esim-dealer-detail', label: 'eSIM activation' },
    EsimCaRequest: {
      icon: 'file-tray-outline',
      route: '/tabs-login/esim-ca-request',
      label: 'eSIM CA requests',
      isBackOffice: true,
    },
    EsimCustomerCaDetails: {
      icon: 'people-outline',
      route: '/tabs-login/esim-customer-ca-details',
      label: 'eSIM customers',
    },
    EsimCaReport: {
      icon: 'reader-outline',
      route: '/tabs-login/esim-ca-report',
      label: 'eSIM card status',
      isBackOffice: true,
    },
    EsimBsnlCertificate: {
      icon: 'ribbon-outline',
      route: '/tabs-login/esim-bsnl-certificate',
      label: 'BSNL certificates',
      isBackOffice: true,
    },
  }),
  ...buildArea('eSIM services', {
    DeviceTopupRequest: {
      icon: 'file-tray-outline',
      route: '/tabs-login/device-topup-request',
      label: 'Top-up requests',
    },
    DeviceExtendOneYearRequest: {
      icon: 'file-tray-outline',
      route: '/tabs-login/device-extend-one-year-request',
      label: 'Extension requests',
    },
    EsimDeviceRenewalRequest: {
      icon: 'file-tray-outline',
      route: '/tabs-login/esim-device-renewal-request',
      label: 'Renewal requests',
    },
    DeviceTopupRequestDetails: {
      icon: 'list-outline',
      route: '/tabs-login/device-topup-request-details',
      label: 'Top-ups by device',
    },
    DeviceExtendOneyearRequestDetails: {
      icon: 'list-outline',
      route: '/tabs-login/device-extend-oneyear-request-details',
      label: 'Extensions by device',
    },
    DeviceCertificateRequest: {
      icon: 'list-outline',
      route: '/tabs-login/device-certificate-request',
      label: 'BSNL certificates by device',
    },
    EsimRenewal: { icon: 'refresh-outline', route: '/tabs-login/esim-renewal', label: 'eSIM renewal' },
    DeviceTopupStatusUpdate: {
      icon: 'checkbox-outline',
      route: '/tabs-login/device-topup-status-update',
      label: 'Top-up status',
      isBackOffice: true,
    },
    DeviceExtendStatusUpdate: {
      icon: 'checkbox-outline',
      route: '/tabs-login/device-extend-status-update',
      label: 'Extension status',
      isBackOffice: true,
    },
    EsimRenewalStatusUpdate: {
      icon: 'checkbox-outline',
      route: '/tabs-login/esim-renewal-status-update',
      label: 'Renewal status',
      isBackOffice: true,
    },
    EsimDeviceDetailUpdate: {
      icon: 'cloud-upload-outline',
      route: '/tabs-login/esim-device-detail-update',
      label: 'Card data upload',
      isBackOffice: true,
    },
  }),
  ...buildArea('eSIM billing', {
    EsimBillingPlan: {
      icon: 'pricetag-outline',
      route: '/tabs-login/esim-billing-plan',
      label: 'SIM billing plans',
      isBackOffice: true,
    },
    EsimAccountsMapping: {
      icon: 'link-outline',
      route: '/tabs-login/esim-accounts-mapping',
      label: 'SIM accounts',
      isBackOffice: true,
    },
    EsimBillingGeneration: {
      icon: 'receipt-outline',
      route: '/tabs-login/esim-billing-generation',
      label: 'SIM bills',
      isBackOffice: true,
    },
  }),
  ...buildArea('Invoices and payments', {
    ZohoBooksCustomers: {
      icon: 'person-add-outline',
      route: '/tabs-login/zoho-books-customers',
      label: 'Account customers',
      isBackOffice: true,
    },
    ZohoBooksProducts: {
      icon: 'pricetags-outline',
      route: '/tabs-login/zoho-books-products',
      label: 'Account products',
      isBackOffice: true,
    },
    RenewalInvoiceDetails: {
      icon: 'calculator-outline',
      route: '/tabs-login/renewal-invoice-details',
      label: 'Invoice renewals',
      isBackOffice: true,
    },
    TopupInvoiceDetails: {
      icon: 'calculator-outline',
      route: '/tabs-login/topup-invoice-details',
      label: 'Invoice top-ups',
      isBackOffice: true,
    },
    ExtendOneyearInvoiceDetails: {
      icon: 'calculator-outline',
      route: '/tabs-login/extend-oneyear-invoice-details',
      label: 'Invoice extensions',
      isBackOffice: true,
    },
    CertificateInvoiceDetails: {
      icon: 'calculator-outline',
      route: '/tabs-login/certificate-invoice-details',
      label: 'Invoice BSNL certificates',
      isBackOffice: true,
    },
    SalesInvoiceDetails: {
      icon: 'calculator-outline',
      route: '/tabs-login/sales-invoice-details',
      label: 'Invoice sales',
      isBackOffice: true,
    },
    DeviceRenewalInvoiceDetails: {
      icon: 'document-text-outline',
      route: '/tabs-login/device-renewal-invoice-details',
      label: 'Renewal register',
      isBackOffice: true,
    },
    DeviceTopupInvoiceDetails: {
      icon: 'document-text-outline',
      route: '/tabs-login/device-topup-invoice-details',
      label: 'Top-up register',
      isBackOffice: true,
    },
    DeviceExtendOneyearInvoiceDetails: {
      icon: 'document-text-outline',
      route: '/tabs-login/device-extend-oneyear-invoice-details',
      label: 'Extension register',
      isBackOffice: true,
    },
    DeviceCertificateInvoiceDetails: {
      icon: 'document-text-outline',
      route: '/tabs-login/device-certificate-invoice-details',
      label: 'BSNL certificate register',
      isBackOffice: true,
    },
  }),
};

export const logOutNames = ['Log out', 'Log-out'];

/** Shown on its own in the side menu, below all other entries. */
const logOutEntry: MenuEntry = { icon: 'log-out-outline', route: '', label: 'Log out', area: '' };

export const menu: Record<string, MenuEntry> = {
  // The fleet management menu comes first, because users who have it work with it all day.
  ...fleetManagementMenu,
  ...schoolMenu,
  ...fleetMenu,
  ...dealerMenu,
  ...Object.fromEntries(logOutNames.map(name => [name, logOutEntry])),
};

export const getMenuLabel = (name: string) => menu[name].label ?? name;

/** Groups menu entries by their heading. Within each group, they stay in the same order. */
export function groupByArea(names: readonly string[]) {
  const areas = new Set(names.map(name => menu[name].area));
  return [...areas].map(area => ({ name: area, names: names.filter(name => menu[name].area === area) }));
}
