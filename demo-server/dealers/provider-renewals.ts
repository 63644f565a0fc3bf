import type { BatchEntry, BatchLine, CardDevice } from '@app/delar-application/provider-renewals/renewal-batch';
import type { Decision, buildRenewalEntry } from '@app/delar-application/provider-renewals/renewal-request';
import type {
  CardHolder,
  SavedCardHolder,
} from '@app/delar-application/provider-renewals/rsu-details/renewal-details.component';
import type { RenewableCard } from '@app/delar-application/provider-renewals/rsu-details/rsu-details.page';
import type { UploadedCard } from '@app/delar-application/provider-renewals/rsu-iccid-details/rsu-iccid-details.page';
import type { RequestedCard } from '@app/delar-application/provider-renewals/rsu-request/rsu-request.page';
import type { RenewalBatch } from '@app/delar-application/provider-renewals/senorise-rsu/senorise-rsu.page';
import { manufacturer } from '../../src/app/services/session/manufacturer.ts';
import type { StringFields, Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { activateService, toEsimDevice, requestService } from '../world/services.ts';
import type { Device, DeviceService, World } from '../world.ts';

/** A renewal that was sent to the provider, which makes a service request (SR) of it. */
interface SentRenewal {
  service: DeviceService;
  batch: Batch;
  srNo: string;
  isCompleted: boolean;
}

/** Renewals that were sent to the provider together. */
interface Batch {
  no: string;
  date: string;
  sentBy: string;
  renewals: SentRenewal[];
}

/** Renews cards with the provider: dealers request it, the back office decides, and sends the cards in batches. */
export function providerRenewals(routes: Routes, world: World) {
  const register = new RenewalRegister(world);
  addSampleRenewals(world, register);
  addBatchRoutes(routes, world, register);
  addCardRoutes(routes, world, register);
  addRequestRoutes(routes, world, register);
  addCardHolderRoutes(routes, world);
  addUploadRoutes(routes, world);
}

/** Keeps what happened to the renewals that dealers requested. */
class RenewalRegister {
  readonly batches: Batch[] = [];
  readonly sentRenewals = new Map<DeviceService, SentRenewal>();
  readonly decisions = new Map<DeviceService, Decision>();
  /** Renewals that the world no longer has, but that the list of requests still shows. */
  readonly rejectedRenewals: DeviceService[] = [];
  private readonly world: World;

  constructor(world: World) {
    this.world = world;
  }

  /** Whether a renewal still has to be sent to the provider. */
  isOpen(service: DeviceService) {
    return !service.activationDate && !this.sentRenewals.has(service);
  }

  findOpenRenewal(imeiNo: string) {
    return listRenewals(this.world, imeiNo).find(service => this.isOpen(service));
  }

  sendBatch(services: DeviceService[], sentBy: string, date = today()) {
    const batch: Batch = { no: String(901 + this.batches.length), date, sentBy, renewals: [] };
    for (const service of services) {
      const srNo = `SR${7001 + this.sentRenewals.size}`;
      const renewal = { service, batch, srNo, isCompleted: !!service.activationDate };
      batch.renewals.push(renewal);
      this.sentRenewals.set(service, renewal);
    }
    this.batches.push(batch);
  }

  decide(service: DeviceService, decision: Decision) {
    this.decisions.set(service, decision);
    if (decision === 'REJECTED') {
      // Otherwise the card would count as waiting for a renewal, and no other could be requested.
      this.world.deviceServices.remove(service);
      this.rejectedRenewals.push(service);
    }
  }
}

/** Sends some renewals to the provider in two batches, and decides on two others. */
function addSampleRenewals(world: World, register: RenewalRegister) {
  const renewals = world.deviceServices.filter(isRenewal);
  const activatedRenewals = renewals.filter(({ activationDate }) => activationDate);
  const openRenewals = renewals.filter(({ activationDate }) => !activationDate);
  for (const services of [activatedRenewals.slice(-6), openRenewals.slice(0, 3)]) {
    register.sendBatch(services, manufacturer.companyId, services.at(-1)!.request.date);
  }
  register.decide(openRenewals.at(-1)!, 'REJECTED');
  register.decide(openRenewals.at(-2)!, 'APPROVED');
}

const isRenewal = ({ request }: DeviceService) => request.kind === 'renewal';
const listRenewals = (world: World, imeiNo?: string) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).filter(isRenewal);

/** Returns the record of a device and its card that all eSIM lists show. */
const findEsimDevice = (world: World, device: Device) => toEsimDevice(world, world.sim(device.iccidNo)!);

/** Whether a renewal can be requested for the card of a device. */
const isRenewable = (world: World, device: Device) => findEsimDevice(world, device).renewalmessage === '';

function addBatchRoutes({ web }: Routes, world: World, register: RenewalRegister) {
  const toBatchLine = (renewal: SentRenewal): BatchLine => ({
    ...toCardDevice(world, renewal.service.imeiNo),
    srno: renewal.srNo,
    srdate: renewal.batch.date,
    srstatus: getStatus(renewal),
  });

  web.get('/sensorise/getSensoriseRSUSummary', () =>
    register.batches
      .map(({ no, date, sentBy, renewals }): RenewalBatch => ({
        rsuid: no,
        rsudate: date,
        noofunits: renewals.length,
        createdby: sentBy,
      }))
      .reverse(),
  );
  web.get('/sensorise/getSensoriseRSU', ({ query }) => {
    const batch = register.batches.find(({ no }) => no === query.rsuid);
    return batch ? batch.renewals.map(toBatchLine) : [];
  });
  web.get('/sensorise/getSensoriseRSUReport', ({ query }) =>
    register.batches.filter(({ date }) => date === query.rsudate).flatMap(({ renewals }) => renewals.map(toBatchLine)),
  );

  web.post<BatchEntry[]>('/sensorise/saveSensoriseRSU', ({ query, body }) =>
    sendCards(world, register, body, query.createdby),
  );
  // Despite its path, this request sends cards too.
  web.post<BatchEntry[]>('/sensorise/getSensoriseRSU', ({ query, body }) =>
    sendCards(world, register, body, query.updatedby),
  );

  /** Asks the provider for the status of all renewals. In the demo, the provider has completed them by then. */
  web.get('/sensorise/getSensoriseRSURefresh', () => {
    for (const renewal of register.sentRenewals.values()) {
      const wasDeleted = !world.deviceServices.includes(renewal.service);
      if (wasDeleted) continue;
      if (!renewal.service.activationDate) activateService(world, renewal.service);
      renewal.isCompleted = true;
    }
    return { Message: 'SR Status Updated Successfully' };
  });
}

/** Sends cards to the provider for renewal. A renewal is requested first for cards that have no open request. */
function sendCards(world: World, register: RenewalRegister, cards: BatchEntry[], sentBy: string) {
  if (!cards.length) return { Message: 'Invalid ICCID Number' };
  const entries = cards.map(({ iccid }) => {
    const device = world.devices.findBy('iccidNo', iccid);
    return { iccid, device, openRenewal: device && register.findOpenRenewal(device.imeiNo) };
  });
  const invalidEntry = entries.find(
    ({ device, openRenewal }) => !device || (!openRenewal && !isRenewable(world, device)),
  );
  if (invalidEntry) return { Message: `Invalid ICCID Number ${invalidEntry.iccid}`.trim() };

  const renewals = entries.map(({ device, openRenewal }) => {
    if (openRenewal) return openRenewal;
    const { dealerId, imeiNo } = device!;
    const [renewal] = requestService(world, { kind: 'renewal', dealerId, validity: '1 Year' }, [imeiNo]);
    return renewal;
  });
  register.sendBatch([...new Set(renewals)], sentBy);
  return { Message: 'Renewal Saved Successfully' };
}

function toCardDevice(world: World, imeiNo: string): CardDevice {
  // The device may have been deleted since its renewal.
  const device = world.device(imeiNo);
  const sim = world.sim(device?.iccidNo);
  return {
    vltd: device?.vltdNo ?? '',
    iccidno1: device?.iccidNo ?? '',
    sim1: sim?.simNo1 ?? '',
    sim2: sim?.simNo2 ?? '',
    imei: device?.imeiNo ?? '',
    dealerid: device?.dealerId ?? '',
  };
}

/** Adds the lists of cards whose term ends soon or has ended, and of their earlier renewals. */
function addCardRoutes({ web }: Routes, world: World, register: RenewalRegister) {
  web.get('/sensorise/getSensoriseRSUStatus', () =>
    world.devices.flatMap(device => {
      // Cards without a colour neither end soon nor wait for a service.
      const { rowcolor } = findEsimDevice(world, device);
      const canBeSent = isRenewable(world, device) || register.findOpenRenewal(device.imeiNo);
      if (!rowcolor || device.replacedBy || !canBeSent) return [];
      return { ...toCardDevice(world, device.imeiNo), rowcolor };
    }),
  );
  web.get('/sensorise/getSensoriseRSUHistory', ({ query }) =>
    listRenewals(world, world.devices.findBy('iccidNo', query.iccidno)?.imeiNo)
      .filter(service => !register.isOpen(service))
      .map(({ imeiNo }) => toCardDevice(world, imeiNo)),
  );

  web.get('/sensorise/getSensoriseRenewalICCID', ({ query }) => listRenewableCards(world, query.dealer));
  web.get('/sensorise/getSensoriseSearchRenewalICCID', ({ query }) =>
    listRenewableCards(world, query.dealer).filter(card => matchesSearch(card, query)),
  );

  web.get('/sensorise/getSensoriseICCIDStatus', ({ query }) => {
    const sim = world.sim(query.iccidno);
    if (!sim) return {};
    const { imei, cardstatus, cardactivationdate, cardenddate } = toEsimDevice(world, sim);
    const lastSentRenewal = listRenewals(world, imei).findLast(service => register.sentRenewals.has(service));
    return {
      message: 'success',
      iccidNo: sim.iccidNo,
      imei,
      cardStatus: cardstatus || 'Not activated',
      activationDate: cardactivationdate,
      endDate: cardenddate,
      lastServiceRequest: lastSentRenewal && register.sentRenewals.get(lastSentRenewal)!.srNo,
    };
  });
}

/** Returns the renewable cards that end within two months or have ended: of one dealer, or of all for the back office. */
function listRenewableCards(world: World, dealerId?: string) {
  const isForAllDealers = !dealerId || dealerId === manufacturer.userId;
  const devices = isForAllDealers ? [...world.devices] : world.devices.filterBy('dealerId', dealerId);
  // Renewable cards are coloured if they end soon or have ended.
  const endsSoon = (device: Device) => findEsimDevice(world, device).rowcolor !== null;
  return devices
    .filter(device => isRenewable(world, device) && endsSoon(device))
    .map((device): RenewableCard => {
      const sim = world.sim(device.iccidNo)!;
      return {
        srno: device.dealerId,
        srdate: listRenewals(world, device.imeiNo).at(-1)?.request.date ?? '',
        iccidno: device.iccidNo,
        imei: device.imeiNo,
        sim1: sim.simNo1,
        sim2: sim.simNo2,
      };
    });
}

const matchesSearch = (card: { iccidno: string; imei: string }, { iccid, imei }: StringFields) =>
  card.iccidno.includes(iccid) && card.imei.includes(imei);

type RenewalEntry = ReturnType<typeof buildRenewalEntry>;

/** Adds the routes for the renewals that dealers request and the back office approves or rejects. */
function addRequestRoutes({ web }: Routes, world: World, register: RenewalRegister) {
  const listRequestedCards = () =>
    [...register.rejectedRenewals, ...world.deviceServices.filter(isRenewal)]
      .filter(service => {
        const wasDecidedOrSent = register.decisions.has(service) || register.sentRenewals.has(service);
        return wasDecidedOrSent || !service.activationDate;
      })
      .map(service => toRequestedCard(world, register, service))
      .reverse();

  web.get('/sensorise/getRsuRequest', () => [...new Set(listRequestedCards().map(({ rsurequestid }) => rsurequestid))]);
  web.get('/sensorise/getSensoriseRSURequest', listRequestedCards);
  web.get('/sensorise/getSensoriseSearchRSURequest', ({ query }) =>
    listRequestedCards()
      .filter(card => matchesSearch(card, query))
      .filter(({ distributor }) => !query.dealer || distributor === query.dealer)
      .filter(({ rsurequestid }) => !query.rsurequestid || rsurequestid === query.rsurequestid),
  );

  web.post<RenewalEntry[]>('/sensorise/saveSensoriseRSURequest', ({ query, body }) => {
    // Dealers send new requests without a status. The back office sends its decision on them as the status.
    const isSaved = query.rsustatus
      ? decideOnRenewals(world, register, body, query.rsustatus as Decision)
      : requestRenewals(world, body, query.dealer);
    return { message: isSaved ? 'RSU Request Saved Successfully' : 'RSU Request Not Saved' };
  });
}

/** Returns whether all cards could be renewed. Otherwise nothing is requested. */
function requestRenewals(world: World, entries: RenewalEntry[], dealerId: string) {
  const imeis = entries.map(({ imei }) => imei);
  const areRenewable = imeis.every(imei => {
    const device = world.device(imei);
    return device && isRenewable(world, device);
  });
  if (!imeis.length || !areRenewable) return false;
  requestService(world, { kind: 'renewal', dealerId, validity: '1 Year' }, imeis);
  return true;
}

/** Returns whether all renewals were still open. Otherwise nothing is decided. */
function decideOnRenewals(world: World, register: RenewalRegister, entries: RenewalEntry[], decision: Decision) {
  const renewals = entries.map(({ rsurequestid, imei }) =>
    world.deviceServices
      .filterBy('requestId', rsurequestid)
      .find(service => service.imeiNo === imei && register.isOpen(service)),
  );
  if (!renewals.length || renewals.includes(undefined)) return false;
  for (const renewal of renewals) register.decide(renewal!, decision);
  return true;
}

const getStatus = ({ isCompleted }: SentRenewal) => (isCompleted ? 'Completed' : 'Open');

function toRequestedCard(world: World, register: RenewalRegister, service: DeviceService): RequestedCard {
  const { vltd, iccidno1, imei } = toCardDevice(world, service.imeiNo);
  const sentRenewal = register.sentRenewals.get(service);
  return {
    rsurequestid: service.request.id,
    rsurequestdate: service.request.date,
    rsustatus: register.decisions.get(service) ?? '',
    iccidno: iccidno1,
    imei,
    distributor: service.request.dealerId,
    srno: sentRenewal?.srNo ?? '',
    srdate: sentRenewal?.batch.date ?? '',
    srstatus: sentRenewal ? getStatus(sentRenewal) : '',
    vltdsno: vltd,
    carequestdate: null,
    createdby: service.createdBy,
  };
}

/** Adds the routes for the customers in whose vehicles the cards are, with the proofs of their identity and address. */
function addCardHolderRoutes({ web }: Routes, world: World) {
  const holders = new Map<string, CardHolder>();
  const [sampleCard] = listRenewableCards(world, 'north');
  if (sampleCard) {
    holders.set(sampleCard.iccidno, {
      iccidno: sampleCard.iccidno,
      imeino: sampleCard.imei,
      srno: 'SR6120',
      engineno: 'EN4471203',
      chassisno: 'CH8845120',
      registerno: 'KA01TX7790',
      customername: 'Asha Rao',
      customerphoneno: '9000000321',
      customeraddress: '4 Mill Road, Tulsihalli',
      proofofaddress: 'Electricity bill',
      addressdocumentno: 'EB-77120',
      proofofidentity: 'Passport',
      identitydocumentno: 'P8812044',
    });
  }

  web.get('/sensorise/getDocument', () => ['Passport', 'Driving licence', 'Electricity bill', 'Rental agreement']);
  // This response is JSON, but sent as text.
  web.get('/sensorise/getSensoriseICCIDDetail', ({ query }) => {
    const holder = holders.get(query.iccid);
    return holder ? JSON.stringify(holder) : '';
  });
  web.post<SavedCardHolder>('/sensorise/SensoriseICCIDDetailSave', ({ body: { iccid: iccidno, ...holder } }) => {
    if (!world.sim(iccidno)) return { message: 'Invalid ICCID Number' };
    holders.set(iccidno, { ...holder, iccidno });
    return { message: 'ICCID Detail Saved Successfully' };
  });
}

/** Adds the routes for the cards that the back office uploads in a spreadsheet. */
function addUploadRoutes({ web }: Routes, world: World) {
  const uploadedCards = listRenewableCards(world)
    .slice(0, 2)
    .map(({ iccidno, imei }): UploadedCard => ({ iccidno, imeino: imei }));

  web.get('/sensorise/getSensoriseRSUICCID', () => ({ icciddetail: uploadedCards }));
  web.post<UploadedCard[]>('/sensorise/saveSensoriseRSUICCID', ({ body }) => {
    const invalidCard = body.find(({ iccidno, imeino }) => world.device(imeino)?.iccidNo !== iccidno);
    if (invalidCard) return { message: `Invalid ICCID Number ${invalidCard.iccidno}` };
    uploadedCards.unshift(...body.map(({ iccidno, imeino }) => ({ iccidno, imeino })));
    return { message: 'Sensorise RSU ICCID Saved Successfully' };
  });
}
