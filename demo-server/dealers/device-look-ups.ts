import type { ReportedDevice } from '@app/delar-application/devices/ca-report/ca-report.page';
import type { ProviderRequest } from '@app/delar-application/devices/ca-request/ca-request.page';
import type { FoundCompany, FoundDevice } from '@app/delar-application/devices/check-imei/searches';
import type { HeldDevice } from '@app/delar-application/devices/dealer-imeicheck-details/dealer-imeicheck-details.page';
import type { ActivationRecord } from '@app/delar-application/devices/device-activation-history/device-activation-history.page';
import type { ImeiDetails } from '@app/delar-application/devices/imei-full-details/imei-full-details.page';
import type { CardRequest } from '@app/delar-application/shared/cards/status-history.component';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { removeDevice } from '../world/fleet.ts';
import { commentsAtStage, serviceStatus } from '../world/services.ts';
import { salesInvoiceNoOf } from '../world/supply.ts';
import { contactNumberOf } from '../world/users.ts';
import type { Company, DeviceService, ServiceRequest, World } from '../world.ts';

/** What dealers look up about devices, and the companies that they delete. */
export function deviceLookUps(routes: Routes, world: World) {
  history(routes, world);
  providerRequests(routes, world);
  search(routes, world);
}

const stageName = ({ request: { kind }, stage }: DeviceService) => (kind === 'ca' ? 'CA' : `RE${stage}`);

function history({ web }: Routes, world: World) {
  const cardServices = (imeiNo: string) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).filter(({ request: { kind } }) => kind === 'ca' || kind === 'renewal');

  web.get(openPaths.activationHistory, ({ query }) => {
    const device = world.device(query.imeino);
    if (!device) return [{ message: 'Invalid IMEI No' }];
    return cardServices(query.imeino).map((service): ActivationRecord => ({
      imei: query.imeino,
      iccidno1: device.iccidNo,
      stage: stageName(service),
      requestdate: service.request.date,
      cardactivationdate: service.activationDate,
      cardenddate: service.endDate,
      cardstatus: serviceStatus(service),
      ...commentsAtStage(device, service.stage),
    }));
  });

  web.get('/global/getAllImeiNoDetails', ({ query }): (ImeiDetails & Record<string, string>) | { message: string } => {
    const device = world.device(query.imeiNo);
    if (!device) return { message: 'No Record Found.' };
    const { simNo1, simNo2 } = world.sim(device.iccidNo)!;
    const dealerName = world.dealerById(device.dealerId)!.name;
    return { imeiNo: device.imeiNo, deviceModel: device.model, simNo1, simNo2, dealerName };
  });
  /** The activation is paid with the device. Certificates change nothing for the card. */
  web.get(openPaths.statusHistory, ({ query }) => {
    const device = world.device(query.imeino);
    if (!device) return [];
    return world.deviceServices
      .filterBy('imeiNo', query.imeino)
      .filter(({ request: { kind } }) => kind !== 'certificate')
      .map((service): CardRequest => ({
        requestid: service.request.id,
        requestdate: service.request.date,
        requesteddealer: service.request.dealerId,
        invoiceno: service.request.kind === 'ca' ? salesInvoiceNoOf(world, device) : (service.invoiceNo ?? ''),
        imei: query.imeino,
        commercialactivationdate: service.activationDate,
        cardenddate: service.endDate,
        cardstatus: serviceStatus(service),
        latestcomment: commentsAtStage(device, service.stage).purcomment,
      }));
  });
}

/** Requests for commercial activation, as the dealers and the provider know them. */
function providerRequests({ web }: Routes, world: World) {
  const devicesOf = (requestId: string) =>
    world.deviceServices.filterBy('requestId', requestId).map(service => ({ service, device: world.device(service.imeiNo)! }));
  const distinct = (values: string[]) => [...new Set(values)].filter(Boolean);

  web.get('/sensorise/getCaRequest', ({ query }) =>
    world.serviceRequests
      .filterBy('dealerId', query.dealer)
      .filter(({ kind }) => kind === 'ca')
      .map(({ id }) => id),
  );
  web.get('/sensorise/getDealerCAInvoice', ({ query }) =>
    distinct(devicesOf(query.carequestid).map(({ device }) => salesInvoiceNoOf(world, device))),
  );
  web.get('/sensorise/getInvoiceSerial', ({ query }) =>
    world.boxes.filterBy('invoiceNo', query.invoiceno).map(({ boxNo }) => boxNo),
  );
  web.get(openPaths.activationReport, ({ query }) =>
    devicesOf(query.carequestid)
      .map(({ service, device }): ReportedDevice => ({
        imei: device.imeiNo,
        iccidno: device.iccidNo,
        invoiceno: salesInvoiceNoOf(world, device),
        serialno: device.boxNo,
        requestdate: service.request.date,
        cardactivationdate: service.activationDate,
        cardenddate: service.endDate,
        cardstatus: serviceStatus(service),
      }))
      .filter(
        row =>
          (!query.imeino || row.imei === query.imeino) &&
          (['invoiceno', 'serialno', 'iccidno'] as const).every(key => !query[key] || row[key] === query[key]),
      ),
  );

  /** The provider begins with those that are old enough. */
  const listed = ({ id, dealerId, date }: ServiceRequest): ProviderRequest => {
    const services = world.deviceServices.filterBy('requestId', id);
    const isDone = services.every(({ activationDate }) => activationDate);
    return {
      carequestid: id,
      distributor: dealerId,
      carequestdate: date,
      carequestqty: String(services.length),
      srno: isDone ? `SR${id}` : '',
      srdate: isDone ? (services[0]?.activationDate ?? '') : '',
      srStatus: isDone ? 'Completed' : 'Pending',
    };
  };
  web.get('/sensorise/getSensoriseCARequest', ({ query }) =>
    world.serviceRequests
      .filterBy('kind', 'ca')
      .map(listed)
      .filter(
        row =>
          (!query.carequestno || row.carequestid === query.carequestno) &&
          (!query.srno || row.srno === query.srno) &&
          (!query.srdate || row.srdate === query.srdate) &&
          (!query.srstatus || row.srStatus === query.srstatus),
      ),
  );
  web.get('/sensorise/getSensoriseDownloadICCIDno', ({ query }) =>
    devicesOf(query.carequestid).map(({ device }) => ({ iccidno: device.iccidNo })),
  );
}

function search({ web }: Routes, world: World) {
  web.get('/global/getimeinolist', ({ query }) =>
    world.devices.filterBy('dealerId', query.dealername).map((device): HeldDevice => ({
      imeiNo: device.imeiNo,
      simcardNo: world.sim(device.iccidNo)!.simNo1,
      deviceManufacturer: device.manufacturer,
      deviceModel: device.model,
      currentAgency: device.vin ? '' : device.dealerId,
    })),
  );

  const found = (company: Company): FoundCompany => ({
    companyId: company.id,
    companyName: company.name,
    contact: contactNumberOf(company),
  });
  web.get('/global/searchimei', ({ query }) => {
    const device = world.device(query.imeiNo);
    if (!device) return [];
    const vehicle = world.vehicle(device.vin);
    const { plateNo } = vehicle?.record ?? {};
    const { imeiNo: imei, model, vin, iccidNo } = device;
    return [
      {
        imei,
        vin,
        plateNo,
        companyId: vehicle?.companyId ?? device.companyId,
        simNo: world.sim(iccidNo)!.simNo1,
        model,
      },
    ] satisfies FoundDevice[];
  });
  web.get('/global/searchcontact', ({ query }) => {
    const company = world.companies.map(found).find(({ contact }) => contact === query.contactNo);
    return company ?? { contact: '-' };
  });
  web.get('/global/searchCompany', ({ query }) =>
    world.companies.filter(({ id }) => id.includes(query.companyId)).map(found),
  );
  web.get('/global/getdealercompanylist', ({ query }) =>
    world.companies.filterBy('dealerId', world.dealerBySuffix(query.suffix)?.id).map(({ id }) => id),
  );
  web.delete('/global/delete/company', ({ query }) => {
    const company = world.company(query.companyId);
    if (!company) return 'notdeleted';
    for (const { record } of world.fleet(company.id)) removeDevice(world, world.device(record.imeiNo)!);
    for (const device of world.devices.filterBy('companyId', company.id))
      world.devices.update(device, { companyId: undefined });
    world.companies.remove(company);
    return 'deleted';
  });
}
