import type { DataWhitelist, SimOrder, SmsWhitelist } from '@app/delar-application/shared/cards/whitelisting';
import type { MasterRecord } from '@app/delar-application/whitelisting/whitelisting-master-detail/master-record';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { formatDateTime } from '../dates.ts';
import type { Sim, World } from '../world.ts';

interface Whitelist {
  /** Who may text it. */
  numbers: string[];
  /** Where it may send data; empty for none. */
  group: string;
  /** Changes of the numbers that are left this month. */
  attempts: number;
  orders: Omit<SimOrder, 'iccidno' | 'sim'>[];
}

const order = (ordertype: string, eventtime: string) => ({
  ordertype,
  eventtime,
  planname: 'IoT 10',
  status: 'Completed',
  description: '',
});

const monthlyOrders = 5;
const spent =
  'A maximum of 5 SMS whitelisting change orders are permitted per calendar month. ' +
  'You have reached your SMS whitelisting change order cap for the current month.';

/** Who may text a SIM, and where it may send data. Only one provider's SIMs can be whitelisted, and not all of them are. */
export function whitelisting({ web }: Routes, world: World) {
  const whitelists = new Map<string, Whitelist>();
  const groups = createGroups();

  /** The profile of a card that a number or an ICCID means. */
  const look = (simno: string) => {
    const sim = world.sims.find(({ iccidNo, iccidNo2, simNo1, simNo2 }) =>
      [iccidNo, iccidNo2, simNo1, simNo2].includes(simno),
    );
    if (!sim || !simno) return { message: 'Invalid ICCID or SIM Number.' };
    if (world.simOrders.findBy('orderNo', sim.orderNo)?.provider === 'Sensorise')
      return { message: 'Sensorise Service Provider SIM not Allowed.' };
    const { iccidno, number, provider } = profile(sim, simno);
    return provider === 'Vocal' ? { message: 'This SIM Provider is not Airtel.' } : { iccidno, sim: number };
  };
  /** Of the cards that are bought from now on, none is whitelisted yet. */
  const older = new Set(world.sims);
  const cardOf = (sim: string) => world.sims.find(({ simNo1, simNo2 }) => [simNo1, simNo2].includes(sim))!;
  const whitelistOf = (sim: string) => {
    const isOlder = older.has(cardOf(sim));
    const isListed = isOlder && Number(sim.at(-1)) % 3 > 0;
    const created = {
      numbers: isListed ? ['9000000300', '9000000301', '', ','] : ['', '', '', ''],
      group: isListed ? 'Tracking' : '',
      attempts: isOlder ? monthlyOrders - (Number(sim.at(-2)) % (monthlyOrders + 1)) : monthlyOrders,
      orders: [],
    };
    const found = whitelists.get(sim) ?? created;
    whitelists.set(sim, found);
    return found;
  };

  /** With `simcheck` a SIM that is not whitelisted yet has a row too, or it could never get its first numbers. */
  web.get('/whitelisting/smswhitelisting', ({ query }) => {
    const found = look(query.simno);
    if ('message' in found) return found;
    const { numbers, attempts } = whitelistOf(found.sim);
    if (!query.simcheck && !numbers.some(Boolean))
      return { message: `SMS Whitelisting has not been done for this SIM No ${query.simno}` };
    const [whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4] = numbers;
    const places = { whitelistnumber1, whitelistnumber2, whitelistnumber3, whitelistnumber4 };
    return [{ ...found, availableattempts: String(attempts), ...places }] satisfies SmsWhitelist[];
  });
  web.post<'simno' | `whitelistNumber${1 | 2 | 3 | 4}`>('/whitelisting/simsmswhitelisting', ({ body }) => {
    const found = look(body.simno);
    if ('message' in found) return found;
    const whitelist = whitelistOf(found.sim);
    if (!whitelist.attempts) return { message: spent };
    whitelist.attempts--;
    whitelist.numbers = [body.whitelistNumber1, body.whitelistNumber2, body.whitelistNumber3, body.whitelistNumber4];
    whitelist.orders.push(order('SMS whitelisting', formatDateTime(new Date())));
    return { message: 'SMS Whitelisting Updated Successfully' };
  });

  web.get('/whitelisting/datawhitelisting', ({ query }) => {
    const found = look(query.simno);
    if ('message' in found) return found;
    const { group } = whitelistOf(found.sim);
    if (!query.simcheck && !group)
      return { message: `Data Whitelisting has not been done for this SIM No ${query.simno}` };
    const master = groups.find(record => record['Group ID'] === group);
    const row: DataWhitelist = {
      ...found,
      ordertype: group && 'Data whitelisting',
      groupname: group,
      'IP’s/Domain/URL’s1': master?.['IP’s/Domain/URL’s1'] ?? '',
      'IP’s/Domain/URL’s2': master?.['IP’s/Domain/URL’s2'] ?? '',
      'IP’s/Domain/URL’s3': master?.['IP’s/Domain/URL’s3'] ?? '',
      'IP’s/Domain/URL’s4': master?.['IP’s/Domain/URL’s4'] ?? '',
    };
    return [row];
  });
  web.get('/whitelisting/getgroupname', () =>
    [...new Set(groups.map(record => record['Group ID']))].map(groupname => ({ groupname })),
  );
  web.get('/whitelisting/simgroupwhitelisting', ({ query }) => {
    const found = look(query.simno);
    if ('message' in found) return found;
    if (!groups.some(record => record['Group ID'] === query.groupname)) return { message: 'Invalid Group Name' };
    const whitelist = whitelistOf(found.sim);
    whitelist.group = query.groupname;
    whitelist.orders.push(order('Data whitelisting', formatDateTime(new Date())));
    return { message: 'Data Whitelisting Group Changed Successfully' };
  });

  web.get('/whitelisting/activewhitelisting', ({ query }) => {
    const found = look(query.simno);
    if ('message' in found) return found;
    const device = world.devices.findBy('iccidNo', cardOf(found.sim).iccidNo);
    const activated = world.deviceServices.filterBy('imeiNo', device?.imeiNo)[0]?.activationDate;
    const orders = activated ? [order('Activation', `${activated} 10:30:00`)] : [];
    return [...orders, ...whitelistOf(found.sim).orders].map((event): SimOrder => ({ ...found, ...event }));
  });

  web.get(openPaths.whitelistingMaster, ({ query }) =>
    groups.filter(({ serviceprovider }) => serviceprovider === query.serviceprovider),
  );
  let last = groups.length;
  web.post<MasterRecord>('/whitelisting/saveWhiteListingDetails', ({ body }) => {
    const key = ({ dealer, serviceprovider, ...record }: MasterRecord) =>
      [dealer, serviceprovider, record['Group ID']].join('|');
    const former = groups.findIndex(({ id }) => id === body.id);
    if (!world.dealerById(body.dealer) || !body['Group ID'] || (body.id && former < 0))
      return JSON.stringify({ message: 'Invalid Data' });
    if (groups.some(record => record.id !== body.id && key(record) === key(body)))
      return JSON.stringify({ message: 'Group ID Already Exists' });
    if (body.id) groups[former] = body;
    else groups.push({ ...body, id: String(++last) });
    return JSON.stringify({ message: 'White Listing Detail Added Successfully' });
  });
}

const profile = (sim: Sim, simno: string) =>
  [sim.iccidNo2, sim.simNo2].includes(simno)
    ? { iccidno: sim.iccidNo2, number: sim.simNo2, provider: sim.provider2 }
    : { iccidno: sim.iccidNo, number: sim.simNo1, provider: sim.provider1 };

/** The groups of dealers; some tell no more than they must. */
const createGroups = () =>
  (
    [
      ['north', 'Tracking', 'Sensorise', 'track.qenta.example', '192.0.2.10', '9000000310'],
      ['brenk-sa', 'Tracking and maps', 'Sensorise', 'track.qenta.example', 'tiles.qenta.example', ''],
      [
        'north',
        'School buses with cameras and doors, second contract',
        'Airlink',
        'bus.qenta.example',
        '',
        '9000000311',
      ],
      ['quay', 'Diagnosis', 'Airlink', '', '', ''],
    ] as const
  ).map(([dealer, group, serviceprovider, first, second, admin], i): MasterRecord => ({
    dealer,
    'Group ID': group,
    'IP’s/Domain/URL’s1': first,
    'IP’s/Domain/URL’s2': second,
    'IP’s/Domain/URL’s3': '',
    'IP’s/Domain/URL’s4': '',
    'IP’s/Domain/URL’s5': '',
    'IP’s/Domain/URL’s6': '',
    'Admin MSSIDN 1: AIRTEL': admin,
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
    serviceprovider,
    id: String(i + 1),
  }));
