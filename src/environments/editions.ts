import { environment } from './environment';

/** What an edition does differently. Code asks for a trait, never for the edition's name. */
export interface EditionTraits {
  /** The colour of texts, buttons and what is chosen. Red stands for danger, and for vehicles that stand. */
  accent: string;
  /** The edition's own colour at the login, where it would not do for the work. */
  brand?: string;
  /** How people log in: with a password, with a code sent to their phone, or as a parent. */
  login: 'password' | 'phoneCode' | 'parent';
  startsWith: 'chosenPage' | 'grid' | 'children';
  offersDemo: boolean;
  reportServer: 'web' | 'fmsUrl';
  /** The dealer login names menu entries to leave out. */
  dropsDealerMenus: boolean;
  /** Whose logo stands above the menu and on paper. */
  logo: 'company' | 'edition';
  /** Whose alerts are "all" alerts. */
  alerts: 'company' | 'child';
  /** Whether the live socket tells of the whole fleet, or only of the vehicle that is being followed. */
  liveSocket: 'fleet' | 'followed';
  /** People with vehicles of their own have no fleet managers, and write engine hours as they like. */
  hasFleetManagers: boolean;
  /** Whether a vehicle's card only opens what can be done with it, or carries a few actions itself, too. */
  cardActions: 'menu' | 'direct';
  /** What shared messages and the login call the app, if that is not the edition's name. */
  sharedAs?: string;
  /** Whether users know the edition by its name. */
  hasPublicName: boolean;
}

const tracking: EditionTraits = {
  accent: '#2458c5',
  login: 'password',
  startsWith: 'chosenPage',
  offersDemo: true,
  reportServer: 'web',
  dropsDealerMenus: false,
  logo: 'company',
  alerts: 'company',
  liveSocket: 'fleet',
  hasFleetManagers: true,
  cardActions: 'menu',
  hasPublicName: true,
};

const editions: Record<string, Partial<EditionTraits>> = {
  Tesqal: { accent: '#0b7a75', login: 'phoneCode', startsWith: 'grid', cardActions: 'direct', hasFleetManagers: false },
  ParentApp: {
    accent: '#7a3e9d',
    login: 'parent',
    startsWith: 'children',
    alerts: 'child',
    liveSocket: 'followed',
    hasPublicName: false,
  },
  FMS: { accent: '#175f8f', reportServer: 'fmsUrl', logo: 'edition', hasPublicName: false },
  'Zeb Live': { accent: '#a8461a', dropsDealerMenus: true },
  'Fennick-yrw': { sharedAs: 'Fennick' },
  Ostrelle: { accent: '#3c4b9a', offersDemo: false },
  Morvane: { accent: '#8a5d00', brand: '#ffae00' },
  Yarrowline: { accent: '#3a4a63', brand: '#ed1b24' },
};

/** A known edition whose name differs in capitals or blanks alone. */
export function misspelledEdition(name: string) {
  const plain = (text: string) => text.replace(/\s/g, '').toLowerCase();
  return Object.keys(editions).find(known => known !== name && plain(known) === plain(name));
}

/** Every edition that the table does not name is the tracking edition. */
export const edition = (): EditionTraits => ({ ...tracking, ...editions[environment.app.appName] });
