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
 * The data shared by all simulated servers. Records refer to each other: a device is in a vehicle, the vehicle belongs
 * to a company, and the company has a dealer. That's why a change made on one screen shows up on the others.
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

  /** Includes the manufacturer, which is at the top of the dealer hierarchy. */
  readonly dealers = createTable({
    id: (dealer: Dealer) => dealer.id,
    code: ({ code }) => code,
    companyId: ({ companyId }) => companyId,
    parentId: ({ parentId }) => parentId,
  });

  /** SIM card purchases from providers, one record per order. */
  readonly simOrders = createTable({
    orderNo: (order: SimCardOrder) => order.orderNo,
    companyId: ({ companyId }) => companyId,
  });

  readonly boxes = createTable({
    boxNo: (box: Box) => box.boxNo,
    companyId: ({ companyId }) => companyId,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  /** Invoices to dealers for the devices they buy. */
  readonly salesInvoices = createTable({
    invoiceNo: (invoice: SalesInvoice) => invoice.invoiceNo,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** Shipments of sold boxes, including the shipping cost. */
  readonly transports = createTable({ id: (transport: Transport) => transport.id });

  /** Uploaded documents, keyed by their path on this server. */
  readonly documents = new Map<string, File>();

  readonly serviceRequests = createTable({
    id: (request: ServiceRequest) => request.id,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /** Requested services such as card renewals, with a separate record for each device. */
  readonly deviceServices = createTable({
    requestId: (service: DeviceService) => service.request.id,
    imeiNo: ({ imeiNo }) => imeiNo,
    invoiceNo: ({ invoiceNo }) => invoiceNo,
  });

  /** Invoices to dealers for services such as card renewals. */
  readonly serviceInvoices = createTable({
    invoiceNo: (invoice: ServiceInvoice) => invoice.invoiceNo,
    kind: ({ kind }) => kind,
    dealerId: ({ dealerId }) => dealerId,
  });

  /**
   * Approvals for dealer invoices. Once an invoice is approved, the back office can create it in the accounting
   * service.
   */
  readonly invoiceApprovals = createTable({ pagename: (approval: InvoiceApproval) => approval.pagename });

  /** Approved bills from the provider Sensorise. */
  readonly providerBills: ProviderBill[] = [];

  /** Prices agreed with individual dealers. They override the standard prices. */
  readonly productMappings: ProductMapping[] = [];

  readonly replacements = createTable({ oldImeiNo: (replacement: Replacement) => replacement.oldImeiNo });

  readonly fitmentCertificates = createTable({ imeiNo: (certificate: StoredCertificate) => certificate.imeiNo });

  /** Expense and income categories defined by hauliers, e.g. "Fuel". */
  readonly entryGroups = createTable({
    name: (group: EntryGroup) => group.name,
    companyId: ({ companyId }) => companyId,
  });

  /** Hauliers' expenses and income. */
  readonly entries = createTable({
    id: (entry: Entry) => entry.id,
    companyId: ({ companyId }) => companyId,
    tripName: ({ tripName }) => tripName,
  });

  /** Hauliers' trips. School bus trips are in `school`. */
  readonly trips = createTable({ id: (trip: Trip) => trip.id, companyId: ({ companyId }) => companyId });

  /** Spare parts in hauliers' workshops. */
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
    /** Emit this after changing a vehicle's live record, so that connected clients receive it. */
    vehicleChanged: [vehicle: Vehicle];
    /** Emitted when the vehicles that a company or one of its users can see may have changed. */
    fleetChanged: [companyId: string];
  }>();

  company(id?: string) {
    return this.companies.findBy('id', id);
  }

  vehicle(vin?: string) {
    return this.vehicles.findBy('vin', vin);
  }

  /** Returns all of a company's vehicles, even those it can't see because their device is blocked. */
  fleet(companyId?: string) {
    return this.vehicles.filterBy('companyId', companyId);
  }

  /** Returns the vehicles that are visible to a company, or to one of its users if `userId` is given. */
  visibleFleet(companyId = '', userId = '') {
    const seesWholeFleet = this.seesWholeFleet(companyId, userId);
    return this.fleet(companyId).filter(
      ({ blocked, managerIds }) => !blocked && (seesWholeFleet || managerIds.includes(userId)),
    );
  }

  /** Whether a vehicle is visible to a user of its company. */
  isVisible({ blocked, managerIds, companyId }: Vehicle, userId: string) {
    return !blocked && (managerIds.includes(userId) || this.seesWholeFleet(companyId, userId));
  }

  /** Fleet managers only see the vehicles assigned to them. If they have none, they see the whole fleet. */
  private seesWholeFleet(companyId: string, userId: string) {
    const isFleetManager = this.listFleetManagers(companyId).some(({ id }) => id === userId);
    return !isFleetManager || !this.fleet(companyId).some(({ managerIds }) => managerIds.includes(userId));
  }

  /** Returns `undefined` if the vehicle doesn't exist or its device is blocked. */
  visibleVehicle(vin?: string) {
    const vehicle = this.vehicle(vin);
    return vehicle?.blocked ? undefined : vehicle;
  }

  /**
   * Returns the vehicles that a user can see, based on the user ID alone, since some requests don't include a company
   * ID. If several companies have a user with this ID, we pick the user who logged in last.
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

  /** Finds a SIM card by its first ICCID. */
  sim(iccidNo?: string) {
    return this.sims.findBy('iccidNo', iccidNo);
  }

  dealerByCode(code?: string) {
    return this.dealers.findBy('code', code);
  }

  dealerById(id?: string) {
    return this.dealers.findBy('id', id);
  }

  /** Returns the most likely sender of a request that doesn't say which dealer it's from. */
  findLastLoggedInDealer() {
    return this.dealers.toSorted((a, b) => (b.lastLoginTime ?? 0) - (a.lastLoginTime ?? 0))[0];
  }
}

export interface Company {
  readonly id: string;
  name: string;
  readonly dealerId: string;
  /** The first user counts as the fleet owner, and all others as fleet managers. */
  users: User[];
  /** The phone number that users log in with, in editions that support phone logins. */
  phone?: string;
  /** The company's own address. Users have separate addresses. */
  address: CompanyAddress;
  /** The extra features the company has on top of vehicle tracking. */
  application?: 'fleetManagement' | 'school';
  /** Path of the uploaded logo. */
  logo?: string;
  /** Currency code for a haulier's expenses and income, e.g. "INR". */
  currency?: string;
  /**
   * How many reports the fleet as a whole sends per second, not counting the extra ones from vehicles that are being
   * live-tracked.
   */
  reportsPerSecond: number;
  /** Preferences that override the defaults, by key. */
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
  /** The map type the user has chosen, e.g. "OpenLayer". */
  mapview?: string;
  /** Overrides for `defaultUserDetails`. */
  details?: Partial<UserDetails>;
  /** A fleet manager's menu entries, reports and permissions. If missing, they're the same as the fleet owner's. */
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
  /** The device's inputs and what's connected to them, such as a door sensor. */
  ioDefinitions: IoDefinition[];
  enteredDetails: EnteredDetails;
  /**
   * IDs of the fleet managers this vehicle is assigned to. May also include the fleet owner's ID and the placeholder
   * "NoFleet".
   */
  managerIds: string[];
  operator?: StoredOperator;
  /**
   * When the vehicle's first device was installed. Replaced with the time of the vehicle's first report once that
   * arrives.
   */
  installedAt: string;
  hasNeverReported?: boolean;
  /**
   * When the device was blocked, and by whom. Only set while it's blocked, which also hides the vehicle from its
   * company.
   */
  blocked?: { date: string; by: string };
  /**
   * Returns the vehicle's scheduled stops for the day that starts at `midnight`. Its simulated history is based on
   * them. Only school buses have a timetable.
   */
  timetable?: (midnight: number) => ScheduledStop[];
}

/** A stop in a vehicle's timetable. The first one of the day is where the vehicle is at midnight. */
export interface ScheduledStop {
  crossing: Crossing;
  /** When the vehicle is due at this stop, e.g. "07:15". If empty, it arrives as early as it can. */
  dueTime: string;
}

/** Details that users have entered about a vehicle, stored exactly as the app sent them. */
export interface EnteredDetails {
  mileageInit: string;
  location: string;
  EngineHours: string;
  totalEngineHours: string;
  /** Only set if the app sent something other than a number, e.g. "true". Numbers are stored in the live record. */
  odometer?: string;
}

export interface Device {
  readonly imeiNo: string;
  manufacturer: string;
  model: string;
  readonly iccidNo: string;
  /** The dealer who has the device in stock. Stays set once the device is installed in a vehicle. */
  readonly dealerId: string;
  previousDealerId?: string;
  isRemovedFromInventory?: boolean;
  /**
   * The customer this device is assigned to. Once it's installed, use the vehicle's `companyId` instead, because this
   * one may be missing or out of date.
   */
  readonly companyId?: string;
  /** The vehicle this device is installed in. */
  vin?: string;
  /** The device's serial number, which may be empty. `boxNo` may be empty or the `missingValue`. */
  readonly vltdNo: string;
  readonly boxNo: string;
  /** Number of the delivery that included this device. Starts at "1" for each sales invoice. */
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
  /** Whether the comment belongs to the card's activation (0) or to one of its renewals (1 to 5). */
  stage: number;
}

/** A SIM card with up to three profiles. The first ICCID identifies the card. */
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
  /** Empty until the card is activated or a user enters a date. */
  validUntil: string;
}

export interface Dealer {
  readonly id: string;
  password: string;
  name: string;
  /**
   * Identifies the dealer in many requests, often as `suffix`. A sub-dealer's code usually starts with its parent's,
   * e.g. "121" and "122" below "12".
   */
  readonly code: string;
  /** The dealer's own company. */
  readonly companyId: string;
  /** The dealer directly above this one in the hierarchy. Missing for the manufacturer. */
  readonly parentId?: string;
  lastLoginTime?: number;
}

export interface Payment {
  date: string;
  amount: string;
  /** The number of devices or services that were supplied for this payment. */
  units: string;
  createdBy: string;
  /** The bank's reference number for the transfer. */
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

/** A carton of devices. Each device refers to its box by `boxNo`. */
export interface Box {
  readonly boxNo: string;
  readonly companyId: string;
  previousBoxNo: string;
  packedAt: string;
  packedBy: string;
  /** The sales invoice that includes this box. Missing until the box is sold. */
  readonly invoiceNo?: string;
  /** Number of the delivery that included this box. Starts at "1" for each sales invoice. */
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
  /** The provider of the devices' SIM cards, if known. */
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
 * Activations start a SIM card's term, while renewals, top-ups and extensions prolong it. A certificate is the network
 * operator's proof of how long a device's plan is valid.
 */
export type ServiceKind = 'activation' | 'renewal' | 'topup' | 'extendoneyear' | 'certificate';

export interface ServiceRequest {
  readonly id: string;
  readonly kind: ServiceKind;
  /** The dealer who requested the service, or for whom it was requested. */
  readonly dealerId: string;
  date: string;
  /** How long the service lasts, like "1 Year" or "3 Month". */
  validity: string;
}

/** A service requested for a single device. A request for ten devices has ten of these records. */
export interface DeviceService {
  readonly request: ServiceRequest;
  readonly imeiNo: string;
  /**
   * For renewals, which one it is (1 to 5). For other services, the number of the card's last renewal at the time of
   * the request, or 0 if there hadn't been one.
   */
  stage: number;
  /** Empty while the service is pending. */
  activationDate: string;
  endDate: string;
  status: string;
  createdBy: string;
  readonly invoiceNo?: string;
  /** The approval that includes this service. `invoiceLine` is the service's line on the invoice. */
  approval?: InvoiceApproval;
  invoiceLine?: Partial<SentLine>;
}

/** Records that a device was replaced by another one. */
export interface Replacement {
  readonly oldImeiNo: string;
  readonly imeiNo: string;
  /** The dealer who had the old device when it was replaced. */
  readonly dealerId: string;
  date: string;
  createdBy: string;
}

/** A device's fitment certificate, which states who installed it in which vehicle. */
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
  /** The rest of the certificate form, stored exactly as the app sent it. */
  otherFields: FitmentCertificate;
}

export interface EntryGroup {
  readonly companyId: string;
  /** Unique within the company. */
  readonly name: string;
  transaction: Transaction;
}

/** A haulier's expense or income. Its `group` determines which of the two it is. */
export interface Entry {
  readonly id: string;
  readonly companyId: string;
  /** The vehicle's plate number. Not updated if the vehicle gets a new one later. */
  plateNo: string;
  /** The trip's name, which links the entry to its trip. The trip may have been deleted since. */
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
  /** The trip is open until this has a `time`. */
  end: TripEnd;
}

/** The start or end of a trip, as entered by a user. */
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
  /** The circle's centre and a point on its edge, as "lat,lng|lat,lng". */
  latLng: string;
  shape: string;
  vins: string[];
}

export interface Sms {
  to: string;
  text: string;
  time: string;
}
