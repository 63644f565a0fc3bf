import { EventEmitter } from 'node:events';
import type { FitmentCertificate } from '@app/delar-application/shared/fitment-certificate/certificate';
import type { Operator } from '@app/components/operatorform/operator';
import type { ProductMapping } from '@app/delar-application/invoicing/zoho-books-products/zoho-books-products.page';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import type { Transaction } from '@app/components/books/entry';
import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import type { JobCard } from '@app/fms/workshop/job-card';
import type { IoDefinition } from '@app/services/session/login-response';
import { Random } from './city/random.ts';
import { createTable } from './world/table.ts';
import type { Crossing } from './city/streets.ts';
import type { Moving } from './city/traffic.ts';
import { School } from './world/school.ts';

/**
 * All that the outside servers know, connected: a device sits in a vehicle, the vehicle belongs to a company, the
 * company to a dealer. So a change made on one screen shows on the next.
 */
export class World {
  readonly companies = createTable({ id: (company: Company) => company.id, dealerId: ({ dealerId }) => dealerId });

  readonly operators = createTable({
    id: (driver: Driver) => driver.operatorID,
    companyId: ({ companyId }) => companyId,
  });

  readonly vehicles = createTable({
    vin: (vehicle: Vehicle) => vehicle.record.vin,
    companyId: ({ companyId }) => companyId,
  });

  readonly devices = createTable({
    imeiNo: (device: Device) => device.imeiNo,
    iccidNo: ({ iccidNo }) => iccidNo,
    vltdNo: ({ vltdNo }) => vltdNo,
    boxNo: ({ boxNo }) => boxNo,
    dealerId: ({ dealerId }) => dealerId,
    companyId: ({ companyId }) => companyId,
  });

  readonly sims = createTable({ iccidNo: (sim: Sim) => sim.iccidNo, orderNo: ({ orderNo }) => orderNo });

  readonly dealers = createTable({
    id: (dealer: Dealer) => dealer.id,
    suffix: ({ suffix }) => suffix,
    companyId: ({ companyId }) => companyId,
    parentId: ({ parentId }) => parentId,
  });

  /** What SIM cards were bought with. */
  readonly orders = createTable({ no: (order: Order) => order.no, companyId: ({ companyId }) => companyId });

  readonly boxes = createTable({
    no: (box: Box) => box.no,
    companyId: ({ companyId }) => companyId,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  /** Those that the maker sends to the dealers. */
  readonly salesInvoices = createTable({
    no: (invoice: SalesInvoice) => invoice.no,
    dealerId: ({ dealerId }) => dealerId,
  });

  readonly transports = createTable({ id: (transport: Transport) => transport.id });
  /** By their addresses. */
  readonly documents = new Map<string, File>();

  readonly requests = createTable({
    id: (request: ServiceRequest) => request.id,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** What the requests ask for, device by device. */
  readonly services = createTable({
    requestId: (service: Service) => service.request.id,
    imeiNo: ({ imeiNo }) => imeiNo,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  readonly serviceInvoices = createTable({
    no: (invoice: ServiceInvoice) => invoice.no,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** What has been approved for the accounts, and waits there for its invoice. */
  readonly approvals = createTable({ pagename: (approval: Approval) => approval.pagename });
  /** The same of what the SIM provider has billed. */
  readonly bills: Bill[] = [];
  /** What was agreed with each dealer on the prices of cards. */
  readonly productMappings: ProductMapping[] = [];

  /** Devices that took the place of others. */
  readonly replacements = createTable({ oldImeiNo: (replacement: Replacement) => replacement.oldImeiNo });

  readonly certificates = createTable({ imeiNo: (certificate: Certificate) => certificate.imeiNo });

  /** The books of hauliers: what they call their expenses and incomes, and what each trip had of them. */
  readonly entryGroups = createTable({
    name: (group: EntryGroup) => group.name,
    companyId: ({ companyId }) => companyId,
  });

  readonly entries = createTable({
    id: (entry: Entry) => entry.id,
    companyId: ({ companyId }) => companyId,
    tripName: ({ tripName }) => tripName,
  });

  readonly trips = createTable({ id: (trip: Trip) => trip.id, companyId: ({ companyId }) => companyId });

  /** What their workshops have in stock, and what they did. */
  readonly spareParts = createTable({ companyId: (part: SparePart) => part.companyId });
  readonly jobCards = createTable({ no: (card: Job) => String(card.no), companyId: ({ companyId }) => companyId });

  readonly zones: Zone[] = [];
  readonly school = new School();
  /** Sent text messages, newest first. */
  readonly sms: Sms[] = [];
  readonly random = new Random(4300);
  readonly events = new EventEmitter<{
    time: [seconds: number];
    report: [vehicle: Vehicle];
    /** Vehicles have come into their company's sight, or gone from it. */
    sight: [companyId: string];
  }>();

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

  /** Those that its people see: none whose device is disabled. */
  fleetInSight(companyId?: string) {
    return this.fleet(companyId).filter(({ blocked }) => !blocked);
  }

  /** The same of one vehicle. */
  vehicleInSight(vin?: string) {
    const vehicle = this.vehicle(vin);
    return vehicle?.blocked ? undefined : vehicle;
  }

  /**
   * The vehicles that a user sees. Some requests name the user only. Where several companies have one of that id, the
   * last to log in is meant.
   */
  fleetOfUser(userId: string) {
    const logins = this.companies.flatMap(({ id, users }) =>
      users.filter(user => user.id === userId).map(({ loggedIn = 0 }) => ({ id, loggedIn })),
    );
    return this.fleetInSight(logins.sort((a, b) => b.loggedIn - a.loggedIn)[0]?.id);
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

  /** The last to log in, whom requests mean that name none. */
  lastDealer() {
    return this.dealers.toSorted((a, b) => (b.loggedIn ?? 0) - (a.loggedIn ?? 0))[0];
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
  /** As its dealer has entered it. Its users have addresses of their own. */
  address: CompanyAddress;
  /** What its own login can open beside the tracking. */
  application?: 'fleetManagement' | 'school';
  /** The address of one that it has brought itself. */
  logo?: string;
  /** The code of the one that a haulier keeps the books in. */
  currency?: string;
  /** How often any of its vehicles reports. */
  reportsPerSecond: number;
  /** Where it differs from what holds for everybody. */
  preferences: Record<string, string>;
}

export interface CompanyAddress {
  emailId: string;
  address: string;
  city: string;
  countryCode: string;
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
  /** Where they differ from what everybody begins with. */
  details?: Partial<UserDetails>;
  /** What a fleet manager may open and do; without any, as much as the company's own login. */
  features?: string[];
}

export interface UserDetails {
  firstName: string;
  lastName: string;
  addressLine1: string;
  addressLine2: string;
  addressCity: string;
  countryCode: string;
}

export interface Driver extends Omit<Operator, 'plateNo'> {
  readonly operatorID: string;
  readonly companyId: string;
}

export interface Vehicle extends Moving {
  readonly companyId: string;
  ios: IoDefinition[];
  notes: VehicleNotes;
  /** The ids of the fleet managers who look after it. */
  managers: string[];
  operator?: Driver;
  /** When its device was built in, and later when it first reported. */
  installed: string;
  /** Its device has not reported from it yet. */
  isNew?: boolean;
  /** Its device is disabled, and its company does not see it until that is enabled again. */
  blocked?: { date: string; by: string };
  /** Where it is when on a day, given by its midnight, if that is no matter of chance. It begins and ends at home. */
  timetable?: (midnight: number) => { corner: Crossing; due: string }[];
}

/** What people have entered about a vehicle beside its live state, as it was sent. */
export interface VehicleNotes {
  mileageInit: string;
  location: string;
  EngineHours: string;
  totalEngineHours: string;
  /** Where it is no number. */
  odometer?: string;
}

export interface Device {
  readonly imeiNo: string;
  manufacturer: string;
  model: string;
  readonly iccidNo: string;
  /** Who holds it, or held it last before it was fitted. */
  readonly dealerId: string;
  /** Who held it before. */
  formerDealerId?: string;
  /** Whether its dealer has taken it off his inventory. */
  isUnlisted?: boolean;
  /** Whose it is, once it is assigned. */
  readonly companyId?: string;
  /** Where it is fitted. */
  vin?: string;
  /** Of some devices one of these is empty, or a lone comma. */
  readonly vltdNo: string;
  readonly boxNo: string;
  /** Which delivery of its sales invoice took the box. */
  slotNo: string;
  /** Oldest first. */
  comments: Comment[];
  /** The device that took its place. */
  replacedBy?: string;
}

interface Comment {
  date: string;
  by: string;
  text: string;
  /** As of a service. */
  stage: number;
}

/** A card with two or three profiles. Its first ICCID names it. */
export interface Sim {
  readonly iccidNo: string;
  simNo1: string;
  provider1: string;
  imsi1: string;
  iccidNo2: string;
  simNo2: string;
  provider2: string;
  imsi2: string;
  iccidNo3?: string;
  simNo3?: string;
  provider3?: string;
  imsi3?: string;
  readonly orderNo?: string;
  createdBy: string;
  /** Empty before the activation. */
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
  /** When he last did. */
  loggedIn?: number;
}

export interface Payment {
  date: string;
  amount: string;
  /** How many units were supplied for it. */
  units: string;
  by: string;
  /** The bank's number of the transfer. */
  utrNo?: string;
}

export interface Order {
  readonly id: string;
  readonly no: string;
  readonly companyId: string;
  provider: string;
  date: string;
  amount: string;
  quantity: string;
  by: string;
  document: string | null;
  payments: Payment[];
}

/** A carton of devices, which name it. */
export interface Box {
  readonly no: string;
  readonly companyId: string;
  /** What it was called before. */
  formerNo: string;
  packed: string;
  packedBy: string;
  /** With which invoice it was sold, and in which of its deliveries. */
  readonly invoiceNo?: string;
  slotNo?: string;
}

export interface Invoice {
  readonly id: string;
  readonly no: string;
  readonly dealerId: string;
  date: string;
  amount: string;
  units: string;
  document: string | null;
  payments: Payment[];
}

export interface SalesInvoice extends Invoice {
  product: string;
  /** Whose SIM cards the devices have, where the accounts have priced them. */
  provider?: string;
  deliveries: { slotNo: string; date: string; quantity: string; by: string }[];
}

export interface ServiceInvoice extends Invoice {
  readonly kind: ServiceKind;
}

export type ApprovalStatus = 'Pending' | 'Close' | 'Deleted';

export interface Approval {
  readonly id: string;
  readonly pagename: string;
  dealerId: string;
  date: string;
  lines: SentLine[];
  status: ApprovalStatus;
}

export interface Bill {
  readonly id: string;
  no: string;
  date: string;
  action: string;
  product: string;
  units: string;
  status: ApprovalStatus;
}

export interface Transport {
  readonly id: string;
  dealerId: string;
  invoiceNo: string;
  no: string;
  date: string;
  amount: string;
  by: string;
  document: string | null;
}

/** The commercial activation of a card, and what prolongs it; the certificate is the network's, of its validity. */
export type ServiceKind = 'ca' | 'renewal' | 'topup' | 'extendoneyear' | 'certificate';

export interface ServiceRequest {
  readonly id: string;
  readonly kind: ServiceKind;
  /** Who asked. */
  readonly dealerId: string;
  date: string;
  /** As "1 Year" or "3 Month". */
  validity: string;
}

export interface Service {
  readonly request: ServiceRequest;
  readonly imeiNo: string;
  /** 0 from the activation to the first renewal, then 1 to 5. */
  stage: number;
  /** Empty while it waits. */
  activated: string;
  ends: string;
  status: string;
  by: string;
  readonly invoiceNo?: string;
  /** Where it waits for its invoice, and what it is billed as. */
  approval?: Approval;
  line?: Partial<SentLine>;
}

export interface Replacement {
  readonly oldImeiNo: string;
  readonly imeiNo: string;
  /** Who held the one that failed. */
  readonly dealerId: string;
  date: string;
  by: string;
}

/** Tells who fitted the device into which vehicle. */
export interface Certificate {
  readonly imeiNo: string;
  stage: number;
  centre: string;
  plateNo: string;
  chassisNo: string;
  engineNo: string;
  engineer: string;
  panicButtons: string;
  date: string;
  by: string;
  /** What else it says of the vehicle, its owner and the device. */
  more: FitmentCertificate;
}

export interface EntryGroup {
  readonly companyId: string;
  /** A company has each once. */
  readonly name: string;
  transaction: Transaction;
}

/** An expense or an income. It names its vehicle, as it was called then, and its trip, which may be gone. */
export interface Entry {
  readonly id: string;
  readonly companyId: string;
  plateNo: string;
  readonly tripName: string;
  group: EntryGroup;
  cost: string;
  /** When it was paid. */
  time: string;
  description: string;
}

export interface Trip {
  readonly id: string;
  readonly companyId: string;
  plateNo: string;
  /** A company has each once. */
  name: string;
  start: TripEnd;
  /** Empty while it is under way. */
  end: TripEnd;
}

/** As the driver wrote it down. */
export interface TripEnd {
  place: string;
  time: string;
  odometer: string;
}

export interface SparePart {
  readonly companyId: string;
  item: InventoryItem;
}

export interface Job {
  readonly no: number;
  readonly companyId: string;
  plateNo: string;
  card: Omit<JobCard, 'vin' | 'jobno' | 'companyid'>;
}

/** A circle on the map. */
export interface Zone {
  readonly id: number;
  readonly companyId: string;
  name: string;
  kind: 'Preferred' | 'Restricted';
  /** Its centre and a point of its rim. */
  latLng: string;
  shape: string;
  vins: string[];
}

export interface Sms {
  to: string;
  text: string;
  time: string;
}
