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

/** The stage of a card before its first renewal. The stages 1 to 5 are the renewals. */
export const activationStage = 0;

/** Returns the activation and the renewals of a device, oldest first. Pending ones are included. */
const listActivationAndRenewals = (world: World, imeiNo: string) =>
  world.deviceServices
    .filterBy('imeiNo', imeiNo)
    .filter(({ request: { kind } }) => kind === 'activation' || kind === 'renewal');

/** Returns the last activation or renewal that was carried out; `undefined` if the card has never been activated. */
export const findLastActivationOrRenewal = (world: World, imeiNo: string) =>
  listActivationAndRenewals(world, imeiNo).findLast(({ activationDate }) => activationDate);

/** Returns the last stage that was requested, even if it is still pending. */
const findLastRequestedStage = (world: World, imeiNo: string) =>
  listActivationAndRenewals(world, imeiNo).at(-1)?.stage ?? activationStage;

/** Returns the requested or completed activation of a device's card. */
export const findActivation = (world: World, imeiNo?: string) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).find(({ request }) => request.kind === 'activation');

/**
 * Returns the stored status, or "Expired" if an active service has ended. Before the activation, the status is empty.
 */
export const getServiceStatus = ({ status, endDate }: Pick<DeviceService, 'status' | 'endDate'>) =>
  status === 'Active' && endDate < today() ? 'Expired' : status;

/** Returns the status of a device's card. A top-up may have extended it beyond the end of the last renewal. */
export function getCardStatus(world: World, { imeiNo, iccidNo }: Device) {
  const status = findLastActivationOrRenewal(world, imeiNo)?.status ?? '';
  return getServiceStatus({ status, endDate: world.sim(iccidNo)!.validUntil });
}

export const hasPendingService = (world: World, { imeiNo }: Device) =>
  world.deviceServices.filterBy('imeiNo', imeiNo).some(({ activationDate }) => !activationDate);

/** Requests a service for some devices, and returns a pending service for each. `activateService` carries it out. */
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

/** Returns the requests that a company can see: its own, or those of all dealers for the manufacturer. */
export function findServiceRequests(world: World, kind: ServiceKind, companyId?: string, requestId?: string) {
  const isVisible = ({ dealerId }: ServiceRequest) =>
    companyId === manufacturerCompanyId || world.dealerById(dealerId)?.companyId === companyId;
  return world.serviceRequests
    .filterBy('kind', kind)
    .filter(request => isVisible(request) && (!requestId || request.id === requestId));
}

/**
 * Carries out a requested service. By default, the service extends the term of the card from its present end.
 * Certificates don't change the term.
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

/** Returns the end of a period like "1 Year" or "3 Month". */
function calculateEndDate(startDate: string, validity: string) {
  const [count, unit] = validity.split(' ');
  const monthCount = unit === 'Year' ? 12 * Number(count) : Number(count);
  const [year, month, day] = startDate.split('-').map(Number);
  return formatDate(new Date(year, month - 1 + monthCount, day));
}

/**
 * Activates the card of a device, or carries out its pending renewal. Returns `false` if the card is active already.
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

/** Adds an invoice to a dealer for services of one kind. By default, it gets the next free number. */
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

/** Replaces a failed device. If it is installed in a vehicle, the new device is installed there instead. */
export function replaceDevice(
  world: World,
  oldDevice: Device,
  newDevice: Device,
  { date = today(), createdBy = oldDevice.dealerId }: { date?: string; createdBy?: string } = {},
) {
  const { dealerId } = oldDevice;
  oldDevice.replacedBy = newDevice.imeiNo;
  // A device that is not installed stays in stock, where it is only marked as replaced.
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

  // The old device goes back to the manufacturer, and not to the dealer's stock.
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

/** Returns the comments of one stage in the form in which lists contain them: the last one, and all as JSON. */
export function getCommentsAtStage({ comments }: Device, stage: number) {
  const commentsOfStage = comments.filter(comment => comment.stage === stage).map(({ text }) => ({ comment: text }));
  return {
    purcomment: commentsOfStage.at(-1)?.comment ?? '',
    comment: commentsOfStage.length ? JSON.stringify(commentsOfStage) : '',
  };
}

/** Returns the record that all eSIM lists show: a card, with its device if it has been built into one. */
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

/** Returns the record that all eSIM lists show for a device. */
export const findEsimDevice = (world: World, { iccidNo }: Device) => toEsimDevice(world, world.sim(iccidNo)!);

/** The number of the last possible renewal. */
const lastStage = 5;

/** Returns why the term of a card can't be extended now, or an empty string if it can. */
function findExtensionError(world: World, device: Device) {
  if (device.replacedBy) return 'Device Already Replaced';
  const lastService = findLastActivationOrRenewal(world, device.imeiNo);
  if (!lastService) return 'Card Not Activated';
  if (hasPendingService(world, device)) return 'Request Already Pending';
  return lastService.stage === lastStage ? 'Renewal Limit Reached' : '';
}

/** Returns the colour in which lists show a card: pending services first, then by the end of its term. */
function chooseRowColour(validUntil: string, hasPendingService: boolean) {
  if (hasPendingService) return 'blue';
  if (validUntil < today()) return 'red';
  const [inOneMonth, inTwoMonths] = [dateDaysAgo(-30), dateDaysAgo(-60)];
  if (validUntil < inOneMonth) return 'orange';
  return validUntil < inTwoMonths ? 'yellow' : null;
}
