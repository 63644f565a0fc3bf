/** Keys of the servers that the SIMs of a group may send data to. The keys contain a typographic apostrophe. */
type Destination = `IP’s/Domain/URL’s${1 | 2 | 3 | 4 | 5 | 6}`;

/** Keys of the phone numbers that may send text messages to these SIMs. Each mobile network has its own numbers. */
type AdminNumber = `Admin MSSIDN ${1 | 2 | 3 | 4}: ${'AIRTEL' | 'VFI'}` | `Admin MSSIDN ${1 | 2 | 3}: BSNL`;

/** A dealer's whitelisting group with one provider. It defines whom the SIMs in the group can communicate with. */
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
