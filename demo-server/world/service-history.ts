import { dateDaysAgo, today } from '../dates.ts';
import type { Device, DeviceService, ServiceKind, World } from '../world.ts';
import { manufacturerId } from './dealers.ts';
import { serviceProducts, sum } from './invoices.ts';
import { activateService, addComment, addServiceInvoice, cardStatus, hasPendingService, findLastActivationOrRenewal, replaceDevice, requestService } from './services.ts';

const notes = ['Papers received', 'Customer asked again', 'Wrong box'];

/** What the dealers have asked for since their boxes came, and what of it was done and invoiced. */
export function addServiceHistory(world: World) {
  const ask = (kind: ServiceKind, dealerId: string, validity: string, days: number, devices: Device[]) =>
    requestService(
      world,
      { kind, dealerId, validity, date: dateDaysAgo(days) },
      devices.map(({ imeiNo }) => imeiNo),
    );
  const carryOut = (services: DeviceService[], days: number) =>
    services.forEach(service => activateService(world, service, { activated: dateDaysAgo(days) }));

  let waiting = 0;
  for (const { dealerId, deliveries, invoiceNo } of world.salesInvoices) {
    for (const box of world.boxes.filterBy('invoiceNo', invoiceNo)) {
      const delivered = Date.parse(deliveries.find(({ slotNo }) => slotNo === box.slotNo)!.date);
      const age = Math.round((Date.parse(today()) - delivered) / 86_400_000);
      const devices = world.devices.filterBy('boxNo', box.boxNo);
      if (age < 7) continue;
      const activation = ask('ca', dealerId, '1 Year', age - 3, devices);
      if (age < 35) {
        for (const device of devices) {
          for (const text of notes.slice(0, waiting++ % 4))
            addComment(world, device, text, manufacturerId, `${dateDaysAgo(1)} 10:30:00`);
        }
        continue;
      }
      carryOut(activation, age - 5);
      // Whoever never heard of his vehicle let it end. Of those that are due soon, three have asked so far.
      const faithful = devices.filter(({ vin }) => world.vehicle(vin)?.reports.length);
      for (let due = age - 5 - 365; due > -60; due -= 365) {
        if (due > 0) carryOut(ask('renewal', dealerId, '1 Year', due, faithful), due);
        else ask('renewal', dealerId, '1 Year', 0, faithful.slice(-3));
      }
    }
  }

  // Those that came without a box end soon.
  for (const { id } of world.dealers) {
    const fitted = world.devices.filterBy('dealerId', id).filter(({ vin, imeiNo }) => vin && !findLastActivationOrRenewal(world, imeiNo));
    if (fitted.length) carryOut(ask('ca', id, '1 Year', 345, fitted), 340);
  }

  for (const dealerId of ['north', 'brenk-sa']) {
    const active = world.devices
      .filterBy('dealerId', dealerId)
      .filter(device => cardStatus(world, device) === 'Active' && !hasPendingService(world, device));
    for (const [i, [kind, validity]] of (
      [
        ['topup', '3 Month'],
        ['extendoneyear', '1 Year'],
        ['certificate', '2 Year'],
      ] as const
    ).entries()) {
      const [first, second] = [active.slice(10 * i, 10 * i + 6), active.slice(10 * i + 6, 10 * i + 10)];
      carryOut(ask(kind, dealerId, validity, 42, first), 40);
      ask(kind, dealerId, validity, i, second);
    }
  }
  // Sold together, and one of each two failed soon.
  const spares = world.devices.filterBy('dealerId', 'brenk-sa').slice(-6);
  for (const i of [0, 2, 4]) replaceDevice(world, spares[i], spares[i + 1], dateDaysAgo(3 * i + 1));
  addInvoices(world);
  addCertificates(world);
}

const priceOf = ({ request: { kind, validity } }: DeviceService) =>
  serviceProducts.find(product => product.kind === kind && product.validity === validity)!.rate;

/** Each request is invoiced as soon as it has been carried out; the commercial activation is paid with the device. */
function addInvoices(world: World) {
  /** The first renewal of one device, which is billed a year late, with its second. */
  let late: DeviceService[] | undefined;
  for (const asked of world.serviceRequests) {
    const { id, kind } = asked;
    const done = world.deviceServices.filterBy('requestId', id).filter(({ activationDate }) => activationDate);
    if (kind === 'ca' || !done.length) continue;
    const date = done[0].activationDate;
    if (late) done.push(...late.splice(0));
    else late = done.splice(0, 1);
    const amount = String(sum(done.map(priceOf)));
    const { payments, units } = addServiceInvoice(world, asked, done, amount, date);
    if (date < dateDaysAgo(60)) payments.push({ date: `${date} 00:00:00`, amount, units, createdBy: manufacturerId });
  }
}

function addCertificates(world: World) {
  const { name, dealerId } = world.company('acme')!;
  for (const [i, { record, installedAt }] of world.fleet('acme').entries()) {
    if (i % 3) continue;
    const { vltdNo, iccidNo } = world.device(record.imeiNo)!;
    const { simNo1, simNo2 } = world.sim(iccidNo)!;
    world.fitmentCertificates.add({
      imeiNo: record.imeiNo,
      stage: 0,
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
        // There are a long and a short form for them.
        ...(i % 2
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
