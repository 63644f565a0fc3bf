// @vitest-environment node
import { expect, it } from 'vitest';
import { today } from '../dates.ts';
import { createWorld } from './create-world.ts';
import { manufacturerId } from './dealers.ts';
import { addDevice, removeDevice } from './fleet.ts';
import { activateService, addComment, toEsimDevice, requestService } from './services.ts';
import { deliverBoxes, packBox } from './supply.ts';

it('begins the same each time, with every record connected', () => {
  const [world, again] = [createWorld(), createWorld()];
  const cards = world.sims.map(sim => toEsimDevice(world, sim));
  expect(again.sims.map(sim => toEsimDevice(again, sim))).toEqual(cards);

  const broken = [
    ...world.devices.filter(({ iccidNo, dealerId }) => !world.sim(iccidNo) || !world.dealerById(dealerId)),
    ...world.sims.filter(({ orderNo }) => !world.simOrders.findBy('orderNo', orderNo)),
    ...world.boxes.filter(({ invoiceNo }) => invoiceNo && !world.salesInvoices.findBy('invoiceNo', invoiceNo)),
    ...world.deviceServices.filter(({ imeiNo, activationDate }) => !world.device(imeiNo) || activationDate > today()),
    // Nothing is done before it is asked for, or invoiced before it is done.
    ...world.deviceServices.filter(({ request, activationDate }) => activationDate && activationDate < request.date),
    ...world.serviceInvoices.filter(({ invoiceNo, date }) =>
      world.deviceServices.filterBy('invoiceNo', invoiceNo).some(({ activationDate }) => !activationDate || activationDate > date),
    ),
  ];
  expect(broken).toEqual([]);
});

it('follows a device from its box to its renewal', () => {
  const world = createWorld();
  const device = addDevice(world, { dealerId: manufacturerId });
  const card = () => toEsimDevice(world, world.sim(device.iccidNo)!);
  packBox(world, [device], { no: '200001' });
  deliverBoxes(world, world.salesInvoices.findBy('invoiceNo', 'QI-2002')!, ['200001'], today());
  expect(card()).toMatchObject({ serialno: '200001', slotno: '2', dealerid: 'brenk-sa', cardstatus: '' });

  const ask = (kind: 'ca' | 'renewal' | 'topup', validity: string) =>
    requestService(world, { kind, validity, dealerId: 'brenk-sa' }, [device.imeiNo])[0];
  activateService(world, ask('ca', '1 Year'), { activated: '2020-02-29' });
  expect(card()).toMatchObject({ cardstatus: 'Expired', cardenddate: '2021-03-01', renewalno: '0', rowcolor: 'red' });

  const renewal = ask('renewal', '2 Year');
  addComment(world, device, 'Papers received', manufacturerId);
  expect(card()).toMatchObject({
    renewalno: '0',
    renewalmessage: 'Request Already Pending',
    purcomment: 'Papers received',
  });
  activateService(world, renewal, { activated: '2021-01-15' });
  activateService(world, ask('topup', '3 Month'), { activated: '2021-01-15' });
  expect(card()).toMatchObject({ cardactivationdate: '2021-01-15', cardenddate: '2023-06-01', renewalno: '1' });

  removeDevice(world, device);
  expect(world.deviceServices.filterBy('imeiNo', device.imeiNo)).toEqual([]);
});
