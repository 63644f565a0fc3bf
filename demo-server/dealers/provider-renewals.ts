import type { BatchEntry, BatchLine, CardDevice } from '@app/delar-application/provider-renewals/renewal-batch';
import type { Decision, renewalEntry } from '@app/delar-application/provider-renewals/renewal-request';
import type {
  CardHolder,
  SavedCardHolder,
} from '@app/delar-application/provider-renewals/rsu-details/renewal-details.component';
import type { RenewableCard } from '@app/delar-application/provider-renewals/rsu-details/rsu-details.page';
import type { UploadedCard } from '@app/delar-application/provider-renewals/rsu-iccid-details/rsu-iccid-details.page';
import type { RequestedCard } from '@app/delar-application/provider-renewals/rsu-request/rsu-request.page';
import type { RenewalBatch } from '@app/delar-application/provider-renewals/senorise-rsu/senorise-rsu.page';
import { maker } from '../../src/app/services/session/maker.ts';
import type { StringFields, Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { activateService, toEsimDevice, requestService } from '../world/services.ts';
import type { Device, DeviceService, World } from '../world.ts';

/** A renewal that was sent to the provider, and its service request there. */
interface SentRenewal {
  service: DeviceService;
  batch: Batch;
  srNo: string;
  isDone: boolean;
}

interface Batch {
  no: string;
  date: string;
  by: string;
  lines: SentRenewal[];
}

/** The renewal of cards by the provider, from a dealer's request to the new end of the card. */
export function providerRenewals({ web }: Routes, world: World) {
  const batches: Batch[] = [];
  const sent = new Map<DeviceService, SentRenewal>();
  const decisions = new Map<DeviceService, Decision>();
  /** They stay in the list, though no card waits for them any more. */
  const rejected: DeviceService[] = [];

  const cardIn = (device?: Device) => device && toEsimDevice(world, world.sim(device.iccidNo)!);
  const deviceOf = ({ imeiNo }: DeviceService) => world.device(imeiNo);
  const renewalsOf = (imeiNo?: string) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).filter(({ request: { kind } }) => kind === 'renewal');
  const isOpen = (service: DeviceService) => !service.activationDate && !sent.has(service);
  const row = (device?: Device): CardDevice => ({
    vltd: device?.vltdNo ?? '',
    iccidno1: device?.iccidNo ?? '',
    sim1: world.sim(device?.iccidNo)?.simNo1 ?? '',
    sim2: world.sim(device?.iccidNo)?.simNo2 ?? '',
    imei: device?.imeiNo ?? '',
    dealerid: device?.dealerId ?? '',
  });
  const line = (renewal: SentRenewal): BatchLine => ({
    ...row(deviceOf(renewal.service)),
    srno: renewal.srNo,
    srdate: renewal.batch.date,
    srstatus: renewal.isDone ? 'Completed' : 'Open',
  });

  const addBatch = (services: DeviceService[], by: string, date = today()) => {
    const batch: Batch = { no: String(901 + batches.length), date, by, lines: [] };
    for (const service of services) {
      const renewal = { service, batch, srNo: `SR${7001 + sent.size}`, isDone: !!service.activationDate };
      batch.lines.push(renewal);
      sent.set(service, renewal);
    }
    batches.push(batch);
  };
  const renewals = world.deviceServices.filter(({ request: { kind } }) => kind === 'renewal');
  for (const services of [renewals.filter(({ activationDate }) => activationDate).slice(-6), renewals.filter(isOpen).slice(0, 3)])
    addBatch(services, maker.companyId, services.at(-1)!.request.date);
  const decide = (service: DeviceService, decision: Decision) => {
    decisions.set(service, decision);
    if (decision !== 'REJECTED') return;
    rejected.push(service);
    world.deviceServices.remove(service);
  };
  const waiting = renewals.filter(isOpen);
  decide(waiting.at(-1)!, 'REJECTED');
  decide(waiting.at(-2)!, 'APPROVED');

  /** A card that nobody has asked for is asked for now. */
  const renew = (cards: BatchEntry[], by: string) => {
    const found = cards.map(({ iccid }) => {
      const device = world.devices.findBy('iccidNo', iccid);
      const waiting = renewalsOf(device?.imeiNo).find(isOpen);
      return { iccid, device: device!, waiting, canRenew: waiting || cardIn(device)?.renewalmessage === '' };
    });
    const wrong = found.find(({ canRenew }) => !canRenew);
    if (wrong || !found.length) return { Message: `Invalid ICCID Number ${wrong?.iccid ?? ''}`.trim() };
    const services = found.map(
      ({ device, waiting }) =>
        waiting ??
        requestService(world, { kind: 'renewal', dealerId: device.dealerId, validity: '1 Year' }, [device.imeiNo])[0],
    );
    addBatch([...new Set(services)], by);
    return { Message: 'Renewal Saved Successfully' };
  };

  web.get('/sensorise/getSensoriseRSUSummary', () =>
    batches
      .map(({ no, date, by, lines }): RenewalBatch => ({
        rsuid: no,
        rsudate: date,
        noofunits: lines.length,
        createdby: by,
      }))
      .reverse(),
  );
  web.post<BatchEntry[]>('/sensorise/saveSensoriseRSU', ({ query, body }) => renew(body, query.createdby));
  web.post<BatchEntry[]>('/sensorise/getSensoriseRSU', ({ query, body }) => renew(body, query.updatedby));
  web.get('/sensorise/getSensoriseRSU', ({ query }) =>
    (batches.find(({ no }) => no === query.rsuid)?.lines ?? []).map(line),
  );
  web.get('/sensorise/getSensoriseRSUReport', ({ query }) =>
    batches.filter(({ date }) => date === query.rsudate).flatMap(({ lines }) => lines.map(line)),
  );
  /** By now the provider has done what it was asked for. */
  web.get('/sensorise/getSensoriseRSURefresh', () => {
    for (const renewal of sent.values()) {
      if (!world.deviceServices.includes(renewal.service)) continue;
      if (!renewal.service.activationDate) activateService(world, renewal.service);
      renewal.isDone = true;
    }
    return { Message: 'SR Status Updated Successfully' };
  });

  web.get('/sensorise/getSensoriseRSUStatus', () =>
    world.devices.flatMap(device => {
      const card = cardIn(device)!;
      const canRenew =
        !device.replacedBy && card.rowcolor && (!card.renewalmessage || renewalsOf(device.imeiNo).some(isOpen));
      return canRenew ? { ...row(device), rowcolor: card.rowcolor } : [];
    }),
  );
  web.get('/sensorise/getSensoriseRSUHistory', ({ query }) =>
    renewalsOf(world.devices.findBy('iccidNo', query.iccidno)?.imeiNo)
      .filter(service => service.activationDate || sent.has(service))
      .map((service): CardDevice => row(deviceOf(service))),
  );

  /** Those that end within two months, or have ended. */
  const renewable = (dealerId?: string) =>
    (dealerId && dealerId !== maker.userId ? world.devices.filterBy('dealerId', dealerId) : world.devices.slice())
      .filter(device => {
        const card = cardIn(device)!;
        return card.rowcolor && card.renewalmessage === '';
      })
      .map((device): RenewableCard => ({
        srno: device.dealerId,
        srdate: renewalsOf(device.imeiNo).at(-1)?.request.date ?? '',
        iccidno: device.iccidNo,
        imei: device.imeiNo,
        sim1: world.sim(device.iccidNo)!.simNo1,
        sim2: world.sim(device.iccidNo)!.simNo2,
      }));
  const matches =
    ({ iccid, imei }: StringFields) =>
    (card: { iccidno: string; imei: string }) =>
      card.iccidno.includes(iccid) && card.imei.includes(imei);
  web.get('/sensorise/getSensoriseRenewalICCID', ({ query }) => renewable(query.dealer));
  web.get('/sensorise/getSensoriseSearchRenewalICCID', ({ query }) => renewable(query.dealer).filter(matches(query)));

  const requested = () =>
    [...rejected, ...world.deviceServices.filter(service => service.request.kind === 'renewal')]
      .filter(service => decisions.has(service) || sent.has(service) || !service.activationDate)
      .map((service): RequestedCard => {
        const { vltd, iccidno1, imei } = row(deviceOf(service));
        const renewal = sent.get(service);
        const { srno, srdate, srstatus } = renewal ? line(renewal) : { srno: '', srdate: '', srstatus: '' };
        return {
          rsurequestid: service.request.id,
          rsurequestdate: service.request.date,
          rsustatus: decisions.get(service) ?? '',
          iccidno: iccidno1,
          imei,
          distributor: service.request.dealerId,
          srno,
          srdate,
          srstatus,
          vltdsno: vltd,
          carequestdate: null,
          createdby: service.createdBy,
        };
      })
      .reverse();
  web.get('/sensorise/getRsuRequest', () => [...new Set(requested().map(({ rsurequestid }) => rsurequestid))]);
  web.get('/sensorise/getSensoriseRSURequest', requested);
  web.get('/sensorise/getSensoriseSearchRSURequest', ({ query }) =>
    requested()
      .filter(matches(query))
      .filter(({ distributor }) => !query.dealer || distributor === query.dealer)
      .filter(({ rsurequestid }) => !query.rsurequestid || rsurequestid === query.rsurequestid),
  );

  web.post<ReturnType<typeof renewalEntry>[]>('/sensorise/saveSensoriseRSURequest', ({ query, body }) => {
    const refusal = { message: 'RSU Request Not Saved' };
    if (!body.length) return refusal;
    if (!query.rsustatus) {
      const devices = body.map(({ imei }) => world.device(imei));
      if (devices.some(device => cardIn(device)?.renewalmessage !== '')) return refusal;
      const imeis = body.map(({ imei }) => imei);
      requestService(world, { kind: 'renewal', dealerId: query.dealer, validity: '1 Year' }, imeis);
      return { message: 'RSU Request Saved Successfully' };
    }
    const services = body.map(({ rsurequestid, imei }) =>
      world.deviceServices.filterBy('requestId', rsurequestid).find(service => service.imeiNo === imei && isOpen(service)),
    );
    if (services.some(service => !service)) return refusal;
    for (const service of services) decide(service!, query.rsustatus as Decision);
    return { message: 'RSU Request Saved Successfully' };
  });

  const holders = new Map<string, CardHolder>();
  const [known] = renewable('north');
  if (known)
    holders.set(known.iccidno, {
      iccidno: known.iccidno,
      imeino: known.imei,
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
  web.get('/sensorise/getDocument', () => ['Passport', 'Driving licence', 'Electricity bill', 'Rental agreement']);
  web.get('/sensorise/getSensoriseICCIDDetail', ({ query }) => {
    const holder = holders.get(query.iccid);
    return holder ? JSON.stringify(holder) : '';
  });
  web.post<SavedCardHolder>('/sensorise/SensoriseICCIDDetailSave', ({ body: { iccid: iccidno, ...holder } }) => {
    if (!world.sim(iccidno)) return { message: 'Invalid ICCID Number' };
    holders.set(iccidno, { ...holder, iccidno });
    return { message: 'ICCID Detail Saved Successfully' };
  });

  const uploaded = renewable().slice(0, 2);
  const cards = uploaded.map(({ iccidno, imei: imeino }): UploadedCard => ({ iccidno, imeino }));
  web.get('/sensorise/getSensoriseRSUICCID', () => ({ icciddetail: cards }));
  web.post<UploadedCard[]>('/sensorise/saveSensoriseRSUICCID', ({ body }) => {
    const wrong = body.find(({ iccidno, imeino }) => world.device(imeino)?.iccidNo !== iccidno);
    if (wrong) return { message: `Invalid ICCID Number ${wrong.iccidno}` };
    cards.unshift(...body.map(({ iccidno, imeino }) => ({ iccidno, imeino })));
    return { message: 'Sensorise RSU ICCID Saved Successfully' };
  });

  web.get('/sensorise/getSensoriseICCIDStatus', ({ query }) => {
    const sim = world.sim(query.iccidno);
    if (!sim) return {};
    const { imei, cardstatus, cardactivationdate, cardenddate } = toEsimDevice(world, sim);
    const last = renewalsOf(imei).findLast(service => sent.has(service));
    return {
      message: 'success',
      iccidNo: sim.iccidNo,
      imei,
      cardStatus: cardstatus || 'Not activated',
      activationDate: cardactivationdate,
      endDate: cardenddate,
      ...(last && { lastServiceRequest: sent.get(last)!.srNo }),
    };
  });
}
