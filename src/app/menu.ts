/**
 * Every entry that a menu can show, in the menu's order. The server names the ones a user may open; the side
 * menu, the dealer's tiles, the start pages and the demo server's logins all read this table, so it imports nothing.
 */
export interface MenuEntry {
  icon: string;
  route: string;
  /** Shown to people, where the name itself is only the servers' word. */
  label?: string;
}

export const fleetMenu: Record<string, MenuEntry> = {
  Dashboard: { icon: 'speedometer-outline', route: '/tabs/members/dashboard' },
  'Grid view': { icon: 'car-outline', route: '/tabs/gridview/All' },
  'Map view': { icon: 'map-outline', route: '/tabs/mapview/All' },
  Alerts: { icon: 'notifications-outline', route: '/tabs/alerts/All' },
  Diagnosis: { icon: 'pulse-outline', route: '/diagnosis-user' },
  'IMEI diagnosis': { icon: 'hardware-chip-outline', route: '/diagnosis' },
  Settings: { icon: 'settings-outline', route: '/settings/All' },
  Cameras: { icon: 'videocam-outline', route: '/camera-list' },
  'My position': { icon: 'locate-outline', route: '/poc-geolocation' },
  'Saved files': { icon: 'document-outline', route: '/home' },
  'Sample list': { icon: 'list-outline', route: '/list' },
  'Change number': { icon: 'call-outline', route: '/change-number' },
};

export const dealerMenu: Record<string, MenuEntry> = {
  Home: { icon: 'home', route: '/tabs-login/new-dashboard' },
  Company: { icon: 'business', route: '/tabs-login/dashboard' },
  CompanyCreation: { icon: 'albums', route: '/tabs-login/dashboard/add-company', label: 'Company creation' },
  VehicleCreation: { icon: 'car', route: '/tabs-login/vehicle-creation', label: 'Vehicle creation' },
  DeviceActivation: { icon: 'card', route: '/tabs-login/device-activation', label: 'Device activation' },
  Stocks: { icon: 'cube', route: '/stocks' },
  StockUploader: { icon: 'cloud-upload', route: '/tabs-login/stock-uploader', label: 'Stock upload' },
  DealerStockList: { icon: 'stats-chart', route: '/tabs-login/dealer-stock-list', label: 'Dealer stock' },
  InventoryDetails: { icon: 'hardware-chip', route: '/tabs-login/inventory-details', label: 'ICCID inventory' },
  InventoryDetailsNew: { icon: 'layers', route: '/tabs-login/inventory-details-new', label: 'ICCID by dealer' },
  DealerAssign: { icon: 'enter', route: '/tabs-login/dealer-assign', label: 'Vehicles to company' },
  DealerVehicleAssign: {
    icon: 'git-compare',
    route: '/tabs-login/dealer-vehicle-assign',
    label: 'Vehicles to dealers',
  },
  DealerCreation: { icon: 'people', route: '/tabs-login/add-delar', label: 'Dealer creation' },
  DealerHierarchy: { icon: 'git-network', route: '/tabs-login/dealer-hierarchy', label: 'Dealer hierarchy' },
  SalesReport: { icon: 'logo-buffer', route: '/tabs-login/sales-report', label: 'Sales report' },
  Subscription: { icon: 'list', route: '/tabs-login/subscription' },
  EsimMenus: { icon: 'folder', route: '/tabs-login/esim-dashboard', label: 'Esim Menus' },
  EsimHome: { icon: 'file-tray-full', route: '/tabs-login/esim-home', label: 'eSIM home' },
  EsimDashboards: { icon: 'bar-chart', route: '/tabs-login/esim-dashboards', label: 'eSIM dashboards' },
  Profile: { icon: 'person', route: '/profile-detail' },
};

export const logOutNames = ['Log out', 'Log-out'];

export const menu: Record<string, MenuEntry> = {
  ...fleetMenu,
  ...dealerMenu,
  'Log out': { icon: 'log-out-outline', route: '' },
  'Log-out': { icon: 'log-out-outline', route: '', label: 'Log out' },
};
