import { EventEmitter } from 'node:events';
import type { IoDefinition } from '@app/services/session/login-response';
import { addCustomers, createDealers } from './world/dealers.ts';
import { addDevice, addFleet } from './world/fleet.ts';
import { Random } from './city/random.ts';
import { createTable } from './world/table.ts';
import type { Moving } from './city/traffic.ts';

/**
 * All that the outside servers know, connected: a device sits in a vehicle, the vehicle belongs to a company, the
 * company to a dealer. So a change made on one screen shows on the next.
 */
export class World {
  readonly companies = createTable({ id: (company: Company) => company.id, dealerId: ({ dealerId }) => dealerId });

  readonly vehicles = createTable({
    vin: (vehicle: Vehicle) => vehicle.record.vin,
    companyId: ({ companyId }) => companyId,
  });

  readonly devices = createTable({
    imeiNo: (device: Device) => device.imeiNo,
    dealerId: ({ dealerId }) => dealerId,
    companyId: ({ companyId }) => companyId,
  });

  readonly sims = createTable({ iccidNo: (sim: Sim) => sim.iccidNo });

  readonly dealers = createTable({
    id: (dealer: Dealer) => dealer.id,
    suffix: ({ suffix }) => suffix,
    companyId: ({ companyId }) => companyId,
    parentId: ({ parentId }) => parentId,
  });

  readonly parents: Parent[] = [];
  /** Sent text messages, newest first. */
  readonly sms: Sms[] = [];
  readonly random = new Random(4300);
  readonly events = new EventEmitter<{ time: [seconds: number]; report: [vehicle: Vehicle] }>();

  company(id?: string) {
    return this.companies.first('id', id);
  }

  vehicle(vin?: string) {
    return this.vehicles.first('vin', vin);
  }

  /** The vehicles of a company. */
  fleet(companyId?: string) {
    return this.vehicles.of('companyId', companyId);
  }

  /**
   * The vehicles of a user. Some requests name the user only, and several companies have one of that id: the last to
   * log in is meant.
   */
  fleetOfUser(userId: string) {
    const logins = this.companies.flatMap(({ id, users }) =>
      users.filter(user => user.id === userId).map(({ loggedIn = 0 }) => ({ id, loggedIn })),
    );
    return this.fleet(logins.sort((a, b) => b.loggedIn - a.loggedIn)[0]?.id);
  }

  device(imeiNo?: string) {
    return this.devices.first('imeiNo', imeiNo);
  }

  sim(iccidNo?: string) {
    return this.sims.first('iccidNo', iccidNo);
  }

  dealer(suffix?: string) {
    return this.dealers.first('suffix', suffix);
  }

  dealerById(id?: string) {
    return this.dealers.first('id', id);
  }
}

export interface Company {
  readonly id: string;
  name: string;
  readonly dealerId: string;
  /** The first is the company's own login; the others are its fleet managers. */
  users: User[];
  /** The number that logs in to the company, where people log in with their phones. */
  phone?: string;
  /** How often any of its vehicles reports. */
  reportsPerSecond: number;
  /** Where it differs from what holds for everybody. */
  preferences: Record<string, string>;
}

export interface User {
  id: string;
  password: string;
  email: string;
  mobileNo: string;
  initialPage: string;
  /** When the user last did. */
  loggedIn?: number;
  /** The map kind, once the user has chosen one. */
  mapview?: string;
}

export interface Vehicle extends Moving {
  readonly companyId: string;
  ios: IoDefinition[];
  /** The driver it is assigned to. */
  operatorId?: string;
}

export interface Device {
  readonly imeiNo: string;
  manufacturer: string;
  model: string;
  iccidNo: string;
  /** Who holds it, or held it last before it was fitted. */
  readonly dealerId: string;
  /** Whose it is, once it is assigned. */
  readonly companyId?: string;
  /** Where it is fitted. */
  vin?: string;
  /** Of some devices one of these is empty, or a lone comma. */
  vltdNo: string;
  boxNo: string;
  slotNo: string;
}

export interface Sim {
  readonly iccidNo: string;
  /** A SIM card has numbers in two networks. */
  simNo1: string;
  provider1: string;
  simNo2: string;
  provider2: string;
  validUntil: string;
}

export interface Dealer {
  readonly id: string;
  password: string;
  name: string;
  /** Names the dealer's companies, stock and lists. */
  readonly suffix: string;
  /** The dealer's own company. */
  readonly companyId: string;
  /** The dealer above. */
  readonly parentId?: string;
}

export interface Parent {
  mobileNo: string;
  schoolId: string;
  children: { stin: string; name: string; vin: string }[];
}

export interface Sms {
  to: string;
  text: string;
  time: string;
}

/** The same world each time. Its vehicles stand still until somebody lets time pass. */
export function createWorld(): World {
  const world = new World();
  createDealers().forEach(world.dealers.add);

  const acme = addCompany(world, 'acme', 'Acme Haulage');
  for (const id of ['asha', 'ravi', 'meera']) acme.users.push({ ...acme.users[0], id, email: `${id}@acme.example` });
  addFleet(world, 'acme', 40);
  addCompany(world, 'globex', 'Globex');
  addFleet(world, 'globex', 2);
  addCompany(world, 'harbour', 'Harbour Depot', 'qenta-sa');
  addCompany(world, 'lotus', 'Lotus Public School');
  addFleet(world, 'lotus', 3, ['BUS']);

  // People who log in with their phones. An account's id is the number it was made with; the second has a new one.
  for (const [id, phone] of [
    ['9000000011', '9000000011'],
    ['9000000013', '9000000012'],
  ]) {
    addCompany(world, id, `Account ${id}`, 'north', { id, password: id }).phone = phone;
    addFleet(world, id, 3, ['BIKE', 'CAR']);
  }

  const buses = world.fleet('lotus');
  world.parents.push({
    mobileNo: '9000000001',
    schoolId: 'lotus',
    children: ['Asha', 'Ravi'].map((name, i) => ({ stin: `ST${101 + i}`, name, vin: buses[i].record.vin })),
  });
  world.parents.push({ mobileNo: '9000000002', schoolId: 'lotus', children: [] });

  for (let i = 0; i < 240; i++) addDevice(world, { dealerId: world.dealers[i % 3].id });
  addCustomers(world);
  return world;
}

export function addCompany(
  world: World,
  id: string,
  name: string,
  dealerId = 'north',
  login = { id: 'u1', password: 'fleet-demo' },
) {
  const user = { ...login, email: `${login.id}@${id}.example`, mobileNo: '9000000100', initialPage: 'dashboard' };
  return world.companies.add({ id, name, dealerId, users: [user], reportsPerSecond: 1, preferences: {} });
}
