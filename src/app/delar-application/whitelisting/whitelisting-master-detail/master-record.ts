/** Keys of the servers that a group's SIMs may send data to. Note the typographic apostrophes. */
type Destination = `IP’s/Domain/URL’s${1 | 2 | 3 | 4 | 5 | 6}`;

/** Keys of the phone numbers that may text a group's SIMs. Each mobile network has its own set of numbers. */
type AdminNumber = `Admin MSSIDN ${1 | 2 | 3 | 4}: ${'AIRTEL' | 'VFI'}` | `Admin MSSIDN ${1 | 2 | 3}: BSNL`;

/**
 * A dealer's whitelisting group for one SIM provider. It defines which servers and phone numbers the group's SIMs may
 * communicate with.
 */
export type WhitelistingGroup = Record<
  'dealer' | 'Group ID' | Destination | AdminNumber | 'serviceprovider' | 'id',
  string
>;

export const destinations: readonly Destination[] = [
  'IP’s/Domain/URL’s1',
  'IP’s/Domain/URL’s2',
  'IP’s/Domain/URL’s3',
  'IP’s/Domain/URL’s4',
  'IP’s/Domain/URL’s5',
  'IP’s/Domain/URL’s6',
];

export const adminNumbers: readonly AdminNumber[] = [
  'Admin MSSIDN 1: AIRTEL',
  'Admin MSSIDN 2: AIRTEL',
  'Admin MSSIDN 3: AIRTEL',
  'Admin MSSIDN 4: AIRTEL',
  'Admin MSSIDN 1: VFI',
  'Admin MSSIDN 2: VFI',
  'Admin MSSIDN 3: VFI',
  'Admin MSSIDN 4: VFI',
  'Admin MSSIDN 1: BSNL',
  'Admin MSSIDN 2: BSNL',
  'Admin MSSIDN 3: BSNL',
];
