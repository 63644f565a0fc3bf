import { EventEmitter } from 'node:events';
import type { Transaction } from '@app/components/books/entry';
import type { Operator } from '@app/components/operatorform/operator';
import type { ProductMapping } from '@app/delar-application/invoicing/zoho-books-products/zoho-books-products.page';
import type { FitmentCertificate } from '@app/delar-application/shared/fitment-certificate/certificate';
import type { SentLine } from '@app/delar-application/shared/invoice/invoice-kinds';
import type { InventoryItem } from '@app/fms/workshop/inventory-item';
import type { JobCard } from '@app/fms/workshop/job-card';
import type { IoDefinition } from '@app/services/session/login-response';
import { Random } from './city/random.ts';
import type { Crossing } from './city/streets.ts';
import type { MovingVehicle } from './city/traffic.ts';
import { School } from './world/school.ts';
import { createTable } from './world/table.ts';

/**
 * The data of all simulated servers. The records are connected: a device is in a vehicle, the vehicle belongs to a
 * company, and the company has a dealer. So a change made on one screen shows on all others.
 */
export class World {
  readonly companies = createTable({ id: (company: Company) => company.id, dealerId: ({ dealerId }) => dealerId });

  readonly operators = createTable({
    id: (operator: StoredOperator) => operator.operatorID,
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

  /** Includes the manufacturer, who is above all other dealers. */
  readonly dealers = createTable({
    id: (dealer: Dealer) => dealer.id,
    code: ({ code }) => code,
    companyId: ({ companyId }) => companyId,
    parentId: ({ parentId }) => parentId,
  });

  /** Purchases of SIM cards from their providers. */
  readonly simOrders = createTable({
    orderNo: (order: SimCardOrder) => order.orderNo,
    companyId: ({ companyId }) => companyId,
  });

  readonly boxes = createTable({
    boxNo: (box: Box) => box.boxNo,
    companyId: ({ companyId }) => companyId,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  /** Invoices for devices, from the manufacturer to the dealers. */
  readonly salesInvoices = createTable({
    invoiceNo: (invoice: SalesInvoice) => invoice.invoiceNo,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** Shipments of sold boxes, with their cost. */
  readonly transports = createTable({ id: (transport: Transport) => transport.id });

  /** Uploaded documents by their path on this server. */
  readonly documents = new Map<string, File>();

  readonly serviceRequests = createTable({
    id: (request: ServiceRequest) => request.id,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** The services of all requests: a request for ten devices has ten of them. */
  readonly deviceServices = createTable({
    requestId: (service: DeviceService) => service.request.id,
    imeiNo: ({ imeiNo }) => imeiNo,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  /** Invoices for services, from the manufacturer to the dealers. */
  readonly serviceInvoices = createTable({
    invoiceNo: (invoice: ServiceInvoice) => invoice.invoiceNo,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** Approvals of invoices to dealers. The back office then creates the approved invoices in the accounting service. */
  readonly invoiceApprovals = createTable({ pagename: (approval: InvoiceApproval) => approval.pagename });

  /** Approved bills of the provider Sensorise. */
  readonly providerBills: ProviderBill[] = [];

  /** Prices that were agreed with a dealer and differ from the usual ones. */
  readonly productMappings: ProductMapping[] = [];

  readonly replacements = createTable({ oldImeiNo: (replacement: Replacement) => replacement.oldImeiNo });

  readonly fitmentCertificates = createTable({ imeiNo: (certificate: StoredCertificate) => certificate.imeiNo });

  /** The types of expenses and incomes that hauliers have defined. */
  readonly entryGroups = createTable({
    name: (group: EntryGroup) => group.name,
    companyId: ({ companyId }) => companyId,
  });

  /** Expenses and incomes of hauliers. */
  readonly entries = createTable({
    id: (entry: Entry) => entry.id,
    companyId: ({ companyId }) => companyId,
    tripName: ({ tripName }) => tripName,
  });

  /** Trips of hauliers. */
  readonly trips = createTable({ id: (trip: Trip) => trip.id, companyId: ({ companyId }) => companyId });

  /** Spare parts in the workshops of hauliers. */
  readonly spareParts = createTable({ companyId: (part: SparePart) => part.companyId });

  readonly jobCards = createTable({
    jobNo: (card: StoredJobCard) => String(card.jobNo),
    companyId: ({ companyId }) => companyId,
  });

  readonly zones: Zone[] = [];
  readonly school = new School();
  /** Sent text messages, newest first. */
  readonly sms: Sms[] = [];
  readonly random = new Random(4300);

  readonly events = new EventEmitter<{
    timePassed: [seconds: number];
    /** The live record of the vehicle has changed. */
    vehicleChanged: [vehicle: Vehicle];
    /** The company sees other vehicles than before. */
    fleetChanged: [companyId: string];
  }>();

  company(id?: string) {
    return this.companies.findBy('id', id);
  }

  vehicle(vin?: string) {
    return this.vehicles.findBy('vin', vin);
  }

  /** Returns all vehicles of a company, including those with a blocked device. */
  fleet(companyId?: string) {
    return this.vehicles.filterBy('companyId', companyId);
  }

  /** Returns the vehicles that a company can see, or only those that one of its users can see. */
  visibleFleet(companyId = '', userId = '') {
    const seesWholeFleet = this.seesWholeFleet(companyId, userId);
    return this.fleet(companyId).filter(
      ({ blocked, managerIds }) => !blocked && (seesWholeFleet || managerIds.includes(userId)),
    );
  }

  /** Whether a user can see a vehicle of the company. */
  isVisible({ blocked, managerIds, companyId }: Vehicle, userId: string) {
    return !blocked && (managerIds.includes(userId) || this.seesWholeFleet(companyId, userId));
  }

  /** Fleet managers see only the vehicles that are assigned to them, or the whole fleet if none is. */
  private seesWholeFleet(companyId: string, userId: string) {
    const isFleetManager = this.listFleetManagers(companyId).some(({ id }) => id === userId);
    return !isFleetManager || !this.fleet(companyId).some(({ managerIds }) => managerIds.includes(userId));
  }

  /** Returns `undefined` if the vehicle's device is blocked. */
  visibleVehicle(vin?: string) {
    const vehicle = this.vehicle(vin);
    return vehicle?.blocked ? undefined : vehicle;
  }

  /**
   * Returns the vehicles that a user can see, for requests without a company id. If several companies have a user with
   * this id, returns the fleet of the one that logged in last.
   */
  fleetOfUser(userId: string) {
    const logins = this.companies.flatMap(({ id: companyId, users }) =>
      users.filter(({ id }) => id === userId).map(({ lastLoginTime = 0 }) => ({ companyId, lastLoginTime })),
    );
    const [lastLogin] = logins.sort((a, b) => b.lastLoginTime - a.lastLoginTime);
    return this.visibleFleet(lastLogin?.companyId, userId);
  }

  findUser(companyId: string, userId: string) {
    return this.company(companyId)?.users.find(({ id }) => id === userId);
  }

  /** Returns the users of a company, except the fleet owner. */
  listFleetManagers(companyId: string) {
    const [, ...fleetManagers] = this.company(companyId)?.users ?? [];
    return fleetManagers;
  }

  device(imeiNo?: string) {
    return this.devices.findBy('imeiNo', imeiNo);
  }

  /** Returns the SIM card with this first ICCID. */
  sim(iccidNo?: string) {
    return this.sims.findBy('iccidNo', iccidNo);
  }

  dealerByCode(code?: string) {
    return this.dealers.findBy('code', code);
  }

  dealerById(id?: string) {
    return this.dealers.findBy('id', id);
  }

  /** Returns the dealer who has most likely sent a request that doesn't name its dealer. */
  findLastLoggedInDealer() {
    return this.dealers.toSorted((a, b) => (b.lastLoginTime ?? 0) - (a.lastLoginTime ?? 0))[0];
  }
}

export interface Company {
  readonly id: string;
  name: string;
  readonly dealerId: string;
  /** The first one is the fleet owner, the others are fleet managers. */
  users: User[];
  /** The phone number with which users log in to this company, in editions with phone logins. */
  phone?: string;
  /** The company's own address, as entered by the dealer. Its users have other addresses. */
  address: CompanyAddress;
  /** What the fleet owner can use in addition to vehicle tracking. */
  application?: 'fleetManagement' | 'school';
  /** Path of the uploaded logo. */
  logo?: string;
  /** Code of the currency in which a haulier enters expenses and incomes. */
  currency?: string;
  /** The number of reports that the whole fleet sends per second. */
  reportsPerSecond: number;
  /** Preferences that differ from the default values. */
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
  lastLoginTime?: number;
  /** The kind of map that the user has chosen. */
  mapview?: string;
  /** Details that differ from `defaultUserDetails`. */
  details?: Partial<UserDetails>;
  /** What a fleet manager may open and do. If this is missing, it is the same as for the fleet owner. */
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
  /** The inputs and outputs of the device, with their names. */
  ioDefinitions: IoDefinition[];
  enteredDetails: EnteredDetails;
  /** The ids of the fleet managers to whom the vehicle is assigned. */
  managerIds: string[];
  operator?: StoredOperator;
  /** When the device was installed, or sent its first report if that was later. */
  installedAt: string;
  hasNeverReported?: boolean;
  /**
   * When the device was blocked, and by whom. Missing if the device isn't blocked. The company can't see vehicles with
   * a blocked device.
   */
  blocked?: { date: string; by: string };
  /** Returns the stops of the day that starts at `midnight`. Vehicles without a timetable drive at random. */
  timetable?: (midnight: number) => ScheduledStop[];
}

/** The first stop of a day is where the vehicle is at midnight. */
export interface ScheduledStop {
  crossing: Crossing;
  /** When the vehicle should arrive, like "07:15". If this is empty, the vehicle arrives as early as it can. */
  dueTime: string;
}

/** What users have entered about a vehicle, stored as it was sent. */
export interface EnteredDetails {
  mileageInit: string;
  location: string;
  EngineHours: string;
  totalEngineHours: string;
  /** Only set if the entered text is not a number. Numbers change the odometer of the live record. */
  odometer?: string;
}

export interface Device {
  readonly imeiNo: string;
  manufacturer: string;
  model: string;
  readonly iccidNo: string;
  /** The dealer who has the device in stock, or who had it in stock before it was installed. */
  readonly dealerId: string;
  previousDealerId?: string;
  isRemovedFromInventory?: boolean;
  /** The customer to whom the device is assigned. */
  readonly companyId?: string;
  /** The vehicle in which the device is installed. */
  vin?: string;
  /** Serial number. For some devices, this or `boxNo` is empty or the `missingValue`. */
  readonly vltdNo: string;
  readonly boxNo: string;
  /** Which delivery of its sales invoice brought the device: "1" for the first one. */
  slotNo: string;
  /** Oldest first. */
  comments: Comment[];
  /** The IMEI of the device that replaced this one. */
  replacedBy?: string;
}

interface Comment {
  date: string;
  createdBy: string;
  text: string;
  /** The stage of the card that the comment belongs to: 0 for the activation, 1 to 5 for the renewals. */
  stage: number;
}

/** A SIM card with two or three profiles. The first ICCID identifies the card. */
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
  /**
   * Identifies the dealer in many requests, which call it `suffix`. The codes of sub-dealers start with that of their
   * parent: below "12" are "121" and "122".
   */
  readonly code: string;
  /** The dealer's own company. */
  readonly companyId: string;
  /** The dealer from whom this one buys. */
  readonly parentId?: string;
  lastLoginTime?: number;
}

export interface Payment {
  date: string;
  amount: string;
  /** The number of devices or services that were supplied for this payment. */
  units: string;
  createdBy: string;
  /** The bank's number for the transfer. */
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

/** A carton of devices. The devices refer to it by its number. */
export interface Box {
  readonly boxNo: string;
  readonly companyId: string;
  previousBoxNo: string;
  packedAt: string;
  packedBy: string;
  /** The sales invoice with which the box was sold. */
  readonly invoiceNo?: string;
  /** Which delivery of its sales invoice brought the box: "1" for the first one. */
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
  /** The provider of the SIM cards, if the price depends on it. */
  provider?: string;
  deliveries: { slotNo: string; date: string; quantity: string; createdBy: string }[];
}

export interface ServiceInvoice extends Invoice {
  readonly kind: ServiceKind;
}

/** "Close" means that the invoice has been created. */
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

/**
 * An activation starts the term of a card; renewals, top-ups and extensions extend it. A certificate is the network
 * operator's proof of how long the plan of a device is valid.
 */
export type ServiceKind = 'activation' | 'renewal' | 'topup' | 'extendoneyear' | 'certificate';

export interface ServiceRequest {
  readonly id: string;
  readonly kind: ServiceKind;
  /** The dealer who sent the request. */
  readonly dealerId: string;
  date: string;
  /** How long the service lasts, like "1 Year" or "3 Month". */
  validity: string;
}

/** A requested service for a single device. A request for ten devices has ten of these records. */
export interface DeviceService {
  readonly request: ServiceRequest;
  readonly imeiNo: string;
  /** 0 from the activation to the first renewal, then the number of the renewal, up to 5. */
  stage: number;
  /** Empty while the service is pending. */
  activationDate: string;
  endDate: string;
  status: string;
  createdBy: string;
  readonly invoiceNo?: string;
  /** The approval of the invoice that contains the service, and the service's line in this invoice. */
  approval?: InvoiceApproval;
  invoiceLine?: Partial<SentLine>;
}

/** A device that was replaced by another one. */
export interface Replacement {
  readonly oldImeiNo: string;
  readonly imeiNo: string;
  /** The dealer of the old device. */
  readonly dealerId: string;
  date: string;
  createdBy: string;
}

/** The fitment certificate of a device: who installed it in which vehicle. */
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
  /** The other fields of the form, stored as they were sent. */
  otherFields: FitmentCertificate;
}

export interface EntryGroup {
  readonly companyId: string;
  /** Unique within the company. */
  readonly name: string;
  transaction: Transaction;
}

/** An expense or an income. */
export interface Entry {
  readonly id: string;
  readonly companyId: string;
  /** The plate that the vehicle had at the time of the entry. */
  plateNo: string;
  /** The trip's name when the entry was made. The trip may have been deleted since. */
  readonly tripName: string;
  group: EntryGroup;
  amount: string;
  /** When the amount was paid. */
  time: string;
  description: string;
}

export interface Trip {
  readonly id: string;
  readonly companyId: string;
  plateNo: string;
  /** Unique within the company. */
  name: string;
  start: TripEnd;
  /** All fields are empty until the trip is completed. */
  end: TripEnd;
}

/** The start or the end of a trip, as noted by the driver. */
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
  /** The centre and a point on the edge of the circle. */
  latLng: string;
  shape: string;
  vins: string[];
}

export interface Sms {
  to: string;
  text: string;
  time: string;
}
