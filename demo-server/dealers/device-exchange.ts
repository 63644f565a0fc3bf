/*
 * Registers endpoints that block vehicles, take devices back from dealers, swap one device for
 * another, add new ones and show when each vehicle last reported. A block is stored on the
 * vehicle, while the dealer belongs to the device, so blocking first goes from IMEI to vehicle.
 * Routes that take a list check all of it before the first change, and report the first error
 * found. Setting up the routes also blocks two sample vehicles, so the list of blocked devices has
 * entries from the start. The row builder for replacements is shared with the card search routes.
 */
import type { BlockedDevice } from '@app/delar-application/device-upkeep/device-block/device-block.page';
import type { DeviceLastReport } from '@app/delar-application/devices/device-data-last-received/device-data-last-received.page';
import type { DeviceExchange } from '@app/delar-application/device-upkeep/device-replace-details/device-replace-details.page';
import type { FoundDevice } from '@app/delar-application/device-upkeep/found-devices';
import type { Replacement as ReplacementRow } from '@app/delar-application/shared/cards/replacement';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import { dateDaysAgo, formatDateTime } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { addDevice, giveDeviceToDealer } from '../world/fleet.ts';
import { replaceDevice } from '../world/services.ts';
import type { Replacement, World } from '../world.ts';

/** Adds the routes for blocking, returning, replacing and adding devices, and for checking when they last reported. */
export function deviceExchange(routes: Routes, world: World) {
  addLastReportRoute(routes, world);
  blockSampleVehicles(world);
  addBlockingRoutes(routes, world);
  addReturnRoutes(routes, world);
  addReplacementRoutes(routes, world);
  addDeviceAdditionRoute(routes, world);
}

function addLastReportRoute({ web }: Routes, world: World) {
  web.get(serverPaths.lastReceived, ({ query }) =>
    world.fleet(query.companyid).map(({ record }): DeviceLastReport => {
      // A vehicle's record can hold an IMEI that matches no device, in which case the model and
      // SIM number are sent as empty strings.
      const device = world.device(record.imeiNo);
      return {
        imeino: record.imeiNo,
        plateno: record.plateNo,
        devicemodel: device?.model ?? '',
        simno: world.sim(device?.iccidNo)?.simNo1 ?? '',
        lastreceived: record.lastUpdDate,
        status: record.status,
      };
    }),
  );
}

function blockSampleVehicles(world: World) {
  // Takes the second and third vehicles of this fleet. With `i` at 0 and 1, they are blocked as of
  // 2 and 3 days ago.
  for (const [i, vehicle] of world.fleet('ridge').slice(1, 3).entries()) {
    vehicle.blocked = { date: `${dateDaysAgo(i + 2)} 09:15:00`, by: manufacturerId };
  }
}

function addBlockingRoutes({ web }: Routes, world: World) {
  web.post<{ imei: string }[]>('/site/vehicleuserremoved', ({ query, body }) => {
    // Goes from the IMEI to the device, and from its VIN to the vehicle. An unknown device and one
    // without a vehicle both give no result here.
    const findVehicle = (imei: string) => world.vehicle(world.device(imei)?.vin);
    // Reject the whole list if any of the devices isn't in a vehicle.
    const invalidRow = body.find(({ imei }) => !findVehicle(imei));
    if (invalidRow) return { message: `No vehicle has the IMEI ${invalidRow.imei}` };

    // Any type other than 'disable' removes the block.
    const shouldBlock = query.type === 'disable';
    const vehicles = body.map(({ imei }) => findVehicle(imei)!);
    for (const vehicle of vehicles) {
      // Clearing the field is enough to unblock, since the list of blocked devices keeps only
      // vehicles where it is set.
      vehicle.blocked = shouldBlock ? { date: formatDateTime(new Date()), by: query.disabledby } : undefined;
    }
    // The set makes each company get a single event: blocking five vehicles of two companies emits
    // two. The events follow the loop, so listeners find all of the vehicles already updated.
    const companyIds = new Set(vehicles.map(({ companyId }) => companyId));
    for (const companyId of companyIds) world.events.emit('fleetChanged', companyId);
    return { message: shouldBlock ? 'Successfully Disabled' : 'Successfully Enabled' };
  });

  // `userid` is the company's first user, or empty if the company is unknown or has no users.
  web.get('/site/getvehicleuserremoved', () =>
    world.vehicles
      .filter(({ blocked }) => blocked)
      .map(({ companyId, record, blocked }): BlockedDevice => ({
        companyid: companyId,
        userid: world.company(companyId)?.users[0]?.id ?? '',
        imei: record.imeiNo,
        plateno: record.plateNo,
        disabledby: blocked!.by,
        disableddate: blocked!.date,
      })),
  );
}

/** Adds the routes for returning devices from dealers to the manufacturer's stock. */
function addReturnRoutes({ web }: Routes, world: World) {
  web.get('/esim/getImeiNoDetails', ({ query: { boxno, imeino } }) => {
    // Users can search by IMEI, box number or both. With both, the device must be in that box.
    const devices = imeino ? world.devices.filterBy('imeiNo', imeino) : world.devices.filterBy('boxNo', boxno);
    // Without a box number, the filter lets all devices through. In the rows, `serialno` carries
    // the box number and `dealername` the dealer's id.
    return devices
      .filter(({ boxNo }) => !boxno || boxNo === boxno)
      .map((device): FoundDevice => ({
        imeino: device.imeiNo,
        iccidno1: device.iccidNo,
        iccidno2: world.sim(device.iccidNo)!.iccidNo2,
        vltdsno: device.vltdNo,
        serialno: device.boxNo,
        dealername: device.dealerId,
      }));
  });

  // Returns why a device can't be taken back, or undefined if it can. It must exist, be out of any
  // vehicle and be with a dealer other than the manufacturer.
  const findReturnError = (imeiNo: string) => {
    const device = world.device(imeiNo);
    if (!device) return `Invalid IMEI No ${imeiNo}`;
    if (device.vin) return `The device ${imeiNo} is in a vehicle`;
    return device.dealerId === manufacturerId ? `The device ${imeiNo} is with no dealer` : undefined;
  };
  /** Takes back all of the devices, or none if one of them can't be returned. */
  const returnDevices = (imeiNos: string[], successMessage: string) => {
    // Devices that can be returned give undefined, so `find(Boolean)` picks the first real message
    // in the order of the list.
    const returnError = imeiNos.map(findReturnError).find(Boolean);
    if (returnError) return { message: returnError };
    // Stock is modelled as devices whose dealer is the manufacturer, so taking a device back means
    // giving it to `manufacturerId`.
    for (const imeiNo of imeiNos) giveDeviceToDealer(world, world.device(imeiNo)!, manufacturerId);
    return { message: successMessage };
  };

  // A single device takes the same path as a list of one, but the reply is sent as plain text.
  web.get('/esim/deleteimeino', ({ query }) =>
    jsonAsPlainText(returnDevices([query.imeino], 'Device Successfully Removed')),
  );
  web.post<{ imeino: string }[]>('/esim/deletebulkimeino', ({ body }) => {
    const imeiNos = body.map(({ imeino }) => imeino);
    return returnDevices(imeiNos, 'Devices Successfully Removed');
  });
}

function addReplacementRoutes({ web }: Routes, world: World) {
  web.get('/esim/getAllDeviceReplaced', () =>
    world.replacements.map(replacement => toReplacementRow(world, replacement)),
  );
  // Matches both sides of a replacement, so a device is found whether it was put in or taken out.
  web.get('/esim/getdevicereplaced', ({ query }) =>
    world.replacements
      .filter(({ imeiNo, oldImeiNo }) => query.imei === imeiNo || query.imei === oldImeiNo)
      .map(replacement => toReplacementRow(world, replacement)),
  );

  // The bulk form doesn't say who made the replacement, so `createdBy` is passed on as undefined.
  web.post<DeviceExchange[]>('/esim/replacebulknewdevice', ({ body }) => replaceDevices(world, body));
  web.post<DeviceExchange & { replacedby: string }>(serverPaths.deviceReplacement, ({ body }) =>
    replaceDevices(world, [body], body.replacedby),
  );
}

function addDeviceAdditionRoute({ web }: Routes, world: World) {
  web.post<'dealername' | 'imeino' | 'iccidno'>(serverPaths.deviceAddition, ({ body }) => {
    // Both numbers must be new, because devices are looked up by IMEI and SIMs by ICCID
    // throughout. Nothing is added if either is taken.
    if (world.device(body.imeino)) return { message: 'IMEI No Already Exist' };
    if (world.sim(body.iccidno)) return { message: 'ICCID No Already Exist' };
    addDevice(world, { dealerId: body.dealername, imeiNo: body.imeino }, { iccidNo: body.iccidno });
    return { message: 'Device Added Successfully' };
  });
}

/** Replaces all of the devices, or none if one of them can't be replaced. */
function replaceDevices(world: World, requestedReplacements: DeviceExchange[], replacedBy?: string) {
  const replacementError = requestedReplacements
    .map(replacement => findReplacementError(world, replacement))
    .find(Boolean);
  if (replacementError) return { message: replacementError };
  // Old and new IMEIs go into one list, so a device can't appear in two pairs, even on different
  // sides. Replacing A with B and B with C gives A, B, B, C, where the second B is at index 2 but
  // first occurs at index 1. The check above can't see this, as it tests each pair against the
  // state before any replacement.
  const imeis = requestedReplacements.flatMap(({ oldimeino, newimeino }) => [oldimeino, newimeino]);
  const duplicateImei = imeis.find((imei, i) => imeis.indexOf(imei) < i);
  if (duplicateImei) return { message: `The device ${duplicateImei} is listed twice` };

  for (const { oldimeino, newimeino } of requestedReplacements) {
    replaceDevice(world, world.device(oldimeino)!, world.device(newimeino)!, { createdBy: replacedBy });
  }
  return { message: 'Device Replaced Successfully' };
}

function findReplacementError(world: World, { oldimeino, oldiccidno, newimeino, newiccidno }: DeviceExchange) {
  const oldDevice = world.device(oldimeino);
  const newDevice = world.device(newimeino);
  // Also catches an unknown IMEI, since a missing device has no ICCID to equal the one sent.
  if (oldDevice?.iccidNo !== oldiccidno) return `Invalid IMEI or ICCID No ${oldimeino}`;
  // A device can't replace itself, even if its numbers are right.
  if (newDevice?.iccidNo !== newiccidno || newDevice === oldDevice) return `Invalid IMEI or ICCID No ${newimeino}`;
  // Only the new device has to be out of a vehicle. The old one may still be in use.
  if (newDevice.vin) return `The device ${newimeino} is in a vehicle`;
  // A device that has been replaced can be neither replaced again nor used as the replacement for
  // another.
  return oldDevice.replacedBy || newDevice.replacedBy ? 'Device Already Replaced' : undefined;
}

export function toReplacementRow(world: World, replacement: Replacement): ReplacementRow {
  // The old device has to exist still, along with its SIM, as its numbers have no fallback. Those
  // of the new device become empty strings if it is gone, while its IMEI comes from the
  // replacement itself.
  const oldDevice = world.device(replacement.oldImeiNo)!;
  // The new device may have been deleted since the replacement.
  const newDevice = world.device(replacement.imeiNo);
  return {
    dealername: replacement.dealerId,
    oldiccidno1: oldDevice.iccidNo,
    oldiccidno2: world.sim(oldDevice.iccidNo)!.iccidNo2,
    iccidno1: newDevice?.iccidNo ?? '',
    iccidno2: world.sim(newDevice?.iccidNo)?.iccidNo2 ?? '',
    oldimeino: replacement.oldImeiNo,
    imeino: replacement.imeiNo,
    vltdsno: newDevice?.vltdNo ?? '',
    replaceddate: replacement.date,
    replacedby: replacement.createdBy,
    replacestatus: 'Replaced',
  };
}
