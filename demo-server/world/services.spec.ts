// @vitest-environment node
import { expect, it } from 'vitest';
import { today } from '../stamp.ts';
import { createWorld } from './create-world.ts';
import { maker } from './dealers.ts';
import { addDevice, removeDevice } from './fleet.ts';
import { activate, addComment, esimDevice, request } from './services.ts';
import { deliver, pack } from './supply.ts';

it('begins the same each time, with every record connected', () => {
  const [world, again] = [createWorld(), createWorld()];
  const cards = world.sims.map(sim => esimDevice(world, sim));
  expect(again.sims.map(sim => esimDevice(again, sim))).toEqual(cards);

  const broken = [
    ...world.devices.filter(({ iccidNo, dealerId }) => !world.sim(iccidNo) || !world.dealerById(dealerId)),
    ...world.sims.filter(({ orderNo }) => !world.orders.first('no', orderNo)),
    ...world.boxes.filter(({ invoiceNo }) => invoiceNo && !world.salesInvoices.first('no', invoiceNo)),
    ...world.services.filter(({ imeiNo, activated }) => !world.device(imeiNo) || activated > today()),
    // Nothing is done before it is asked for, or invoiced before it is done.
    ...world.services.filter(({ request, activated }) => activated && activated < request.date),
    ...world.serviceInvoices.filter(({ no, date }) =>
      world.services.of('invoiceNo', no).some(({ activated }) => !activated || activated > date),
    ),
  ];
  expect(broken).toEqual([]);
});

it('follows a device from its box to its renewal', () => {
  const world = createWorld();
  const device = addDevice(world, { dealerId: maker });
  const card = () => esimDevice(world, world.sim(device.iccidNo)!);
  pack(world, [device], { no: '200001' });
  deliver(world, world.salesInvoices.first('no', 'QI-2002')!, ['200001'], today());
  expect(card()).toMatchObject({ serialno: '200001', slotno: '2', dealerid: 'brenk-sa', cardstatus: '' });

  const ask = (kind: 'ca' | 'renewal' | 'topup', validity: string) =>
    request(world, { kind, validity, dealerId: 'brenk-sa' }, [device.imeiNo])[0];
  activate(world, ask('ca', '1 Year'), { activated: '2020-02-29' });
  expect(card()).toMatchObject({ cardstatus: 'Expired', cardenddate: '2021-03-01', renewalno: '0', rowcolor: 'red' });

  const renewal = ask('renewal', '2 Year');
  addComment(world, device, 'Papers received', maker);
  expect(card()).toMatchObject({
    renewalno: '0',
    renewalmessage: 'Request Already Pending',
    purcomment: 'Papers received',
  });
  activate(world, renewal, { activated: '2021-01-15' });
  activate(world, ask('topup', '3 Month'), { activated: '2021-01-15' });
  expect(card()).toMatchObject({ cardactivationdate: '2021-01-15', cardenddate: '2023-06-01', renewalno: '1' });

  removeDevice(world, device);
  expect(world.services.of('imeiNo', device.imeiNo)).toEqual([]);
});
