import { formatDate, dateDaysAgo, daysFromNow, formatDateTime, addYear } from '../dates.ts';
import { World } from '../world.ts';
import { createDealers, manufacturerId } from './dealers.ts';
import { addCompany, addDevice, addFleet, giveDeviceToDealer } from './fleet.ts';
import { addHauliers } from './hauliers.ts';
import { addServiceHistory } from './service-history.ts';
import { fillSchool } from './school-beginnings.ts';
import { defaultDetails } from './users.ts';
import { addSimOrders, addSupply, devicesBoughtBy } from './supply.ts';

/** The same world each time. Its vehicles stand still until somebody lets time pass. */
export function createWorld(): World {
  const world = new World();
  createDealers().forEach(world.dealers.add);

  const acme = addCompany(world, 'acme', 'Acme Haulage', 'north', { id: 'u1', password: 'fleet-demo' });
  for (const firstName of ['Asha', 'Ravi', 'Meera']) {
    const id = firstName.toLowerCase();
    acme.users.push({ ...acme.users[0], id, email: `${id}@acme.example`, details: { ...defaultDetails, firstName } });
  }
  // The last one's form was filled in by halves.
  Object.assign(acme.users[3].details!, { addressLine1: '', addressCity: '', countryCode: '' });
  addFleet(world, 'acme', 40);
  for (const [i, vehicle] of world.fleet('acme').entries()) vehicle.managerIds = [acme.users[1 + (i % 3)].id];
  addCompany(world, 'globex', 'Globex');
  addFleet(world, 'globex', 2);
  addCompany(world, 'harbour', 'Harbour Depot', 'qenta-sa');
  const school = addCompany(world, 'lotus', 'Lotus Public School');
  school.application = 'school';
  school.users[0].initialPage = 'Students';
  addFleet(world, 'lotus', 3, ['BUS']);
  fillSchool(world);

  // People who log in with their phones. An account's id is the number it was made with; the second has a new one.
  for (const [id, phone] of [
    ['9000000011', '9000000011'],
    ['9000000013', '9000000012'],
  ]) {
    addCompany(world, id, `Account ${id}`, 'north', { id, password: id }).phone = phone;
    addFleet(world, id, 3, ['BIKE', 'CAR']);
  }

  for (let i = 0; i < 240; i++) addDevice(world, { dealerId: world.dealers[i % 3].id });
  addSupply(world);
  addCustomers(world);
  // Where new customers look around.
  addCompany(world, 'halbrookdemo', 'Halbrook Demo');
  addFleet(world, 'halbrookdemo', 4);
  addHauliers(world);
  fitDevices(world);
  addSimOrders(world);
  addServiceHistory(world);
  return world;
}

const day = 86_400_000;

/** Devices went into vehicles soon after their delivery, and some only in the last weeks. */
function fitDevices(world: World) {
  for (const { id } of world.companies) {
    const isNewCustomer = ['9000000013', 'ferry', 'ridge'].includes(id);
    for (const [i, vehicle] of world.fleet(id).entries()) {
      const { boxNo, slotNo } = world.device(vehicle.record.imeiNo)!;
      const invoice = world.salesInvoices.findBy('invoiceNo', world.boxes.findBy('boxNo', boxNo)?.invoiceNo);
      const delivered = invoice?.deliveries.find(delivery => delivery.slotNo === slotNo)?.date ?? dateDaysAgo(345);
      const fitted = isNewCustomer
        ? daysFromNow(-0.01 - ((i * 7) % 50))
        : new Date(Date.parse(`${delivered} 10:24`) + 6 * day);
      vehicle.installedAt = formatDateTime(fitted);
      if (isNewCustomer)
        Object.assign(vehicle.record, { warrantyExpiryDate: addYear(formatDate(fitted)), warrantyExpiry: true });
    }
  }
}

/** Hands part of the stock on, and gives the maker and a sub-dealer customers of their own. */
function addCustomers(world: World) {
  for (const [i, device] of devicesBoughtBy(world, 'north', 'QI-1010').slice(0, 24).entries()) {
    giveDeviceToDealer(world, device, ['east', 'hill', 'quay', 'pier'][i % 4]);
  }

  for (const [id, name, dealerId, vehicles] of [
    ['ridge', 'Ridge Works', manufacturerId, 14],
    ['ferry', 'Ferry Street Cabs', 'hill', 5],
  ] as const) {
    addCompany(world, id, name, dealerId);
    addFleet(world, id, vehicles);
  }
}
