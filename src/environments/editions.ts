import { environment } from './environment';

/** Properties in which editions differ. Code must check these, never the edition's name. */
export interface EditionTraits {
  /** Colour of texts, buttons and selections. Don't use red, which signals danger and stopped vehicles. */
  accent: string;
  /** Colour of the login pages, if the edition's own colour isn't suitable for the other screens. */
  brand?: string;
  /** How users log in: with a password, with a code sent to their phone, or as a parent. */
  login: 'password' | 'phoneCode' | 'parent';
  /** The start page: the one that the user has chosen, the grid view, or the list of a parent's children. */
  startPage: 'chosenPage' | 'grid' | 'children';
  /** Whether the login page offers a demo. */
  offersDemo: boolean;
  /** The server that creates the reports, by its key in `environment.serverUrl`. */
  reportServer: 'web' | 'fmsUrl';
  /** Whether the response to a dealer's login lists menu entries to hide. */
  hidesDealerMenuEntries: boolean;
  /** Whose logo is shown above the menu and on printed documents. */
  logo: 'company' | 'edition';
  /** Whether the list of all alerts shows those of the company or of the selected child. */
  alerts: 'company' | 'child';
  /** Whether the live socket reports the whole fleet, or only the vehicle that the user follows. */
  liveSocket: 'fleet' | 'followed';
  /**
   * Whether companies have fleet managers. Editions for private owners have none, and allow engine hours in any format.
   */
  hasFleetManagers: boolean;
  /** Whether a vehicle's card only opens a menu of actions, or also shows some actions directly. */
  cardActions: 'menu' | 'direct';
  /** Name of the app in shared messages and at the login, if it differs from the edition's name. */
  sharedAs?: string;
  /** Whether users know the edition by its name. */
  hasPublicName: boolean;
}

/** The default values, which most editions share. */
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
 * Returns the edition that a misspelt name probably means: one that only differs in case or spaces. Returns `undefined`
 * if the name is correct or unknown.
 */
export function findIntendedEdition(name: string) {
  const normalize = (text: string) => text.replace(/\s/g, '').toLowerCase();
  return Object.keys(editions).find(knownName => knownName !== name && normalize(knownName) === normalize(name));
}

/** Returns the properties of the current edition. Unknown editions are treated as the tracking edition. */
export const edition = (): EditionTraits => ({ ...trackingEdition, ...editions[environment.app.appName] });
