import { environment } from './environment';

/** The traits in which editions differ. Always check these, never the edition's name. */
export interface EditionTraits {
  /** Colour of links, buttons and selections. Avoid red, which stands for danger and stopped vehicles. */
  accent: string;
  /** The edition's own colour, if it isn't suitable for the whole app. Only used for buttons on the login pages. */
  brand?: string;
  /** How users log in: with a password, with a code sent to their phone, or as a parent. */
  login: 'password' | 'phoneCode' | 'parent';
  /** The start page: the user's own choice, the grid view, or a parent's list of children. */
  startPage: 'chosenPage' | 'grid' | 'children';
  /** Whether the login page may offer a demo. */
  offersDemo: boolean;
  /** The server that creates the reports, as a key of `environment.serverUrl`. */
  reportServer: 'web' | 'fmsUrl';
  /** Whether to hide the menu entries that a dealer's login response marks for removal. */
  hidesDealerMenuEntries: boolean;
  /** Whose logo appears in exported PDFs and, for fleet users, above the menu. */
  logo: 'company' | 'edition';
  /** Whether the list of all alerts covers the whole company or only the selected child. */
  alerts: 'company' | 'child';
  /** Whether the live socket reports the whole fleet, or only the vehicle that the user is following. */
  liveSocket: 'fleet' | 'followed';
  /**
   * Whether companies have fleet managers. Editions for private owners don't, and they accept engine hours in any
   * format.
   */
  hasFleetManagers: boolean;
  /** Whether a vehicle's card only opens an action menu, or also has buttons for some of the actions. */
  cardActions: 'menu' | 'direct';
  /** The app's name on the login page and in shared locations, if it differs from the edition's name. */
  sharedAs?: string;
  /** Whether users know the edition by its name. If not, the login page's heading leaves it out. */
  hasPublicName: boolean;
}

/** The defaults. Most editions only override a few of them. */
const trackingEdition: EditionTraits = {
  accent: '#2458c5',
  login: 'password',
  startPage: 'chosenPage',
  offersDemo: true,
  reportServer: 'web',
  hidesDealerMenuEntries: false,
  logo: 'company',
  alerts: 'company',
  liveSocket: 'fleet',
  hasFleetManagers: true,
  cardActions: 'menu',
  hasPublicName: true,
};

const editions: Record<string, Partial<EditionTraits>> = {
  Tesqal: { accent: '#0b7a75', login: 'phoneCode', startPage: 'grid', cardActions: 'direct', hasFleetManagers: false },
  ParentApp: {
    accent: '#7a3e9d',
    login: 'parent',
    startPage: 'children',
    alerts: 'child',
    liveSocket: 'followed',
    hasPublicName: false,
  },
  FMS: { accent: '#175f8f', reportServer: 'fmsUrl', logo: 'edition', hasPublicName: false },
  'Zeb Live': { accent: '#a8461a', hidesDealerMenuEntries: true },
  'Fennick-yrw': { sharedAs: 'Fennick' },
  Ostrelle: { accent: '#3c4b9a', offersDemo: false },
  Morvane: { accent: '#8a5d00', brand: '#ffae00' },
  Yarrowline: { accent: '#3a4a63', brand: '#ed1b24' },
};

/**
 * Finds the edition that a misspelt name probably refers to, ignoring case and spaces. Returns `undefined` if the name
 * is correct or unknown.
 */
export function findIntendedEdition(name: string) {
  const normalize = (text: string) => text.replace(/\s/g, '').toLowerCase();
  return Object.keys(editions).find(knownName => knownName !== name && normalize(knownName) === normalize(name));
}

/** Returns the current edition's traits. Unknown editions get the defaults. */
export const edition = (): EditionTraits => ({ ...trackingEdition, ...editions[environment.app.appName] });
