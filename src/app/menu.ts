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
  Cameras: { icon: 'videocam-outline', route: '/camera-list' },
  'My position': { icon: 'locate-outline', route: '/poc-geolocation' },
  'Saved files': { icon: 'document-outline', route: '/home' },
  'Sample list': { icon: 'list-outline', route: '/list' },
  'Change number': { icon: 'call-outline', route: '/change-number' },
};

export const dealerMenu: Record<string, MenuEntry> = {};

export const logOutNames = ['Log out', 'Log-out'];

export const menu: Record<string, MenuEntry> = {
  ...fleetMenu,
  ...dealerMenu,
  'Log out': { icon: 'log-out-outline', route: '' },
  'Log-out': { icon: 'log-out-outline', route: '', label: 'Log out' },
};
