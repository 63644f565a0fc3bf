import { addYear, dateDaysAgo, daysFromNow, formatDate, formatDateTime } from '../dates.ts';
import { World, type Vehicle } from '../world.ts';
import { addSchoolData } from './create-school.ts';
import { createDealers, manufacturerId } from './dealers.ts';
import { addCompany, addDevice, addFleet, giveDeviceToDealer } from './fleet.ts';
import { addHauliers } from './hauliers.ts';
import { addServiceHistory } from './service-history.ts';
import { addSimOrders, packAndSellDevices, listBoughtDevices } from './supply.ts';
import { defaultUserDetails } from './users.ts';

/**
 * Creates most of the initial data. The functions in `areas` add the rest. The data is the same every time, except that
 * its dates are relative to today. Don't reorder the steps: later ones build on earlier ones, and they share a random
 * number generator, so the data would change.
 */
export function createWorld(): World {
  const world = new World();
  for (const dealer of createDealers()) world.dealers.add(dealer);
  addFleetOwners(world);
  addSchool(world);
  addPhoneAccounts(world);
  addDevicesInStock(world);
  packAndSellDevices(world);
  addSubDealersAndCustomers(world);
  addHauliers(world);
  setInstallationDates(world);
  addSimOrders(world);
  addServiceHistory(world);
  return world;
}

function addFleetOwners(world: World) {
  const acme = addCompany(world, 'acme', 'Acme Haulage', 'north', { id: 'u1', password: 'fleet-demo' });
  const [owner] = acme.users;
  const fleetManagers = ['Asha', 'Ravi', 'Meera'].map(firstName => {
    const id = firstName.toLowerCase();
    return { ...owner, id, email: `${id}@acme.example`, details: { ...defaultUserDetails, firstName } };
  });
  const [, , managerWithoutAddress] = fleetManagers;
  Object.assign(managerWithoutAddress.details, { addressLine1: '', addressCity: '', countryCode: '' });
  acme.users.push(...fleetManagers);
  addFleet(world, 'acme', 40);
  for (const [i, vehicle] of world.fleet('acme').entries()) vehicle.managerIds = [fleetManagers[i % 3].id];

  addCompany(world, 'globex', 'Globex');
  addFleet(world, 'globex', 2);
  addCompany(world, 'harbour', 'Harbour Depot', manufacturerId);
}

function addSchool(world: World) {
  const school = addCompany(world, 'lotus', 'Lotus Public School');
  school.application = 'school';
  school.users[0].initialPage = 'Students';
  addFleet(world, 'lotus', 3, ['BUS']);
  addSchoolData(world);
}

/**
 * Adds companies whose users log in with a phone number. The company ID is the number they signed up with. The second
 * company has changed its number since then.
 */
function addPhoneAccounts(world: World) {
  for (const { id, phone } of [
    { id: '9000000011', phone: '9000000011' },
    { id: '9000000013', phone: '9000000012' },
  ]) {
    const company = addCompany(world, id, `Account ${id}`, 'north', { id, password: id });
    company.phone = phone;
    addFleet(world, id, 3, ['BIKE', 'CAR']);
  }
}

function addDevicesInStock(world: World) {
  const dealers = world.dealers.slice(0, 3);
  for (let i = 0; i < 80; i++) {
    for (const dealer of dealers) addDevice(world, { dealerId: dealer.id });
  }
}

/** Moves some devices from the dealer "north" to its sub-dealers, and adds more customers. */
function addSubDealersAndCustomers(world: World) {
  const devices = listBoughtDevices(world, 'north', 'QI-1010').slice(0, 24);
  const subDealerIds = ['east', 'hill', 'quay', 'pier'];
  for (const [i, device] of devices.entries()) giveDeviceToDealer(world, device, subDealerIds[i % subDealerIds.length]);

  addCompany(world, 'ridge', 'Ridge Works', manufacturerId);
  addFleet(world, 'ridge', 14);
  addCompany(world, 'ferry', 'Ferry Street Cabs', 'hill');
  addFleet(world, 'ferry', 5);
  // This is the only company whose preferred zones the app shows on the track history map.
  addCompany(world, 'halbrookdemo', 'Halbrook Demo');
  addFleet(world, 'halbrookdemo', 4);
}

function setInstallationDates(world: World) {
  const newCustomerIds = ['9000000013', 'ferry', 'ridge'];
  for (const { id } of world.companies) {
    const vehicles = world.fleet(id);
    const isNewCustomer = newCustomerIds.includes(id);
    if (isNewCustomer) setRecentInstallationDates(vehicles);
    else setInstallationDatesAfterDelivery(world, vehicles);
  }
}

/** Spreads the installations over the last 50 days. Each warranty starts on the day of the installation. */
function setRecentInstallationDates(vehicles: Vehicle[]) {
  for (const [i, vehicle] of vehicles.entries()) {
    const fullDaysAgo = (i * 7) % 50;
    // The extra 0.01 days put even the latest installation about 15 minutes in the past.
    const installedAt = daysFromNow(-0.01 - fullDaysAgo);
    vehicle.installedAt = formatDateTime(installedAt);
    vehicle.record.warrantyExpiryDate = addYear(formatDate(installedAt));
    vehicle.record.warrantyExpiry = true;
  }
}

function setInstallationDatesAfterDelivery(world: World, vehicles: Vehicle[]) {
  const sixDays = 6 * 86_400_000;
  for (const vehicle of vehicles) {
    const deliveredAt = Date.parse(`${findDeliveryDate(world, vehicle.record.imeiNo)} 10:24`);
    vehicle.installedAt = formatDateTime(new Date(deliveredAt + sixDays));
  }
}

function findDeliveryDate(world: World, imeiNo: string) {
  const { boxNo, slotNo } = world.device(imeiNo)!;
  const invoice = world.salesInvoices.findBy('invoiceNo', world.boxes.findBy('boxNo', boxNo)?.invoiceNo);
  const delivery = invoice?.deliveries.find(delivery => delivery.slotNo === slotNo);
  // Some devices weren't delivered in a box.
  return delivery?.date ?? dateDaysAgo(345);
}
