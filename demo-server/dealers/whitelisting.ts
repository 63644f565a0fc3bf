import type { DataWhitelist, SimOrder, SmsWhitelist } from '@app/delar-application/shared/cards/whitelisting';
import type { WhitelistingGroup } from '@app/delar-application/whitelisting/whitelisting-master-detail/master-record';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import { formatDateTime } from '../dates.ts';
import { missingValue } from '../world/missing-value.ts';
import { findActivation } from '../world/services.ts';
import type { World } from '../world.ts';

interface Whitelist {
  /**
   * The phone numbers that may text this SIM. There are always four entries, and unused ones are empty or the
   * `missingValue`.
   */
  phoneNumbers: string[];
  /** The whitelisting group, which defines where the SIM may send data. Empty if the SIM isn't in a group. */
  groupName: string;
  /** How many more times the phone numbers can be changed this month. */
  changesLeft: number;
  orders: Omit<SimOrder, 'iccidno' | 'sim'>[];
}

const maxMonthlyChanges = 5;
const noChangesLeft =
  'A maximum of 5 SMS whitelisting change orders are permitted per calendar month. ' +
  'You have reached your SMS whitelisting change order cap for the current month.';

/** Endpoints for SIM whitelists: who may text a SIM, and where it may send data. Only Airtel SIMs can have one. */
export function whitelisting(routes: Routes, world: World) {
  const groups = createGroups();
  const getWhitelist = createWhitelistLookup(world);
  addSmsRoutes(routes, world, getWhitelist);
  addDataRoutes(routes, world, getWhitelist, groups);
  addOrderRoute(routes, world, getWhitelist);
  addGroupRoutes(routes, world, groups);
}

type GetWhitelist = (simNo: string) => Whitelist;

/**
 * Returns a function that looks up a SIM's whitelist, and creates it on first access. SIMs that exist from the start
 * get sample data.
 */
function createWhitelistLookup(world: World): GetWhitelist {
  const whitelists = new Map<string, Whitelist>();
  // Cards that are bought later start with an empty whitelist.
  const initialCards = new Set(world.sims);
  return simNo => {
    const existingWhitelist = whitelists.get(simNo);
    if (existingWhitelist) return existingWhitelist;
    const card = findCard(world, simNo);
    const isInitialCard = !!card && initialCards.has(card);
    const whitelist = isInitialCard ? createSampleWhitelist(simNo) : createEmptyWhitelist();
    whitelists.set(simNo, whitelist);
    return whitelist;
  };
}

const createEmptyWhitelist = (): Whitelist => ({
  phoneNumbers: ['', '', '', ''],
  groupName: '',
  changesLeft: maxMonthlyChanges,
  orders: [],
});

/**
 * Derives the sample data from the last two digits of the SIM number, so that the demo includes SIMs with and without a
 * whitelist, and with different numbers of changes left.
 */
function createSampleWhitelist(simNo: string): Whitelist {
  const isWhitelisted = Number(simNo.at(-1)) % 3 > 0;
  const usedChanges = Number(simNo.at(-2)) % (maxMonthlyChanges + 1);
  return {
    phoneNumbers: isWhitelisted ? ['9000000300', '9000000301', '', missingValue] : ['', '', '', ''],
    groupName: isWhitelisted ? 'Tracking' : '',
    changesLeft: maxMonthlyChanges - usedChanges,
    orders: [],
  };
}

const findCard = (world: World, simNo: string) =>
  world.sims.find(({ simNo1, simNo2 }) => simNo === simNo1 || simNo === simNo2);

/** Returns the SIM profile with this number or ICCID, or a message that says why it can't be whitelisted. */
function findProfile(world: World, simNoOrIccid: string): { iccidno: string; sim: string } | { message: string } {
  const card = world.sims.find(({ iccidNo, iccidNo2, simNo1, simNo2 }) =>
    [iccidNo, iccidNo2, simNo1, simNo2].includes(simNoOrIccid),
  );
  // Some cards don't have a second number, so an empty search text would match them.
  if (!card || !simNoOrIccid) return { message: 'Invalid ICCID or SIM Number.' };
  const cardProvider = world.simOrders.findBy('orderNo', card.orderNo)?.provider;
  if (cardProvider === 'Sensorise') return { message: 'Sensorise Service Provider SIM not Allowed.' };

  const isSecondProfile = simNoOrIccid === card.iccidNo2 || simNoOrIccid === card.simNo2;
  const { iccidno, sim, provider } = isSecondProfile
    ? { iccidno: card.iccidNo2, sim: card.simNo2, provider: card.provider2 }
    : { iccidno: card.iccidNo, sim: card.simNo1, provider: card.provider1 };
  // Treat every provider except Vocal as Airtel, so that most SIMs can be whitelisted in the demo.
  const isAirtel = provider !== 'Vocal';
  return isAirtel ? { iccidno, sim } : { message: 'This SIM Provider is not Airtel.' };
}

const createOrder = (ordertype: string, eventtime: string) => ({
  ordertype,
  eventtime,
  planname: 'IoT 10',
  status: 'Completed',
  description: '',
});

function addSmsRoutes({ web }: Routes, world: World, getWhitelist: GetWhitelist) {
  web.get('/whitelisting/smswhitelisting', ({ query }) => {
    const profile = findProfile(world, query.simno);
    if ('message' in profile) return profile;
    const { phoneNumbers, changesLeft } = getWhitelist(profile.sim);
    // With `simcheck`, the search also finds SIMs that don't have a whitelist yet, so that users can enter the first
    // numbers.
    const allowsEmptyWhitelist = !!query.simcheck;
    if (!allowsEmptyWhitelist && !phoneNumbers.some(Boolean)) {
      return { message: `SMS Whitelisting has not been done for this SIM No ${query.simno}` };
    }
    const [whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4] = phoneNumbers;
    return [
      {
        ...profile,
        availableattempts: String(changesLeft),
        whitelistnumber1,
        whitelistnumber2,
        whitelistnumber3,
        whitelistnumber4,
      },
    ] satisfies SmsWhitelist[];
  });

  web.post<'simno' | `whitelistNumber${1 | 2 | 3 | 4}`>('/whitelisting/simsmswhitelisting', ({ body }) => {
    const profile = findProfile(world, body.simno);
    if ('message' in profile) return profile;
    const whitelist = getWhitelist(profile.sim);
    if (!whitelist.changesLeft) return { message: noChangesLeft };
    whitelist.changesLeft--;
    whitelist.phoneNumbers = [
      body.whitelistNumber1,
      body.whitelistNumber2,
      body.whitelistNumber3,
      body.whitelistNumber4,
    ];
    whitelist.orders.push(createOrder('SMS whitelisting', formatDateTime(new Date())));
    return { message: 'SMS Whitelisting Updated Successfully' };
  });
}

function addDataRoutes({ web }: Routes, world: World, getWhitelist: GetWhitelist, groups: WhitelistingGroup[]) {
  web.get('/whitelisting/datawhitelisting', ({ query }) => {
    const profile = findProfile(world, query.simno);
    if ('message' in profile) return profile;
    const { groupName } = getWhitelist(profile.sim);
    const allowsEmptyWhitelist = !!query.simcheck;
    if (!allowsEmptyWhitelist && !groupName) {
      return { message: `Data Whitelisting has not been done for this SIM No ${query.simno}` };
    }
    const group = groups.find(group => group['Group ID'] === groupName);
    return [
      {
        ...profile,
        ordertype: groupName ? 'Data whitelisting' : '',
        groupname: groupName,
        'IP’s/Domain/URL’s1': group?.['IP’s/Domain/URL’s1'] ?? '',
        'IP’s/Domain/URL’s2': group?.['IP’s/Domain/URL’s2'] ?? '',
        'IP’s/Domain/URL’s3': group?.['IP’s/Domain/URL’s3'] ?? '',
        'IP’s/Domain/URL’s4': group?.['IP’s/Domain/URL’s4'] ?? '',
      },
    ] satisfies DataWhitelist[];
  });
  web.get('/whitelisting/getgroupname', () => {
    const groupNames = new Set(groups.map(group => group['Group ID']));
    return [...groupNames].map(groupname => ({ groupname }));
  });

  web.get('/whitelisting/simgroupwhitelisting', ({ query }) => {
    const profile = findProfile(world, query.simno);
    if ('message' in profile) return profile;
    const isKnownGroup = groups.some(group => group['Group ID'] === query.groupname);
    if (!isKnownGroup) return { message: 'Invalid Group Name' };
    const whitelist = getWhitelist(profile.sim);
    whitelist.groupName = query.groupname;
    whitelist.orders.push(createOrder('Data whitelisting', formatDateTime(new Date())));
    return { message: 'Data Whitelisting Group Changed Successfully' };
  });
}

/** Lists what the provider has done for a SIM: its activation, and any whitelisting changes. */
function addOrderRoute({ web }: Routes, world: World, getWhitelist: GetWhitelist) {
  web.get('/whitelisting/activewhitelisting', ({ query }) => {
    const profile = findProfile(world, query.simno);
    if ('message' in profile) return profile;
    const device = world.devices.findBy('iccidNo', findCard(world, profile.sim)!.iccidNo);
    const activation = findActivation(world, device?.imeiNo);
    const activationOrders = activation?.activationDate
      ? [createOrder('Activation', `${activation.activationDate} 10:30:00`)]
      : [];
    return [...activationOrders, ...getWhitelist(profile.sim).orders].map((order): SimOrder => ({
      ...profile,
      ...order,
    }));
  });
}

/**
 * Endpoints for whitelisting groups. A group defines which servers a dealer's SIMs may send data to, and which admin
 * numbers may text them.
 */
function addGroupRoutes({ web }: Routes, world: World, groups: WhitelistingGroup[]) {
  web.get(serverPaths.whitelistingMaster, ({ query }) =>
    groups.filter(({ serviceprovider }) => serviceprovider === query.serviceprovider),
  );

  let lastId = groups.length;
  const haveSameName = (a: WhitelistingGroup, b: WhitelistingGroup) =>
    a.dealer === b.dealer && a.serviceprovider === b.serviceprovider && a['Group ID'] === b['Group ID'];

  /** Updates an existing group, or adds a new one if the ID is empty. */
  web.post<WhitelistingGroup>('/whitelisting/saveWhiteListingDetails', ({ body }) => {
    const index = groups.findIndex(({ id }) => id === body.id);
    const isNewGroup = !body.id;
    const isUnknownGroup = !isNewGroup && index < 0;
    if (!world.dealerById(body.dealer) || !body['Group ID'] || isUnknownGroup) {
      return jsonAsPlainText({ message: 'Invalid Data' });
    }
    const isDuplicate = groups.some(group => group.id !== body.id && haveSameName(group, body));
    if (isDuplicate) return jsonAsPlainText({ message: 'Group ID Already Exists' });
    if (isNewGroup) groups.push({ ...body, id: String(++lastId) });
    else groups[index] = body;
    return jsonAsPlainText({ message: 'White Listing Detail Added Successfully' });
  });
}

/** Creates sample groups. "Diagnosis" only has the required fields. */
const createGroups = () =>
  [
    {
      dealer: 'north',
      name: 'Tracking',
      provider: 'Sensorise',
      destinations: ['track.qenta.example', '192.0.2.10'],
      adminNumber: '9000000310',
    },
    {
      dealer: 'brenk-sa',
      name: 'Tracking and maps',
      provider: 'Sensorise',
      destinations: ['track.qenta.example', 'tiles.qenta.example'],
      adminNumber: '',
    },
    {
      dealer: 'north',
      name: 'School buses with cameras and doors, second contract',
      provider: 'Airlink',
      destinations: ['bus.qenta.example', ''],
      adminNumber: '9000000311',
    },
    { dealer: 'quay', name: 'Diagnosis', provider: 'Airlink', destinations: ['', ''], adminNumber: '' },
  ].map(({ dealer, name, provider, destinations, adminNumber }, i): WhitelistingGroup => ({
    dealer,
    'Group ID': name,
    'IP’s/Domain/URL’s1': destinations[0],
    'IP’s/Domain/URL’s2': destinations[1],
    'IP’s/Domain/URL’s3': '',
    'IP’s/Domain/URL’s4': '',
    'IP’s/Domain/URL’s5': '',
    'IP’s/Domain/URL’s6': '',
    'Admin MSSIDN 1: AIRTEL': adminNumber,
    'Admin MSSIDN 2: AIRTEL': '',
    'Admin MSSIDN 3: AIRTEL': '',
    'Admin MSSIDN 4: AIRTEL': '',
    'Admin MSSIDN 1: VFI': '',
    'Admin MSSIDN 2: VFI': '',
    'Admin MSSIDN 3: VFI': '',
    'Admin MSSIDN 4: VFI': '',
    'Admin MSSIDN 1: BSNL': '',
    'Admin MSSIDN 2: BSNL': '',
    'Admin MSSIDN 3: BSNL': '',
    serviceprovider: provider,
    id: String(i + 1),
  }));
