import { dateDaysAgo, today } from '../dates.ts';
import type { Box, Device, DeviceService, SalesInvoice, ServiceRequest, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { serviceProducts, sum } from './invoices.ts';
import {
  activateService,
  activationStage,
  addComment,
  addServiceInvoice,
  getCardStatus,
  findLastActivationOrRenewal,
  hasPendingService,
  replaceDevice,
  requestService,
} from './services.ts';

/**
 * Adds the services that dealers have requested so far, with their invoices, as well as device replacements and fitment
 * certificates.
 */
export function addServiceHistory(world: World) {
  addActivationsAndRenewals(world);
  activateDevicesWithoutBox(world);
  addTopUpsExtensionsAndCertificates(world);
  replaceFailedDevices(world);
  addInvoices(world);
  addCertificates(world);
}

type PastRequest = Pick<ServiceRequest, 'kind' | 'dealerId' | 'validity'> & { daysAgo: number };

const requestInPast = (world: World, { daysAgo, ...request }: PastRequest, devices: Device[]) =>
  requestService(
    world,
    { ...request, date: dateDaysAgo(daysAgo) },
    devices.map(({ imeiNo }) => imeiNo),
  );

const activateInPast = (world: World, services: DeviceService[], daysAgo: number) =>
  services.forEach(service => activateService(world, service, { activationDate: dateDaysAgo(daysAgo) }));

/**
 * Adds card activations and renewals. Dealers request activation a few days after a delivery, so the newest boxes have
 * no requests yet.
 */
function addActivationsAndRenewals(world: World) {
  const pendingDevices: Device[] = [];
  for (const invoice of world.salesInvoices) {
    const { dealerId, invoiceNo } = invoice;
    for (const box of world.boxes.filterBy('invoiceNo', invoiceNo)) {
      const daysSinceDelivery = countDaysSinceDelivery(invoice, box);
      const hasRequestedActivation = daysSinceDelivery >= 7;
      if (!hasRequestedActivation) continue;
      const devices = world.devices.filterBy('boxNo', box.boxNo);
      const activation = { kind: 'activation', dealerId, validity: '1 Year', daysAgo: daysSinceDelivery - 3 } as const;
      const services = requestInPast(world, activation, devices);

      const isPending = daysSinceDelivery < 35;
      if (isPending) {
        pendingDevices.push(...devices);
        continue;
      }
      const daysSinceActivation = daysSinceDelivery - 5;
      activateInPast(world, services, daysSinceActivation);
      addRenewals(world, dealerId, devices, daysSinceActivation);
    }
  }
  addSampleComments(world, pendingDevices);
}

/** Adds up to three comments to each device. */
function addSampleComments(world: World, devices: Device[]) {
  const texts = ['Papers received', 'Customer asked again', 'Wrong box'];
  for (const [i, device] of devices.entries()) {
    const commentCount = i % 4;
    for (const text of texts.slice(0, commentCount))
      addComment(world, device, text, manufacturerId, `${dateDaysAgo(1)} 10:30:00`);
  }
}

function countDaysSinceDelivery({ deliveries }: SalesInvoice, box: Box) {
  const { date } = deliveries.find(({ slotNo }) => slotNo === box.slotNo)!;
  return Math.round((Date.parse(today()) - Date.parse(date)) / 86_400_000);
}

/**
 * Adds all yearly renewals that have come due since the activation. If the next one is due within two months, up to
 * three of the devices also get a pending request for it.
 */
function addRenewals(world: World, dealerId: string, devices: Device[], daysSinceActivation: number) {
  // Customers don't renew devices that have never reported.
  const devicesInUse = devices.filter(({ vin }) => world.vehicle(vin)?.reports.length);
  const renewal = { kind: 'renewal', dealerId, validity: '1 Year' } as const;
  let daysSinceDueDate = daysSinceActivation - 365;
  while (daysSinceDueDate > 0) {
    const services = requestInPast(world, { ...renewal, daysAgo: daysSinceDueDate }, devicesInUse);
    activateInPast(world, services, daysSinceDueDate);
    daysSinceDueDate -= 365;
  }
  const isNextDueSoon = daysSinceDueDate > -60;
  if (isNextDueSoon) requestInPast(world, { ...renewal, daysAgo: 0 }, devicesInUse.slice(-3));
}

/** Activates the cards of installed devices that weren't delivered in a box. These cards expire soon. */
function activateDevicesWithoutBox(world: World) {
  for (const { id: dealerId } of world.dealers) {
    const devices = world.devices
      .filterBy('dealerId', dealerId)
      .filter(({ vin, imeiNo }) => vin && !findLastActivationOrRenewal(world, imeiNo));
    if (!devices.length) continue;
    const services = requestInPast(world, { kind: 'activation', dealerId, validity: '1 Year', daysAgo: 345 }, devices);
    activateInPast(world, services, 340);
  }
}

/**
 * Adds ten top-ups, ten extensions and ten certificates for each of two dealers. Four of each ten are still pending.
 */
function addTopUpsExtensionsAndCertificates(world: World) {
  const products = [
    { kind: 'topup', validity: '3 Month' },
    { kind: 'extendoneyear', validity: '1 Year' },
    { kind: 'certificate', validity: '2 Year' },
  ] as const;
  for (const dealerId of ['north', 'brenk-sa']) {
    const activeDevices = world.devices
      .filterBy('dealerId', dealerId)
      .filter(device => getCardStatus(world, device) === 'Active' && !hasPendingService(world, device));
    for (const [i, product] of products.entries()) {
      const devices = activeDevices.slice(10 * i, 10 * i + 10);
      const services = requestInPast(world, { ...product, dealerId, daysAgo: 42 }, devices.slice(0, 6));
      activateInPast(world, services, 40);
      requestInPast(world, { ...product, dealerId, daysAgo: i }, devices.slice(6));
    }
  }
}

/** Replaces three devices, each with another one from the same box. */
function replaceFailedDevices(world: World) {
  const devices = world.devices.filterBy('dealerId', 'brenk-sa').slice(-6);
  for (const i of [0, 2, 4]) replaceDevice(world, devices[i], devices[i + 1], { date: dateDaysAgo(3 * i + 1) });
}

const findPrice = ({ request: { kind, validity } }: DeviceService) =>
  serviceProducts.find(product => product.kind === kind && product.validity === validity)!.rate;

/**
 * Adds an invoice for each request that has been carried out. Activations aren't invoiced, because they're included in
 * the price of the device.
 */
function addInvoices(world: World) {
  const plannedInvoices = world.serviceRequests
    .filter(({ kind }) => kind !== 'activation')
    .map(request => {
      const services = world.deviceServices.filterBy('requestId', request.id);
      return { request, services: services.filter(({ activationDate }) => activationDate) };
    })
    .filter(({ services }) => services.length);

  // The first renewal of one device is invoiced a year late, together with its second renewal.
  const [lateService] = plannedInvoices[0].services.splice(0, 1);
  plannedInvoices[1].services.push(lateService);

  for (const { request, services } of plannedInvoices) {
    const { kind, dealerId } = request;
    const date = services[0].activationDate;
    const amount = String(sum(services.map(findPrice)));
    const { payments, units } = addServiceInvoice(world, services, { kind, dealerId, date, amount });
    const isPaid = date < dateDaysAgo(60);
    if (isPaid) payments.push({ date: `${date} 00:00:00`, amount, units, createdBy: manufacturerId });
  }
}

/** Adds fitment certificates for every third vehicle in the "acme" fleet. */
function addCertificates(world: World) {
  const { name, dealerId } = world.company('acme')!;
  for (const [i, { record, installedAt }] of world.fleet('acme').entries()) {
    const hasCertificate = i % 3 === 0;
    if (!hasCertificate) continue;
    const { vltdNo, iccidNo } = world.device(record.imeiNo)!;
    const { simNo1, simNo2 } = world.sim(iccidNo)!;
    const usesShortForm = i % 2 === 1;
    world.fitmentCertificates.add({
      imeiNo: record.imeiNo,
      stage: activationStage,
      centre: 'North Telematics',
      plateNo: record.plateNo,
      chassisNo: record.vin,
      engineNo: `EN${record.vin.slice(-8)}`,
      engineer: 'Joseph Raj',
      panicButtons: String(i % 4),
      date: installedAt.slice(0, 10),
      createdBy: dealerId,
      otherFields: {
        OwnerName: name,
        OwnerAddress: `${i + 1} Harbour Road, Old Customs House, Tulsihalli`,
        PhoneNo: '9000000100',
        RenewalDate: dateDaysAgo(-200 - i),
        InstallationName: 'North Telematics Workshop',
        ...(usesShortForm
          ? { RTO: 'Tulsihalli Central' }
          : {
              RegistraionDate: dateDaysAgo(900 + i),
              Make: 'Ashvan',
              Model: 'Cargo 1616',
              Category: 'Goods carrier',
              Emailid: 'office@acme.example',
              AadharNo: '000011112222',
              PanNo: 'AAAAA0000A',
              VltdSerialNo: vltdNo,
              DeviceManufactureYear: '2024',
              IccidNo: iccidNo,
              Sim1: simNo1,
              Sim2: simNo2,
              InstallationAddress: '4 Mill Lane, Industrial Estate',
              City: 'Tulsihalli',
              Pincode: '560001',
            }),
      },
    });
  }
}
