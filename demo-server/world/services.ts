import type { EsimDevice } from '@app/delar-application/shared/cards/esim-device';
import { maker } from '../../src/app/services/session/maker.ts';
import { dateStamp, daysAgo, stamp, today } from '../stamp.ts';
import { handOver } from './fleet.ts';
import type { Device, Service, ServiceInvoice, ServiceKind, ServiceRequest, Sim, World } from '../world.ts';

/** What became of a device's activation and renewals, oldest first. */
const stages = (world: World, imeiNo: string) =>
  world.services.of('imeiNo', imeiNo).filter(({ request: { kind } }) => kind === 'ca' || kind === 'renewal');

/** The newest stage that a card has reached: its activation or a renewal. */
export const presentStage = (world: World, imeiNo: string) =>
  stages(world, imeiNo).findLast(({ activated }) => activated);

/** Empty before the activation. */
export const statusOf = ({ status, ends }: Pick<Service, 'status' | 'ends'>) =>
  status === 'Active' && ends < today() ? 'Expired' : status;

/** That of its newest stage, which a top-up may have prolonged. */
export const cardStatus = (world: World, { imeiNo, iccidNo }: Device) =>
  statusOf({ status: presentStage(world, imeiNo)?.status ?? '', ends: world.sim(iccidNo)!.validUntil });

export const isWaiting = (world: World, { imeiNo }: Device) =>
  world.services.of('imeiNo', imeiNo).some(({ activated }) => !activated);

/** Asks for a service for devices. It waits until `activate`. */
export function request(
  world: World,
  asked: Pick<ServiceRequest, 'kind' | 'dealerId' | 'validity'> & { date?: string; by?: string },
  imeiNos: string[],
) {
  const { kind, dealerId, validity, date = today(), by = dealerId } = asked;
  const made = world.requests.add({
    id: world.requests.next('id', number => String(5000 + number)),
    kind,
    dealerId,
    date,
    validity,
  });
  return imeiNos.map(imeiNo => {
    const stage = (presentStage(world, imeiNo)?.stage ?? 0) + (kind === 'renewal' ? 1 : 0);
    return world.services.add({ request: made, imeiNo, stage, activated: '', ends: '', status: '', by });
  });
}

/** The maker sees what all dealers asked for. */
export const requestsOf = (world: World, kind: ServiceKind, companyId?: string, id?: string) =>
  world.requests
    .of('kind', kind)
    .filter(
      request =>
        (companyId === maker.companyId || world.dealerById(request.dealerId)?.companyId === companyId) &&
        (!id || request.id === id),
    );

/** Without an end, the service begins where the card's validity ends, and a certificate at once. */
export function activate(
  world: World,
  service: Service,
  { activated = today(), ends = '', status = 'Active' }: { activated?: string; ends?: string; status?: string } = {},
) {
  const sim = world.sim(world.device(service.imeiNo)?.iccidNo)!;
  const isCertificate = service.request.kind === 'certificate';
  const begins = isCertificate || activated > sim.validUntil ? activated : sim.validUntil;
  Object.assign(service, { activated, status, ends: ends || endOf(begins, service.request.validity) });
  if (!isCertificate) sim.validUntil = service.ends;
}

/** Bills a dealer for services of one kind. */
export function bill(
  world: World,
  { kind, dealerId }: Pick<ServiceRequest, 'kind' | 'dealerId'>,
  services: Service[],
  amount: string,
  date = today(),
  told: Partial<Pick<ServiceInvoice, 'no' | 'units' | 'document'>> = {},
) {
  const invoice = world.serviceInvoices.add({
    id: String(world.serviceInvoices.length + 1),
    no: world.serviceInvoices.next('no', number => `SI-${4000 + number}`),
    kind,
    dealerId,
    date,
    amount,
    units: String(services.length),
    document: null,
    payments: [],
    ...told,
  });
  for (const service of services) world.services.change(service, { invoiceNo: invoice.no });
  return invoice;
}

/** Begins what the device's card waits for, or its first year. A card that is active already, no one activates. */
export function activateDevice(world: World, imeiNo: string) {
  const device = world.device(imeiNo);
  if (!device || cardStatus(world, device) === 'Active') return false;
  const waiting = stages(world, imeiNo).find(({ activated }) => !activated);
  const [service] = waiting
    ? [waiting]
    : request(world, { kind: 'ca', dealerId: device.dealerId, validity: '1 Year' }, [imeiNo]);
  activate(world, service);
  return true;
}

function endOf(begins: string, validity: string) {
  const [count, unit] = validity.split(' ');
  const [year, month, day] = begins.split('-').map(Number);
  return dateStamp(
    unit === 'Year' ? new Date(year + Number(count), month - 1, day) : new Date(year, month - 1 + Number(count), day),
  );
}

/** Another device takes the place of one that failed. */
export function replace(world: World, former: Device, device: Device, date = today(), by = former.dealerId) {
  const { companyId, dealerId } = former;
  const vehicle = world.vehicle(former.vin);
  former.replacedBy = device.imeiNo;
  if (vehicle) {
    const { imeiNo, manufacturer: make, model } = device;
    Object.assign(vehicle.record, { imeiNo, make, model });
    [device.vin, former.vin] = [former.vin, undefined];
    handOver(world, device, dealerId);
    world.devices.change(device, { companyId });
    // It goes back to the maker, and not into the dealer's stock.
    handOver(world, former, maker.userId);
    world.devices.change(former, { companyId: undefined });
    world.events.emit('report', vehicle);
  }
  return world.replacements.add({ oldImeiNo: former.imeiNo, imeiNo: device.imeiNo, dealerId, date, by });
}

/** The comment belongs to the stage that the card is in, or waits for. */
export function addComment(world: World, device: Device, text: string, by: string, date = stamp(new Date())) {
  device.comments.push({ date, by, text, stage: stages(world, device.imeiNo).at(-1)?.stage ?? 0 });
}

/** The comments on a device at one stage, and the latest of them, as lists carry them. */
export function commentsAt({ comments }: Device, stage: number) {
  const made = comments.filter(comment => comment.stage === stage).map(({ text }) => ({ comment: text }));
  return { purcomment: made.at(-1)?.comment ?? '', comment: made.length ? JSON.stringify(made) : '' };
}

/** The card as all eSIM lists show it, with its device once there is one. */
export function esimDevice(world: World, sim: Sim): EsimDevice {
  const device = world.devices.first('iccidNo', sim.iccidNo);
  const present = device && presentStage(world, device.imeiNo);
  return {
    vltdsno: device?.vltdNo ?? '',
    imei: device?.imeiNo ?? '',
    iccidno1: sim.iccidNo,
    sim1: sim.simNo1,
    provider1: sim.provider1,
    imsi1: sim.imsi1,
    iccidno2: sim.iccidNo2,
    sim2: sim.simNo2,
    provider2: sim.provider2,
    imsi2: sim.imsi2,
    iccidno3: sim.iccidNo3 ?? '',
    sim3: sim.simNo3 ?? '',
    provider3: sim.provider3 ?? '',
    imsi3: sim.imsi3 ?? '',
    orderno: sim.orderNo ?? '',
    serviceprovider: world.orders.first('no', sim.orderNo)?.provider ?? '',
    createdby: sim.createdBy,
    createddate: null,
    updatedby: null,
    updateddate: null,
    serialno: device?.boxNo ?? '',
    slotno: device?.slotNo ?? '',
    dealerid: device?.dealerId ?? '',
    cardactivationdate: present?.activated ?? '',
    cardenddate: present ? sim.validUntil : '',
    cardstatus: device ? cardStatus(world, device) : '',
    validityperiod: present?.request.validity ?? '',
    renewalno: String(present?.stage ?? 0),
    ...(device ? commentsAt(device, stages(world, device.imeiNo).at(-1)?.stage ?? 0) : { purcomment: '', comment: '' }),
    renewalmessage: device ? refusal(world, device) : '',
    rowcolor: present ? colour(sim.validUntil, isWaiting(world, device)) : null,
    replaced: device?.replacedBy ? 'Replaced' : '',
  };
}

/** Why a card can't be prolonged now. */
function refusal(world: World, device: Device) {
  if (device.replacedBy) return 'Device Already Replaced';
  if (!presentStage(world, device.imeiNo)) return 'Card Not Activated';
  if (isWaiting(world, device)) return 'Request Already Pending';
  return presentStage(world, device.imeiNo)?.stage === 5 ? 'Renewal Limit Reached' : '';
}

/** Red has ended, orange ends within a month, yellow within two; blue waits for a service. */
function colour(ends: string, waits: boolean) {
  if (waits) return 'blue';
  if (ends < today()) return 'red';
  return ends < daysAgo(-30) ? 'orange' : ends < daysAgo(-60) ? 'yellow' : null;
}
