import { EventEmitter } from 'node:events';
import type { IoDefinition } from '../src/app/services/session/login-response.ts';
import { addCustomers, createDealers } from './dealers.ts';
import { addDevice, addFleet } from './fleet.ts';
import { Random } from './random.ts';
import type { Moving } from './traffic.ts';

/**
 * All that the outside servers know, connected: a device sits in a vehicle, the vehicle belongs to a company, the
 * company to a dealer. So a change made on one screen shows on the next.
 */
export interface World {
  companies: Company[];
  vehicles: Vehicle[];
  devices: Device[];
  sims: Sim[];
  dealers: Dealer[];
  parents: Parent[];
  /** Sent text messages, newest first. */
  sms: Sms[];
  random: Random;
  events: EventEmitter<{ time: [seconds: number]; report: [vehicle: Vehicle] }>;
}

export interface Company {
  id: string;
  name: string;
  dealerId: string;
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
  companyId: string;
  ios: IoDefinition[];
}

export interface Device {
  imeiNo: string;
  manufacturer: string;
  model: string;
  iccidNo: string;
  /** Who holds it, or held it last before it was fitted. */
  dealerId: string;
  /** Whose it is, once it is assigned. */
  companyId?: string;
  /** Where it is fitted. */
  vin?: string;
  /** Of some devices one of these is empty, or a lone comma. */
  vltdNo: string;
  boxNo: string;
  slotNo: string;
}

export interface Sim {
  iccidNo: string;
  /** A SIM card has numbers in two networks. */
  simNo1: string;
  provider1: string;
  simNo2: string;
  provider2: string;
  validUntil: string;
}

export interface Dealer {
  id: string;
  password: string;
  name: string;
  /** Names the dealer's companies, stock and lists. */
  suffix: string;
  /** The dealer's own company. */
  companyId: string;
  /** The dealer above. */
  parentId?: string;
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
  const random = new Random(4300);
  const world: World = {
    companies: [],
    vehicles: [],
    devices: [],
    sims: [],
    dealers: createDealers(),
    parents: [],
    sms: [],
    random,
    events: new EventEmitter(),
  };

  const acme = addCompany(world, 'acme', 'Acme Haulage');
  for (const id of ['asha', 'ravi', 'meera']) acme.users.push({ ...acme.users[0], id, email: `${id}@acme.example` });
  addFleet(world, 'acme', 40);
  addCompany(world, 'globex', 'Globex');
  addFleet(world, 'globex', 2);
  addCompany(world, 'harbour', 'Harbour Depot').dealerId = 'qenta-sa';
  addCompany(world, 'lotus', 'Lotus Public School');
  addFleet(world, 'lotus', 3, ['BUS']);

  // People who log in with their phones. An account's id is the number it was made with; the second has a new one.
  for (const [id, phone] of [
    ['9000000011', '9000000011'],
    ['9000000013', '9000000012'],
  ]) {
    addCompany(world, id, `Account ${id}`, { id, password: id }).phone = phone;
    addFleet(world, id, 3, ['BIKE', 'CAR']);
  }

  const buses = world.vehicles.filter(({ companyId }) => companyId === 'lotus');
  world.parents.push({
    mobileNo: '9000000001',
    schoolId: 'lotus',
    children: ['Asha', 'Ravi'].map((name, i) => ({ stin: `ST${101 + i}`, name, vin: buses[i].record.vin })),
  });
  world.parents.push({ mobileNo: '9000000002', schoolId: 'lotus', children: [] });

  for (let i = 0; i < 240; i++) addDevice(world, world.dealers[i % 3].id);
  addCustomers(world);
  return world;
}

export function addCompany(world: World, id: string, name: string, login = { id: 'u1', password: 'fleet-demo' }) {
  const user = { ...login, email: `${login.id}@${id}.example`, mobileNo: '9000000100', initialPage: 'dashboard' };
  const company: Company = { id, name, dealerId: 'north', users: [user], reportsPerSecond: 1, preferences: {} };
  world.companies.push(company);
  return company;
}

/**
 * The vehicles of a user. Some requests name the user only, and several companies have one of that id: the last to log
 * in is meant.
 */
export function fleetOf({ companies, vehicles }: World, userId: string) {
  const logins = companies.flatMap(({ id, users }) =>
    users.filter(user => user.id === userId).map(({ loggedIn = 0 }) => ({ id, loggedIn })),
  );
  const company = logins.sort((a, b) => b.loggedIn - a.loggedIn)[0]?.id;
  return vehicles.filter(({ companyId }) => companyId === company);
}
