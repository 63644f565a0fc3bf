// @vitest-environment node
import { expect, it } from 'vitest';
import { today } from '../dates.ts';
import { createWorld } from './create-world.ts';
import { manufacturerId } from './dealers.ts';
import { addDevice, removeDevice } from './fleet.ts';
import { activateService, addComment, requestService, toEsimDevice } from './services.ts';
import { deliverBoxes, packBox } from './supply.ts';

it('the initial data is always the same, and all records are connected', () => {
  // Builds two worlds independently and compares them through their card records, which also draw
  // on devices, orders and services, so a difference in those can surface here too.
  const [world, otherWorld] = [createWorld(), createWorld()];
  const cards = world.sims.map(sim => toEsimDevice(world, sim));
  expect(otherWorld.sims.map(sim => toEsimDevice(otherWorld, sim))).toEqual(cards);

  // Each list collects records that break one rule, so all must be empty. Dates are compared as
  // year-first text. A pending service has an empty activation date, which sorts before any date
  // and so never counts as being in the future.
  const recordsWithErrors = {
    devicesWithoutCard: world.devices.filter(({ iccidNo }) => !world.sim(iccidNo)),
    devicesWithoutDealer: world.devices.filter(({ dealerId }) => !world.dealerById(dealerId)),
    cardsWithoutOrder: world.sims.filter(({ orderNo }) => !world.simOrders.findBy('orderNo', orderNo)),
    boxesWithUnknownInvoice: world.boxes.filter(
      ({ invoiceNo }) => invoiceNo && !world.salesInvoices.findBy('invoiceNo', invoiceNo),
    ),
    servicesWithoutDevice: world.deviceServices.filter(({ imeiNo }) => !world.device(imeiNo)),
    servicesInFuture: world.deviceServices.filter(({ activationDate }) => activationDate > today()),
    servicesBeforeRequest: world.deviceServices.filter(
      ({ request, activationDate }) => activationDate && activationDate < request.date,
    ),
    invoicesBeforeActivation: world.serviceInvoices.filter(({ invoiceNo, date }) =>
      world.deviceServices
        .filterBy('invoiceNo', invoiceNo)
        .some(({ activationDate }) => !activationDate || activationDate > date),
    ),
  };
  // The key is passed as the message, so a failure names the broken rule.
  for (const [error, records] of Object.entries(recordsWithErrors)) expect(records, error).toEqual([]);
});

it('the record of a card changes when its device is delivered, activated, renewed and topped up', () => {
  const world = createWorld();
  const device = addDevice(world, { dealerId: manufacturerId });
  // Builds a new record on each call, so it has to be called again after every step.
  const readCard = () => toEsimDevice(world, world.sim(device.iccidNo)!);
  packBox(world, [device], { boxNo: '200001' });
  deliverBoxes(world, world.salesInvoices.findBy('invoiceNo', 'QI-2002')!, ['200001'], { date: today() });
  expect(readCard()).toMatchObject({ serialno: '200001', slotno: '2', dealerid: 'brenk-sa', cardstatus: '' });

  const request = (kind: 'activation' | 'renewal' | 'topup', validity: string) =>
    requestService(world, { kind, validity, dealerId: 'brenk-sa' }, [device.imeiNo])[0];
  // Twelve months after 29 February 2020 would be 29 February 2021, which doesn't exist, so the
  // date rolls over to 1 March. That is in the past, hence "Expired".
  activateService(world, request('activation', '1 Year'), { activationDate: '2020-02-29' });
  expect(readCard()).toMatchObject({
    cardstatus: 'Expired',
    cardenddate: '2021-03-01',
    renewalno: '0',
    rowcolor: 'red',
  });

  const renewal = request('renewal', '2 Year');
  // Must run while the renewal is pending: the comment is filed under the requested stage 1,
  // whereas `renewalno` stays at the completed stage 0.
  addComment(world, device, 'Papers received', manufacturerId);
  expect(readCard()).toMatchObject({
    renewalno: '0',
    renewalmessage: 'Request Already Pending',
    purcomment: 'Papers received',
  });
  // The card is still valid on this date, so the two years count from 2021-03-01 and end on
  // 2023-03-01.
  activateService(world, renewal, { activationDate: '2021-01-15' });
  // Adds three months to that end date, giving 2023-06-01, but leaves the stage at 1.
  activateService(world, request('topup', '3 Month'), { activationDate: '2021-01-15' });
  expect(readCard()).toMatchObject({ cardactivationdate: '2021-01-15', cardenddate: '2023-06-01', renewalno: '1' });

  removeDevice(world, device);
  expect(world.deviceServices.filterBy('imeiNo', device.imeiNo)).toEqual([]);
});
