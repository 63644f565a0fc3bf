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
import { jsonAsPlainText, type StringFields, type Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { activateService, findEsimDevice, toEsimDevice, requestService } from '../world/services.ts';
import type { Device, DeviceService, World } from '../world.ts';

/** A renewal that was sent to the provider, which creates a service request (SR) for it. */
interface SentRenewal {
  service: DeviceService;
  batch: Batch;
  srNo: string;
  isCompleted: boolean;
}

/** Renewals that were sent to the provider together. */
interface Batch {
  batchNo: string;
  date: string;
  sentBy: string;
  renewals: SentRenewal[];
}

/**
 * Adds the routes for renewing SIM cards with the provider. Dealers request renewals, and the back office approves or
 * rejects them and sends the cards to the provider in batches.
 */
export function providerRenewals(routes: Routes, world: World) {
  const records = new RenewalRecords(world);
  addSampleRenewals(world, records);
  addBatchRoutes(routes, world, records);
  addCardRoutes(routes, world, records);
  addRequestRoutes(routes, world, records);
  addCardHolderRoutes(routes, world);
  addUploadRoutes(routes, world);
}

/** Keeps track of requested renewals: what the back office decided, and what was sent to the provider. */
class RenewalRecords {
  readonly batches: Batch[] = [];
  readonly sentRenewals = new Map<DeviceService, SentRenewal>();
  readonly backOfficeDecisions = new Map<DeviceService, Decision>();
  /** Rejected renewals are removed from the world, but the list of requests still shows them. */
  readonly rejectedRenewals: DeviceService[] = [];
  private readonly world: World;

  constructor(world: World) {
    this.world = world;
  }

  /** Whether a renewal still has to be sent to the provider. */
  isUnsent(service: DeviceService) {
    return !service.activationDate && !this.sentRenewals.has(service);
  }

  findUnsentRenewal(imeiNo: string) {
    return listRenewals(this.world, imeiNo).find(service => this.isUnsent(service));
  }

  sendBatch(services: DeviceService[], sentBy: string, date = today()) {
    const batch: Batch = { batchNo: String(901 + this.batches.length), date, sentBy, renewals: [] };
    for (const service of services) {
      const srNo = `SR${7001 + this.sentRenewals.size}`;
      const renewal = { service, batch, srNo, isCompleted: !!service.activationDate };
      batch.renewals.push(renewal);
      this.sentRenewals.set(service, renewal);
    }
    this.batches.push(batch);
  }

  saveDecision(service: DeviceService, decision: Decision) {
    this.backOfficeDecisions.set(service, decision);
    if (decision === 'REJECTED') {
      // A pending renewal blocks new requests for the same card, so remove the rejected one from the world.
      this.world.deviceServices.remove(service);
      this.rejectedRenewals.push(service);
    }
  }
}

/**
 * Adds sample data: two batches of renewals that were sent to the provider, plus one rejected and one approved renewal.
 */
function addSampleRenewals(world: World, records: RenewalRecords) {
  const renewals = world.deviceServices.filter(isRenewal);
  const activatedRenewals = renewals.filter(({ activationDate }) => activationDate);
  const pendingRenewals = renewals.filter(({ activationDate }) => !activationDate);
  for (const services of [activatedRenewals.slice(-6), pendingRenewals.slice(0, 3)]) {
    records.sendBatch(services, manufacturer.companyId, services.at(-1)!.request.date);
  }
  records.saveDecision(pendingRenewals.at(-1)!, 'REJECTED');
  records.saveDecision(pendingRenewals.at(-2)!, 'APPROVED');
}

const isRenewal = ({ request }: DeviceService) => request.kind === 'renewal';
const listRenewals = (world: World, imeiNo?: string) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).filter(isRenewal);

/** Whether a renewal can be requested for the device's card. */
const isRenewable = (world: World, device: Device) => findEsimDevice(world, device).renewalmessage === '';

function addBatchRoutes({ web }: Routes, world: World, records: RenewalRecords) {
  const toBatchLine = (renewal: SentRenewal): BatchLine => ({
    ...findCardAndDevice(world, renewal.service.imeiNo),
    srno: renewal.srNo,
    srdate: renewal.batch.date,
    srstatus: getSrStatus(renewal),
  });

  web.get('/sensorise/getSensoriseRSUSummary', () =>
    records.batches
      .map(({ batchNo, date, sentBy, renewals }): RenewalBatch => ({
        rsuid: batchNo,
        rsudate: date,
        noofunits: renewals.length,
        createdby: sentBy,
      }))
      .reverse(),
  );
  web.get('/sensorise/getSensoriseRSU', ({ query }) => {
    const batch = records.batches.find(({ batchNo }) => batchNo === query.rsuid);
    return batch ? batch.renewals.map(toBatchLine) : [];
  });
  web.get('/sensorise/getSensoriseRSUReport', ({ query }) =>
    records.batches.filter(({ date }) => date === query.rsudate).flatMap(({ renewals }) => renewals.map(toBatchLine)),
  );

  web.post<BatchEntry[]>('/sensorise/saveSensoriseRSU', ({ query, body }) =>
    sendRenewals(world, records, body, query.createdby),
  );
  // Despite its path, this request sends renewals too.
  web.post<BatchEntry[]>('/sensorise/getSensoriseRSU', ({ query, body }) =>
    sendRenewals(world, records, body, query.updatedby),
  );

  /**
   * Updates the status of all renewals that were sent to the provider. The demo simply marks them as completed, except
   * for those that have since been deleted.
   */
  web.get('/sensorise/getSensoriseRSURefresh', () => {
    for (const renewal of records.sentRenewals.values()) {
      const wasDeleted = !world.deviceServices.includes(renewal.service);
      if (wasDeleted) continue;
      if (!renewal.service.activationDate) activateService(world, renewal.service);
      renewal.isCompleted = true;
    }
    return { Message: 'SR Status Updated Successfully' };
  });
}

/** Sends the cards' renewals to the provider, requesting any that haven't been requested yet. */
function sendRenewals(world: World, records: RenewalRecords, cards: BatchEntry[], sentBy: string) {
  if (!cards.length) return { Message: 'Invalid ICCID Number' };
  const findDevice = ({ iccid }: BatchEntry) => world.devices.findBy('iccidNo', iccid);
  const canBeSent = (card: BatchEntry) => {
    const device = findDevice(card);
    return device && (records.findUnsentRenewal(device.imeiNo) || isRenewable(world, device));
  };
  const invalidCard = cards.find(card => !canBeSent(card));
  if (invalidCard) return { Message: `Invalid ICCID Number ${invalidCard.iccid}`.trim() };

  // Use a set, because the same card may be listed twice.
  const devices = new Set(cards.map(card => findDevice(card)!));
  const renewals = [...devices].map(({ dealerId, imeiNo }) => {
    const requestRenewal = () => requestService(world, { kind: 'renewal', dealerId, validity: '1 Year' }, [imeiNo])[0];
    return records.findUnsentRenewal(imeiNo) ?? requestRenewal();
  });
  records.sendBatch(renewals, sentBy);
  return { Message: 'Renewal Saved Successfully' };
}

function findCardAndDevice(world: World, imeiNo: string): CardDevice {
  // The device may have been deleted since its renewal was requested.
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

/** Adds the routes for listing the cards to renew, and for looking up a card's past renewals and its status. */
function addCardRoutes({ web }: Routes, world: World, records: RenewalRecords) {
  web.get('/sensorise/getSensoriseRSUStatus', () =>
    world.devices
      .filter(device => !device.replacedBy)
      .filter(device => isRenewable(world, device) || records.findUnsentRenewal(device.imeiNo))
      .map(device => ({
        ...findCardAndDevice(world, device.imeiNo),
        rowcolor: findEsimDevice(world, device).rowcolor,
      }))
      // Cards without a row colour aren't due for renewal yet and have no pending service.
      .filter(({ rowcolor }) => rowcolor),
  );
  web.get('/sensorise/getSensoriseRSUHistory', ({ query }) =>
    listRenewals(world, world.devices.findBy('iccidNo', query.iccidno)?.imeiNo)
      .filter(service => !records.isUnsent(service))
      .map(({ imeiNo }) => findCardAndDevice(world, imeiNo)),
  );

  web.get('/sensorise/getSensoriseRenewalICCID', ({ query }) => listRenewableCards(world, query.dealer));
  web.get('/sensorise/getSensoriseSearchRenewalICCID', ({ query }) =>
    listRenewableCards(world, query.dealer).filter(card => matchesSearch(card, query)),
  );

  web.get('/sensorise/getSensoriseICCIDStatus', ({ query }) => {
    const sim = world.sim(query.iccidno);
    if (!sim) return {};
    const { imei, cardstatus, cardactivationdate, cardenddate } = toEsimDevice(world, sim);
    const lastSentRenewal = listRenewals(world, imei).findLast(service => records.sentRenewals.has(service));
    return {
      message: 'success',
      iccidNo: sim.iccidNo,
      imei,
      cardStatus: cardstatus || 'Not activated',
      activationDate: cardactivationdate,
      endDate: cardenddate,
      lastServiceRequest: lastSentRenewal && records.sentRenewals.get(lastSentRenewal)!.srNo,
    };
  });
}

/**
 * Lists a dealer's renewable cards that have expired or will expire within two months. The back office gets the cards
 * of all dealers.
 */
function listRenewableCards(world: World, dealerId?: string) {
  const isForAllDealers = !dealerId || dealerId === manufacturer.userId;
  const devices = isForAllDealers ? [...world.devices] : world.devices.filterBy('dealerId', dealerId);
  // Renewable cards only have a row colour if they have expired or will expire soon.
  const endsSoon = (device: Device) => findEsimDevice(world, device).rowcolor !== null;
  return devices
    .filter(device => isRenewable(world, device) && endsSoon(device))
    .map((device): RenewableCard => {
      const sim = world.sim(device.iccidNo)!;
      return {
        // Despite its name, this field contains the dealer.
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

/** Adds the routes for requesting renewals, and for approving or rejecting them. */
function addRequestRoutes({ web }: Routes, world: World, records: RenewalRecords) {
  const listRequestedCards = () =>
    [...records.rejectedRenewals, ...world.deviceServices.filter(isRenewal)]
      .filter(service => {
        const wasDecidedOrSent = records.backOfficeDecisions.has(service) || records.sentRenewals.has(service);
        const wasRecordedElsewhere = service.activationDate && !wasDecidedOrSent;
        return !wasRecordedElsewhere;
      })
      .map(service => toRequestedCard(world, records, service))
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
    // Dealers send new requests without a status. If there is one, it's the back office's decision.
    const isDecision = !!query.rsustatus;
    const isSaved = isDecision
      ? decideOnRenewals(world, records, body, query.rsustatus as Decision)
      : requestRenewals(world, body, query.dealer);
    return { message: isSaved ? 'RSU Request Saved Successfully' : 'RSU Request Not Saved' };
  });
}

/**
 * Requests a renewal for each card, or for none of them if any can't be renewed. Returns whether the renewals were
 * requested.
 */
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

/**
 * Saves the decision on all of the renewals, or on none of them if any has already been sent to the provider, completed
 * or rejected. Returns whether the decision was saved.
 */
function decideOnRenewals(world: World, records: RenewalRecords, entries: RenewalEntry[], decision: Decision) {
  const findUnsentRenewal = ({ rsurequestid, imei }: RenewalEntry) =>
    world.deviceServices
      .filterBy('requestId', rsurequestid)
      .find(service => service.imeiNo === imei && records.isUnsent(service));
  if (!entries.length || !entries.every(findUnsentRenewal)) return false;
  const renewals = entries.map(entry => findUnsentRenewal(entry)!);
  for (const renewal of renewals) records.saveDecision(renewal, decision);
  return true;
}

const getSrStatus = ({ isCompleted }: SentRenewal) => (isCompleted ? 'Completed' : 'Open');

function toRequestedCard(world: World, records: RenewalRecords, service: DeviceService): RequestedCard {
  const { vltd, iccidno1, imei } = findCardAndDevice(world, service.imeiNo);
  const sentRenewal = records.sentRenewals.get(service);
  return {
    rsurequestid: service.request.id,
    rsurequestdate: service.request.date,
    rsustatus: records.backOfficeDecisions.get(service) ?? '',
    iccidno: iccidno1,
    imei,
    distributor: service.request.dealerId,
    srno: sentRenewal?.srNo ?? '',
    srdate: sentRenewal?.batch.date ?? '',
    srstatus: sentRenewal ? getSrStatus(sentRenewal) : '',
    vltdsno: vltd,
    carequestdate: null,
    createdby: service.createdBy,
  };
}

/** Adds the routes for card holders: the customers who use the cards, with their proof of identity and address. */
function addCardHolderRoutes({ web }: Routes, world: World) {
  const cardHoldersByIccid = new Map<string, CardHolder>();
  const dealerWithSamples = 'north';
  const [sampleCard] = listRenewableCards(world, dealerWithSamples);
  if (sampleCard) {
    cardHoldersByIccid.set(sampleCard.iccidno, {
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
  web.get('/sensorise/getSensoriseICCIDDetail', ({ query }) => {
    const cardHolder = cardHoldersByIccid.get(query.iccid);
    return cardHolder ? jsonAsPlainText(cardHolder) : '';
  });
  web.post<SavedCardHolder>('/sensorise/SensoriseICCIDDetailSave', ({ body: { iccid: iccidno, ...cardHolder } }) => {
    if (!world.sim(iccidno)) return { message: 'Invalid ICCID Number' };
    cardHoldersByIccid.set(iccidno, { ...cardHolder, iccidno });
    return { message: 'ICCID Detail Saved Successfully' };
  });
}

/** Adds the routes for uploading a spreadsheet of cards to renew, and for listing the uploaded cards. */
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
