/** Where the SIMs of a group may send data. The keys hold a typographic apostrophe. */
export type Destination = `IP’s/Domain/URL’s${1 | 2 | 3 | 4 | 5 | 6}`;

/** Who may send them text messages, network by network. */
export type AdminNumber = `Admin MSSIDN ${1 | 2 | 3 | 4}: ${'AIRTEL' | 'VFI'}` | `Admin MSSIDN ${1 | 2 | 3}: BSNL`;

/** A dealer's whitelisting group with one provider. */
export type MasterRecord = Record<'dealer' | 'Group ID' | Destination | AdminNumber | 'serviceprovider' | 'id', string>;
