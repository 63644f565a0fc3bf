import type { BlockedDevice } from '@app/delar-application/device-upkeep/device-block/device-block.page';
import type { LastData } from '@app/delar-application/devices/device-data-last-received/device-data-last-received.page';
import type { Exchange } from '@app/delar-application/device-upkeep/device-replace-details/device-replace-details.page';
import type { FoundDevice } from '@app/delar-application/device-upkeep/found-devices';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { dateDaysAgo, formatDateTime } from '../dates.ts';
import { manufacturerId } from '../world/dealers.ts';
import { addDevice, giveDeviceToDealer } from '../world/fleet.ts';
import { replaceDevice } from '../world/services.ts';
import type { World } from '../world.ts';
import { replacement } from './device-cards.ts';

/** What happens to devices in use: they report, are blocked, replaced and taken back. */
export function deviceExchange(routes: Routes, world: World) {
  reports(routes, world);
  blocking(routes, world);
  returns(routes, world);
  replacing(routes, world);
}

function reports({ web }: Routes, world: World) {
  web.get(openPaths.lastReceived, ({ query }) =>
    world.fleet(query.companyid).map(({ record }): LastData => {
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

function blocking({ web }: Routes, world: World) {
  for (const [i, vehicle] of world.fleet('ridge').slice(1, 3).entries()) {
    vehicle.blocked = { date: `${dateDaysAgo(i + 2)} 09:15:00`, by: manufacturerId };
  }

  /** One unknown device refuses the whole list. */
  web.post<{ imei: string }[]>('/site/vehicleuserremoved', ({ query, body }) => {
    const vehicles = body.map(({ imei }) => world.vehicle(world.device(imei)?.vin));
    const unknown = vehicles.indexOf(undefined);
    if (unknown >= 0) return { message: `No vehicle has the IMEI ${body[unknown].imei}` };
    const isBlocked = query.type === 'disable';
    for (const vehicle of vehicles)
      vehicle!.blocked = isBlocked ? { date: formatDateTime(new Date()), by: query.disabledby } : undefined;
    for (const companyId of new Set(vehicles.map(vehicle => vehicle!.companyId))) world.events.emit('fleetChanged', companyId);
    return { message: isBlocked ? 'Successfully Disabled' : 'Successfully Enabled' };
  });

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

/** A device that is taken back is the maker's again. */
function returns({ web }: Routes, world: World) {
  web.get('/esim/getImeiNoDetails', ({ query: { boxno, imeino } }) =>
    (imeino ? world.devices.filterBy('imeiNo', imeino) : world.devices.filterBy('boxNo', boxno))
      .filter(({ boxNo }) => !boxno || boxNo === boxno)
      .map((device): FoundDevice => ({
        imeino: device.imeiNo,
        iccidno1: device.iccidNo,
        iccidno2: world.sim(device.iccidNo)!.iccidNo2,
        vltdsno: device.vltdNo,
        serialno: device.boxNo,
        dealername: device.dealerId,
      })),
  );

  const refusal = (imeiNo: string) => {
    const device = world.device(imeiNo);
    if (!device) return `Invalid IMEI No ${imeiNo}`;
    if (device.vin) return `The device ${imeiNo} is in a vehicle`;
    return device.dealerId === manufacturerId ? `The device ${imeiNo} is with no dealer` : '';
  };
  /** One that can't go refuses the whole list. */
  const takeBack = (imeiNos: string[], said: string) => {
    const message = imeiNos.map(refusal).find(Boolean);
    if (message) return { message };
    for (const imeiNo of imeiNos) giveDeviceToDealer(world, world.device(imeiNo)!, manufacturerId);
    return { message: said };
  };
  web.get('/esim/deleteimeino', ({ query }) => JSON.stringify(takeBack([query.imeino], 'Device Successfully Removed')));
  web.post<{ imeino: string }[]>('/esim/deletebulkimeino', ({ body }) =>
    takeBack(
      body.map(({ imeino }) => imeino),
      'Devices Successfully Removed',
    ),
  );
}

function replacing({ web }: Routes, world: World) {
  web.get('/esim/getAllDeviceReplaced', () => world.replacements.map(each => replacement(world, each)));
  web.get('/esim/getdevicereplaced', ({ query }) =>
    world.replacements
      .filter(({ imeiNo, oldImeiNo }) => [imeiNo, oldImeiNo].includes(query.imei))
      .map(each => replacement(world, each)),
  );

  const refusal = ({ oldimeino, oldiccidno, newimeino, newiccidno }: Exchange) => {
    const [former, device] = [world.device(oldimeino), world.device(newimeino)];
    if (former?.iccidNo !== oldiccidno) return `Invalid IMEI or ICCID No ${oldimeino}`;
    if (device?.iccidNo !== newiccidno || device === former) return `Invalid IMEI or ICCID No ${newimeino}`;
    if (device.vin) return `The device ${newimeino} is in a vehicle`;
    return former.replacedBy || device.replacedBy ? 'Device Already Replaced' : '';
  };
  const exchange = (rows: Exchange[], by?: string) => {
    const imeis = rows.flatMap(({ oldimeino, newimeino }) => [oldimeino, newimeino]);
    const twice = imeis.find((imei, i) => imeis.indexOf(imei) < i);
    const message = rows.map(refusal).find(Boolean) ?? (twice && `The device ${twice} is listed twice`);
    if (message) return { message };
    for (const { oldimeino, newimeino } of rows) {
      replaceDevice(world, world.device(oldimeino)!, world.device(newimeino)!, undefined, by);
    }
    return { message: 'Device Replaced Successfully' };
  };
  web.post<Exchange[]>('/esim/replacebulknewdevice', ({ body }) => exchange(body));
  web.post<Exchange & { replacedby: string }>(openPaths.deviceReplacement, ({ body }) =>
    exchange([body], body.replacedby),
  );
  web.post<'dealername' | 'imeino' | 'iccidno'>(openPaths.deviceAddition, ({ body }) => {
    if (world.device(body.imeino)) return { message: 'IMEI No Already Exist' };
    if (world.sim(body.iccidno)) return { message: 'ICCID No Already Exist' };
    addDevice(world, { dealerId: body.dealername, imeiNo: body.imeino }, { iccidNo: body.iccidno });
    return { message: 'Device Added Successfully' };
  });
}
