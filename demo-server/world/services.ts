import type { EsimDevice } from '@app/delar-application/shared/cards/esim-device';
import { maker } from '../../src/app/services/session/maker.ts';
import { formatDate, dateDaysAgo, formatDateTime, today } from '../dates.ts';
import { giveDeviceToDealer } from './fleet.ts';
import type { Device, DeviceService, ServiceInvoice, ServiceKind, ServiceRequest, Sim, World } from '../world.ts';

/** What became of a device's activation and renewals, oldest first. */
const stages = (world: World, imeiNo: string) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).filter(({ request: { kind } }) => kind === 'ca' || kind === 'renewal');

/** The newest stage that a card has reached: its activation or a renewal. */
export const findLastActivationOrRenewal = (world: World, imeiNo: string) =>
  stages(world, imeiNo).findLast(({ activationDate }) => activationDate);

/** Empty before the activation. */
export const serviceStatus = ({ status, endDate }: Pick<DeviceService, 'status' | 'endDate'>) =>
  status === 'Active' && endDate < today() ? 'Expired' : status;

/** That of its newest stage, which a top-up may have prolonged. */
export const cardStatus = (world: World, { imeiNo, iccidNo }: Device) =>
  serviceStatus({ status: findLastActivationOrRenewal(world, imeiNo)?.status ?? '', endDate: world.sim(iccidNo)!.validUntil });

export const hasPendingService = (world: World, { imeiNo }: Device) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).some(({ activationDate }) => !activationDate);

/** Asks for a service for devices. It waits until `activate`. */
export function requestService(
  world: World,
  asked: Pick<ServiceRequest, 'kind' | 'dealerId' | 'validity'> & { date?: string; by?: string },
  imeiNos: string[],
) {
  const { kind, dealerId, validity, date = today(), by: createdBy = dealerId } = asked;
  const made = world.serviceRequests.add({
    id: world.serviceRequests.nextUnused('id', number => String(5000 + number)),
    kind,
    dealerId,
    date,
    validity,
  });
  return imeiNos.map(imeiNo => {
    const stage = (findLastActivationOrRenewal(world, imeiNo)?.stage ?? 0) + (kind === 'renewal' ? 1 : 0);
    return world.deviceServices.add({ request: made, imeiNo, stage, activationDate: '', endDate: '', status: '', createdBy });
  });
}

/** The maker sees what all dealers asked for. */
export const findServiceRequests = (world: World, kind: ServiceKind, companyId?: string, id?: string) =>
  world.serviceRequests
    .filterBy('kind', kind)
    .filter(
      request =>
        (companyId === maker.companyId || world.dealerById(request.dealerId)?.companyId === companyId) &&
        (!id || request.id === id),
    );

/** Without an end, the service begins where the card's validity ends, and a certificate at once. */
export function activateService(
  world: World,
  service: DeviceService,
  { activated = today(), ends = '', status = 'Active' }: { activated?: string; ends?: string; status?: string } = {},
) {
  const sim = world.sim(world.device(service.imeiNo)?.iccidNo)!;
  const isCertificate = service.request.kind === 'certificate';
  const begins = isCertificate || activated > sim.validUntil ? activated : sim.validUntil;
  Object.assign(service, { activated, status, ends: ends || endOf(begins, service.request.validity) });
  if (!isCertificate) sim.validUntil = service.endDate;
}

/** Bills a dealer for services of one kind. */
export function addServiceInvoice(
  world: World,
  { kind, dealerId }: Pick<ServiceRequest, 'kind' | 'dealerId'>,
  services: DeviceService[],
  amount: string,
  date = today(),
  told: Partial<Pick<ServiceInvoice, 'invoiceNo' | 'units' | 'documentPath'>> = {},
) {
  const invoice = world.serviceInvoices.add({
    id: String(world.serviceInvoices.length + 1),
    invoiceNo: world.serviceInvoices.nextUnused('invoiceNo', number => `SI-${4000 + number}`),
    kind,
    dealerId,
    date,
    amount,
    units: String(services.length),
    documentPath: null,
    payments: [],
    ...told,
  });
  for (const service of services) world.deviceServices.update(service, { invoiceNo: invoice.invoiceNo });
  return invoice;
}

/** Begins what the device's card waits for, or its first year. A card that is active already, no one activates. */
export function activateCard(world: World, imeiNo: string) {
  const device = world.device(imeiNo);
  if (!device || cardStatus(world, device) === 'Active') return false;
  const waiting = stages(world, imeiNo).find(({ activationDate }) => !activationDate);
  const [service] = waiting
    ? [waiting]
    : requestService(world, { kind: 'ca', dealerId: device.dealerId, validity: '1 Year' }, [imeiNo]);
  activateService(world, service);
  return true;
}

function endOf(begins: string, validity: string) {
  const [count, unit] = validity.split(' ');
  const [year, month, day] = begins.split('-').map(Number);
  return formatDate(
    unit === 'Year' ? new Date(year + Number(count), month - 1, day) : new Date(year, month - 1 + Number(count), day),
  );
}

/** Another device takes the place of one that failed. */
export function replaceDevice(world: World, former: Device, device: Device, date = today(), createdBy = former.dealerId) {
  const { companyId, dealerId } = former;
  const vehicle = world.vehicle(former.vin);
  former.replacedBy = device.imeiNo;
  if (vehicle) {
    const { imeiNo, manufacturer: make, model } = device;
    Object.assign(vehicle.record, { imeiNo, make, model });
    [device.vin, former.vin] = [former.vin, undefined];
    giveDeviceToDealer(world, device, dealerId);
    world.devices.update(device, { companyId });
    // It goes back to the maker, and not into the dealer's stock.
    giveDeviceToDealer(world, former, maker.userId);
    world.devices.update(former, { companyId: undefined });
    world.events.emit('vehicleReported', vehicle);
  }
  return world.replacements.add({ oldImeiNo: former.imeiNo, imeiNo: device.imeiNo, dealerId, date, createdBy });
}

/** The comment belongs to the stage that the card is in, or waits for. */
export function addComment(world: World, device: Device, text: string, createdBy: string, date = formatDateTime(new Date())) {
  device.comments.push({ date, createdBy, text, stage: stages(world, device.imeiNo).at(-1)?.stage ?? 0 });
}

/** The comments on a device at one stage, and the latest of them, as lists carry them. */
export function commentsAtStage({ comments }: Device, stage: number) {
  const made = comments.filter(comment => comment.stage === stage).map(({ text }) => ({ comment: text }));
  return { purcomment: made.at(-1)?.comment ?? '', comment: made.length ? JSON.stringify(made) : '' };
}

/** The card as all eSIM lists show it, with its device once there is one. */
export function toEsimDevice(world: World, sim: Sim): EsimDevice {
  const device = world.devices.findBy('iccidNo', sim.iccidNo);
  const present = device && findLastActivationOrRenewal(world, device.imeiNo);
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
    serviceprovider: world.simOrders.findBy('orderNo', sim.orderNo)?.provider ?? '',
    createdby: sim.createdBy,
    createddate: null,
    updatedby: null,
    updateddate: null,
    serialno: device?.boxNo ?? '',
    slotno: device?.slotNo ?? '',
    dealerid: device?.dealerId ?? '',
    cardactivationdate: present?.activationDate ?? '',
    cardenddate: present ? sim.validUntil : '',
    cardstatus: device ? cardStatus(world, device) : '',
    validityperiod: present?.request.validity ?? '',
    renewalno: String(present?.stage ?? 0),
    ...(device ? commentsAtStage(device, stages(world, device.imeiNo).at(-1)?.stage ?? 0) : { purcomment: '', comment: '' }),
    renewalmessage: device ? refusal(world, device) : '',
    rowcolor: present ? colour(sim.validUntil, hasPendingService(world, device)) : null,
    replaced: device?.replacedBy ? 'Replaced' : '',
  };
}

/** Why a card can't be prolonged now. */
function refusal(world: World, device: Device) {
  if (device.replacedBy) return 'Device Already Replaced';
  if (!findLastActivationOrRenewal(world, device.imeiNo)) return 'Card Not Activated';
  if (hasPendingService(world, device)) return 'Request Already Pending';
  return findLastActivationOrRenewal(world, device.imeiNo)?.stage === 5 ? 'Renewal Limit Reached' : '';
}

/** Red has ended, orange ends within a month, yellow within two; blue waits for a service. */
function colour(ends: string, waits: boolean) {
  if (waits) return 'blue';
  if (ends < today()) return 'red';
  return ends < dateDaysAgo(-30) ? 'orange' : ends < dateDaysAgo(-60) ? 'yellow' : null;
}
