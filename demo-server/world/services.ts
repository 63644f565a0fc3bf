import type { EsimDevice } from '@app/delar-application/shared/cards/esim-device';
import { dateDaysAgo, formatDate, formatDateTime, today } from '../dates.ts';
import type {
  Device,
  DeviceService,
  ServiceInvoice,
  ServiceKind,
  ServiceRequest,
  Sim,
  Vehicle,
  World,
} from '../world.ts';
import { manufacturerCompanyId, manufacturerId } from './dealers.ts';
import { giveDeviceToDealer, unassignDeviceFromCompany } from './fleet.ts';

/** A card stays at this stage until its first renewal. Stages 1 to 5 are renewals. */
export const activationStage = 0;

/** Returns a device's activation and renewals, oldest first. Includes pending ones. */
const listActivationAndRenewals = (world: World, imeiNo: string) =>
  world.deviceServices
    .filterBy('imeiNo', imeiNo)
    .filter(({ request: { kind } }) => kind === 'activation' || kind === 'renewal');

/** Returns the latest activation or renewal that has been completed, or `undefined` if there isn't one. */
export const findLastActivationOrRenewal = (world: World, imeiNo: string) =>
  listActivationAndRenewals(world, imeiNo).findLast(({ activationDate }) => activationDate);

/** Returns the stage of the latest activation or renewal request, even if that request is still pending. */
const findLastRequestedStage = (world: World, imeiNo: string) =>
  listActivationAndRenewals(world, imeiNo).at(-1)?.stage ?? activationStage;

/** Returns the activation of a device's card, whether it's still pending or already completed. */
export const findActivation = (world: World, imeiNo?: string) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).find(({ request }) => request.kind === 'activation');

/**
 * Returns the stored status, or "Expired" if an active service has passed its end date. The status is empty until the
 * service has been activated.
 */
export const getServiceStatus = ({ status, endDate }: Pick<DeviceService, 'status' | 'endDate'>) =>
  status === 'Active' && endDate < today() ? 'Expired' : status;

/**
 * Returns the status of a device's card. Uses the card's own end date, because a top-up may have extended it beyond the
 * last renewal.
 */
export function getCardStatus(world: World, { imeiNo, iccidNo }: Device) {
  const status = findLastActivationOrRenewal(world, imeiNo)?.status ?? '';
  return getServiceStatus({ status, endDate: world.sim(iccidNo)!.validUntil });
}

export const hasPendingService = (world: World, { imeiNo }: Device) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).some(({ activationDate }) => !activationDate);

/**
 * Requests a service for one or more devices, and returns a pending record for each of them. Call `activateService` to
 * complete a pending service.
 */
export function requestService(
  world: World,
  newRequest: Pick<ServiceRequest, 'kind' | 'dealerId' | 'validity'> & { date?: string; createdBy?: string },
  imeiNos: string[],
) {
  const { kind, dealerId, validity, date = today(), createdBy = dealerId } = newRequest;
  const request = world.serviceRequests.add({
    id: world.serviceRequests.nextUnused('id', number => String(5000 + number)),
    kind,
    dealerId,
    date,
    validity,
  });
  return imeiNos.map(imeiNo => {
    const currentStage = findLastActivationOrRenewal(world, imeiNo)?.stage ?? activationStage;
    const stage = kind === 'renewal' ? currentStage + 1 : currentStage;
    return world.deviceServices.add({
      request,
      imeiNo,
      stage,
      activationDate: '',
      endDate: '',
      status: '',
      createdBy,
    });
  });
}

/**
 * Returns the service requests that a company can see. Dealers only see their own, but the manufacturer sees
 * everyone's.
 */
export function findServiceRequests(world: World, kind: ServiceKind, companyId?: string, requestId?: string) {
  const isVisible = ({ dealerId }: ServiceRequest) =>
    companyId === manufacturerCompanyId || world.dealerById(dealerId)?.companyId === companyId;
  return world.serviceRequests
    .filterBy('kind', kind)
    .filter(request => isVisible(request) && (!requestId || request.id === requestId));
}

/**
 * Completes a requested service. Unless `endDate` is given, the new term starts when the card's current one ends, or on
 * the activation date if there is no current term. Certificates always start on the activation date and don't change
 * the card's end date.
 */
export function activateService(
  world: World,
  service: DeviceService,
  {
    activationDate = today(),
    endDate = '',
    status = 'Active',
  }: Partial<Pick<DeviceService, 'activationDate' | 'endDate' | 'status'>> = {},
) {
  const sim = world.sim(world.device(service.imeiNo)?.iccidNo)!;
  const isCertificate = service.request.kind === 'certificate';
  const isCardExpired = activationDate > sim.validUntil;
  const startDate = isCertificate || isCardExpired ? activationDate : sim.validUntil;
  Object.assign(service, {
    activationDate,
    status,
    endDate: endDate || calculateEndDate(startDate, service.request.validity),
  });
  if (!isCertificate) sim.validUntil = service.endDate;
}

/** Adds a period such as "1 Year" or "3 Month" to a date. */
function calculateEndDate(startDate: string, validity: string) {
  const [count, unit] = validity.split(' ');
  const monthCount = unit === 'Year' ? 12 * Number(count) : Number(count);
  const [year, month, day] = startDate.split('-').map(Number);
  return formatDate(new Date(year, month - 1 + monthCount, day));
}

/**
 * Activates a device's card by completing its pending activation or renewal. If there isn't one, requests a one-year
 * activation and completes it right away. Returns `false` if the device doesn't exist or its card is already active.
 */
export function activateCard(world: World, imeiNo: string) {
  const device = world.device(imeiNo);
  if (!device || getCardStatus(world, device) === 'Active') return false;
  const pendingService = listActivationAndRenewals(world, imeiNo).find(({ activationDate }) => !activationDate);
  const requestActivation = () =>
    requestService(world, { kind: 'activation', dealerId: device.dealerId, validity: '1 Year' }, [imeiNo])[0];
  activateService(world, pendingService ?? requestActivation());
  return true;
}

/** Invoices a dealer for services of one kind. Uses the next free invoice number unless `fields` contains one. */
export function addServiceInvoice(
  world: World,
  services: DeviceService[],
  fields: Pick<ServiceInvoice, 'kind' | 'dealerId' | 'date' | 'amount'> & Partial<ServiceInvoice>,
) {
  const invoice = world.serviceInvoices.add({
    id: String(world.serviceInvoices.length + 1),
    invoiceNo: world.serviceInvoices.nextUnused('invoiceNo', number => `SI-${4000 + number}`),
    units: String(services.length),
    documentPath: null,
    payments: [],
    ...fields,
  });
  for (const service of services) world.deviceServices.update(service, { invoiceNo: invoice.invoiceNo });
  return invoice;
}

/** Marks a device as replaced by another one. If it's installed in a vehicle, the new device takes its place there. */
export function replaceDevice(
  world: World,
  oldDevice: Device,
  newDevice: Device,
  { date = today(), createdBy = oldDevice.dealerId }: { date?: string; createdBy?: string } = {},
) {
  const { dealerId } = oldDevice;
  oldDevice.replacedBy = newDevice.imeiNo;
  // A device that isn't in a vehicle stays in stock and is only marked as replaced.
  const vehicle = world.vehicle(oldDevice.vin);
  if (vehicle) replaceDeviceInVehicle(world, vehicle, oldDevice, newDevice);
  return world.replacements.add({ oldImeiNo: oldDevice.imeiNo, imeiNo: newDevice.imeiNo, dealerId, date, createdBy });
}

function replaceDeviceInVehicle(world: World, vehicle: Vehicle, oldDevice: Device, newDevice: Device) {
  const { vin, companyId, dealerId } = oldDevice;
  const { imeiNo, manufacturer: make, model } = newDevice;
  Object.assign(vehicle.record, { imeiNo, make, model });

  newDevice.vin = vin;
  giveDeviceToDealer(world, newDevice, dealerId);
  world.devices.update(newDevice, { companyId });

  // The old device goes back to the manufacturer, not to the dealer's stock.
  oldDevice.vin = undefined;
  giveDeviceToDealer(world, oldDevice, manufacturerId);
  unassignDeviceFromCompany(world, oldDevice);

  world.events.emit('vehicleChanged', vehicle);
}

export function addComment(
  world: World,
  device: Device,
  text: string,
  createdBy: string,
  date = formatDateTime(new Date()),
) {
  device.comments.push({ date, createdBy, text, stage: findLastRequestedStage(world, device.imeiNo) });
}

/**
 * Returns the comments for one stage in the format that the lists expect: the latest comment as text, and all of them
 * as JSON.
 */
export function getCommentsAtStage({ comments }: Device, stage: number) {
  const commentsOfStage = comments.filter(comment => comment.stage === stage).map(({ text }) => ({ comment: text }));
  return {
    purcomment: commentsOfStage.at(-1)?.comment ?? '',
    comment: commentsOfStage.length ? JSON.stringify(commentsOfStage) : '',
  };
}

/**
 * Builds the record that the eSIM lists show for a SIM card. If the card isn't in a device, the device's fields are
 * empty.
 */
export function toEsimDevice(world: World, sim: Sim): EsimDevice {
  const device = world.devices.findBy('iccidNo', sim.iccidNo);
  const lastService = device && findLastActivationOrRenewal(world, device.imeiNo);
  const comments = device
    ? getCommentsAtStage(device, findLastRequestedStage(world, device.imeiNo))
    : { purcomment: '', comment: '' };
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
    cardactivationdate: lastService?.activationDate ?? '',
    cardenddate: lastService ? sim.validUntil : '',
    cardstatus: device ? getCardStatus(world, device) : '',
    validityperiod: lastService?.request.validity ?? '',
    renewalno: String(lastService?.stage ?? activationStage),
    ...comments,
    renewalmessage: device ? findExtensionError(world, device) : '',
    rowcolor: lastService ? chooseRowColour(sim.validUntil, hasPendingService(world, device)) : null,
    replaced: device?.replacedBy ? 'Replaced' : '',
  };
}

/** Like `toEsimDevice`, but looks up the SIM card of a device. */
export const findEsimDevice = (world: World, { iccidNo }: Device) => toEsimDevice(world, world.sim(iccidNo)!);

/** Cards can't be renewed beyond this stage. */
const lastStage = 5;

/** Returns the reason why a card's term can't be extended right now, or an empty string if it can. */
function findExtensionError(world: World, device: Device) {
  if (device.replacedBy) return 'Device Already Replaced';
  const lastService = findLastActivationOrRenewal(world, device.imeiNo);
  if (!lastService) return 'Card Not Activated';
  if (hasPendingService(world, device)) return 'Request Already Pending';
  return lastService.stage === lastStage ? 'Renewal Limit Reached' : '';
}

/** Picks the colour of a card's row in lists. A pending service takes precedence over the card's end date. */
function chooseRowColour(validUntil: string, hasPendingService: boolean) {
  if (hasPendingService) return 'blue';
  if (validUntil < today()) return 'red';
  const [inOneMonth, inTwoMonths] = [dateDaysAgo(-30), dateDaysAgo(-60)];
  if (validUntil < inOneMonth) return 'orange';
  return validUntil < inTwoMonths ? 'yellow' : null;
}
