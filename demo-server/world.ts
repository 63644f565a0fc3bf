import { EventEmitter } from 'node:events';
import type { LiveRecord, Status } from '../src/app/services/live-record.ts';
import type { IoDefinition } from '../src/app/services/login-response.ts';
import { Random } from './random.ts';

export interface User {
  id: string;
  password: string;
  email: string;
  mobileNo: string;
  initialPage: string;
}

export interface Company {
  id: string;
  name: string;
  users: User[];
  /** The number that logs in to the company, where people log in with their phones. */
  phone?: string;
}

export interface Vehicle {
  companyId: string;
  record: LiveRecord;
  ios: IoDefinition[];
}

export interface Dealer {
  id: string;
  password: string;
  name: string;
  /** Ends the ids of the dealer's companies, stock and lists. */
  suffix: string;
}

export interface Sms {
  to: string;
  text: string;
  time: string;
}

export interface World {
  random: Random;
  companies: Company[];
  vehicles: Vehicle[];
  dealers: Dealer[];
  sms: Sms[];
  events: EventEmitter<{ time: [seconds: number]; report: [vehicle: Vehicle] }>;
}

/** The same world each time. */
export function createWorld(): World {
  const random = new Random(4300);
  const user = (id: string, password: string): User => ({
    id,
    password,
    email: `${id}@example.org`,
    mobileNo: '',
    initialPage: 'dashboard',
  });
  const companies: Company[] = [
    { id: 'acme', name: 'Acme Haulage', users: [user('u1', 'fleet-demo')] },
    { id: 'globex', name: 'Globex', users: [user('u1', 'fleet-demo')] },
  ];
  const vehicles = [...createVehicles('acme', 40, random), ...createVehicles('globex', 2, random)];
  const dealers = ['north', 'qenta-sa', 'brenk-sa'].map((id, i) => ({
    id,
    password: 'dealer-demo',
    name: id,
    suffix: `${12 + i}`,
  }));
  return { random, companies, vehicles, dealers, sms: [], events: new EventEmitter() };
}

const states: Status[] = [
  'Running',
  'Running',
  'Idle',
  'Stop',
  'Stop',
  'Overspeed',
  'No Transmission',
  'Towed',
  'Online',
  'Yet_to_transmit',
];

function createVehicles(companyId: string, count: number, random: Random): Vehicle[] {
  return Array.from({ length: count }, (_, i) => {
    const vin = `${companyId.toUpperCase()}${String(i + 1).padStart(9, '0')}`;
    const status = states[i % states.length];
    const now = new Date().toISOString().slice(0, 19).replace('T', ' ');
    return {
      companyId,
      ios: [
        { io: '1', ioname: 'AirConditioner' },
        { io: '2', ioname: 'Door Sensor' },
      ],
      record: {
        vin,
        plateNo: `KA01TX${7790 + i}`,
        imeiNo: `86${random.digits(13)}`,
        make: 'Teka',
        model: 'TK003',
        icon: random.pick(['CAR', 'BUS', 'TRUCK', 'BIKE']),
        status,
        latitude: 12.97 + random.between(-0.06, 0.06),
        longitude: 77.59 + random.between(-0.06, 0.06),
        timeStamp: now,
        lastUpdDate: now,
        speed: status === 'Running' ? random.whole(20, 60) : 0,
        odometer: random.whole(1e6, 9e7),
        engineId: status === 'Running' ? 'ON' : 'OFF',
      },
    };
  });
}
