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
import type { MovingVehicle } from './city/traffic.ts';
import { School } from './world/school.ts';

/**
 * All that the outside servers know, connected: a device sits in a vehicle, the vehicle belongs to a company, the
 * company to a dealer. So a change made on one screen shows on the next.
 */
export class World {
  readonly companies = createTable({ id: (company: Company) => company.id, dealerId: ({ dealerId }) => dealerId });

  readonly operators = createTable({
    id: (driver: StoredOperator) => driver.operatorID,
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
  readonly simOrders = createTable({ no: (order: SimCardOrder) => order.orderNo, companyId: ({ companyId }) => companyId });

  readonly boxes = createTable({
    no: (box: Box) => box.boxNo,
    companyId: ({ companyId }) => companyId,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  /** Those that the maker sends to the dealers. */
  readonly salesInvoices = createTable({
    no: (invoice: SalesInvoice) => invoice.invoiceNo,
    dealerId: ({ dealerId }) => dealerId,
  });

  readonly transports = createTable({ id: (transport: Transport) => transport.id });
  /** By their addresses. */
  readonly documents = new Map<string, File>();

  readonly serviceRequests = createTable({
    id: (request: ServiceRequest) => request.id,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** What the requests ask for, device by device. */
  readonly deviceServices = createTable({
    requestId: (service: DeviceService) => service.request.id,
    imeiNo: ({ imeiNo }) => imeiNo,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  readonly serviceInvoices = createTable({
    no: (invoice: ServiceInvoice) => invoice.invoiceNo,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** What has been approved for the accounts, and waits there for its invoice. */
  readonly invoiceApprovals = createTable({ pagename: (approval: InvoiceApproval) => approval.pagename });
  /** The same of what the SIM provider has billed. */
  readonly providerBills: ProviderBill[] = [];
  /** What was agreed with each dealer on the prices of cards. */
  readonly productMappings: ProductMapping[] = [];

  /** Devices that took the place of others. */
  readonly replacements = createTable({ oldImeiNo: (replacement: Replacement) => replacement.oldImeiNo });

  readonly fitmentCertificates = createTable({ imeiNo: (certificate: StoredCertificate) => certificate.imeiNo });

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
  readonly jobCards = createTable({ no: (card: StoredJobCard) => String(card.jobNo), companyId: ({ companyId }) => companyId });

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
    return this.companies.findBy('id', id);
  }

  vehicle(vin?: string) {
    return this.vehicles.findBy('vin', vin);
  }

  /** The vehicles of a company. */
  fleet(companyId?: string) {
    return this.vehicles.filterBy('companyId', companyId);
  }

  /** Those that its people see: none whose device is disabled. */
  visibleFleet(companyId?: string) {
    return this.fleet(companyId).filter(({ blocked }) => !blocked);
  }

  /** The same of one vehicle. */
  visibleVehicle(vin?: string) {
    const vehicle = this.vehicle(vin);
    return vehicle?.blocked ? undefined : vehicle;
  }

  /**
   * The vehicles that a user sees. Some requests name the user only. Where several companies have one of that id, the
   * last to log in is meant.
   */
  fleetOfUser(userId: string) {
    const logins = this.companies.flatMap(({ id, users }) =>
      users.filter(user => user.id === userId).map(({ lastLoginTime = 0 }) => ({ id, loggedIn: lastLoginTime })),
    );
    return this.visibleFleet(logins.sort((a, b) => b.loggedIn - a.loggedIn)[0]?.id);
  }

  device(imeiNo?: string) {
    return this.devices.findBy('imeiNo', imeiNo);
  }

  sim(iccidNo?: string) {
    return this.sims.findBy('iccidNo', iccidNo);
  }

  dealerBySuffix(suffix?: string) {
    return this.dealers.findBy('suffix', suffix);
  }

  /** The last to log in, whom requests mean that name none. */
  lastLoggedInDealer() {
    return this.dealers.toSorted((a, b) => (b.lastLoginTime ?? 0) - (a.lastLoginTime ?? 0))[0];
  }

  dealerById(id?: string) {
    return this.dealers.findBy('id', id);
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
  lastLoginTime?: number;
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

export interface StoredOperator extends Omit<Operator, 'plateNo'> {
  readonly operatorID: string;
  readonly companyId: string;
}

export interface Vehicle extends MovingVehicle {
  readonly companyId: string;
  ioDefinitions: IoDefinition[];
  enteredDetails: EnteredDetails;
  /** The ids of the fleet managers who look after it. */
  managerIds: string[];
  operator?: StoredOperator;
  /** When its device was built in, and later when it first reported. */
  installedAt: string;
  /** Its device has not reported from it yet. */
  hasNeverReported?: boolean;
  /** Its device is disabled, and its company does not see it until that is enabled again. */
  blocked?: { date: string; by: string };
  /** Where it is when on a day, given by its midnight, if that is no matter of chance. It begins and ends at home. */
  timetable?: (midnight: number) => { corner: Crossing; due: string }[];
}

/** What people have entered about a vehicle beside its live state, as it was sent. */
export interface EnteredDetails {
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
  previousDealerId?: string;
  /** Whether its dealer has taken it off his inventory. */
  isRemovedFromInventory?: boolean;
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
  createdBy: string;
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
  lastLoginTime?: number;
}

export interface Payment {
  date: string;
  amount: string;
  /** How many units were supplied for it. */
  units: string;
  createdBy: string;
  /** The bank's number of the transfer. */
  utrNo?: string;
}

export interface SimCardOrder {
  readonly id: string;
  readonly orderNo: string;
  readonly companyId: string;
  provider: string;
  date: string;
  amount: string;
  quantity: string;
  createdBy: string;
  documentPath: string | null;
  payments: Payment[];
}

/** A carton of devices, which name it. */
export interface Box {
  readonly boxNo: string;
  readonly companyId: string;
  /** What it was called before. */
  previousBoxNo: string;
  packedAt: string;
  packedBy: string;
  /** With which invoice it was sold, and in which of its deliveries. */
  readonly invoiceNo?: string;
  slotNo?: string;
}

export interface Invoice {
  readonly id: string;
  readonly invoiceNo: string;
  readonly dealerId: string;
  date: string;
  amount: string;
  units: string;
  documentPath: string | null;
  payments: Payment[];
}

export interface SalesInvoice extends Invoice {
  product: string;
  /** Whose SIM cards the devices have, where the accounts have priced them. */
  provider?: string;
  deliveries: { slotNo: string; date: string; quantity: string; createdBy: string }[];
}

export interface ServiceInvoice extends Invoice {
  readonly kind: ServiceKind;
}

export type ApprovalStatus = 'Pending' | 'Close' | 'Deleted';

export interface InvoiceApproval {
  readonly id: string;
  readonly pagename: string;
  dealerId: string;
  date: string;
  lines: SentLine[];
  status: ApprovalStatus;
}

export interface ProviderBill {
  readonly id: string;
  billNo: string;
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
  transportNo: string;
  date: string;
  amount: string;
  createdBy: string;
  documentPath: string | null;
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

export interface DeviceService {
  readonly request: ServiceRequest;
  readonly imeiNo: string;
  /** 0 from the activation to the first renewal, then 1 to 5. */
  stage: number;
  /** Empty while it waits. */
  activationDate: string;
  endDate: string;
  status: string;
  createdBy: string;
  readonly invoiceNo?: string;
  /** Where it waits for its invoice, and what it is billed as. */
  approval?: InvoiceApproval;
  invoiceLine?: Partial<SentLine>;
}

export interface Replacement {
  readonly oldImeiNo: string;
  readonly imeiNo: string;
  /** Who held the one that failed. */
  readonly dealerId: string;
  date: string;
  createdBy: string;
}

/** Tells who fitted the device into which vehicle. */
export interface StoredCertificate {
  readonly imeiNo: string;
  stage: number;
  centre: string;
  plateNo: string;
  chassisNo: string;
  engineNo: string;
  engineer: string;
  panicButtons: string;
  date: string;
  createdBy: string;
  /** What else it says of the vehicle, its owner and the device. */
  otherFields: FitmentCertificate;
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

export interface StoredJobCard {
  readonly jobNo: number;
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
