import type { ReportedDevice } from '@app/delar-application/devices/ca-report/ca-report.page';
import type { ProviderRequest } from '@app/delar-application/devices/ca-request/ca-request.page';
import type { FoundCompany, FoundDevice } from '@app/delar-application/devices/check-imei/searches';
import type { DealerDevice } from '@app/delar-application/devices/dealer-imeicheck-details/dealer-imeicheck-details.page';
import type { ActivationRecord } from '@app/delar-application/devices/device-activation-history/device-activation-history.page';
import type { ImeiDetails } from '@app/delar-application/devices/imei-full-details/imei-full-details.page';
import type { CardHistoryEntry } from '@app/delar-application/shared/cards/status-history.component';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { removeDevice, unassignDeviceFromCompany } from '../world/fleet.ts';
import { getCommentsAtStage, getServiceStatus } from '../world/services.ts';
import { findSalesInvoiceNo } from '../world/supply.ts';
import { getContactNumber } from '../world/users.ts';
import type { Company, ServiceRequest, World } from '../world.ts';

/** Adds the routes for looking up devices, their card history and customers' companies, and for deleting companies. */
export function deviceLookUps(routes: Routes, world: World) {
  addHistoryRoutes(routes, world);
  addActivationReportRoutes(routes, world);
  addProviderRequestRoutes(routes, world);
  addDeviceSearchRoutes(routes, world);
  addCompanyRoutes(routes, world);
}

function addHistoryRoutes({ web }: Routes, world: World) {
  web.get(serverPaths.activationHistory, ({ query }) => {
    const device = world.device(query.imeino);
    if (!device) return [{ message: 'Invalid IMEI No' }];
    return world.deviceServices
      .filterBy('imeiNo', query.imeino)
      .filter(({ request: { kind } }) => kind === 'activation' || kind === 'renewal')
      .map((service): ActivationRecord => ({
        imei: query.imeino,
        iccidno1: device.iccidNo,
        stage: service.request.kind === 'activation' ? 'CA' : `RE${service.stage}`,
        requestdate: service.request.date,
        cardactivationdate: service.activationDate,
        cardenddate: service.endDate,
        cardstatus: getServiceStatus(service),
        ...getCommentsAtStage(device, service.stage),
      }));
  });

  web.get(serverPaths.statusHistory, ({ query }) => {
    const device = world.device(query.imeino);
    if (!device) return [];
    return world.deviceServices
      .filterBy('imeiNo', query.imeino)
      .filter(({ request: { kind } }) => kind !== 'certificate')
      .map((service): CardHistoryEntry => {
        const isIncludedInDevicePrice = service.request.kind === 'activation';
        const invoiceNo = isIncludedInDevicePrice ? findSalesInvoiceNo(world, device) : service.invoiceNo;
        return {
          requestid: service.request.id,
          requestdate: service.request.date,
          requesteddealer: service.request.dealerId,
          invoiceno: invoiceNo ?? '',
          imei: query.imeino,
          commercialactivationdate: service.activationDate,
          cardenddate: service.endDate,
          cardstatus: getServiceStatus(service),
          latestcomment: getCommentsAtStage(device, service.stage).purcomment,
        };
      });
  });
}

/**
 * Adds the routes for the activation report: the devices in a request, and the requests, sales invoices and boxes to
 * filter them by.
 */
function addActivationReportRoutes({ web }: Routes, world: World) {
  web.get('/sensorise/getCaRequest', ({ query }) =>
    world.serviceRequests
      .filterBy('dealerId', query.dealer)
      .filter(({ kind }) => kind === 'activation')
      .map(({ id }) => id),
  );
  web.get('/sensorise/getDealerCAInvoice', ({ query }) => {
    const invoiceNos = listServicesWithDevices(world, query.carequestid).map(({ device }) =>
      findSalesInvoiceNo(world, device),
    );
    return [...new Set(invoiceNos)].filter(Boolean);
  });
  web.get('/sensorise/getInvoiceSerial', ({ query }) =>
    world.boxes.filterBy('invoiceNo', query.invoiceno).map(({ boxNo }) => boxNo),
  );
  web.get(serverPaths.activationReport, ({ query }) =>
    listServicesWithDevices(world, query.carequestid)
      .map(({ service, device }): ReportedDevice => ({
        imei: device.imeiNo,
        iccidno: device.iccidNo,
        invoiceno: findSalesInvoiceNo(world, device),
        serialno: device.boxNo,
        requestdate: service.request.date,
        cardactivationdate: service.activationDate,
        cardenddate: service.endDate,
        cardstatus: getServiceStatus(service),
      }))
      .filter(
        row =>
          matchesFilter(row.imei, query.imeino) &&
          matchesFilter(row.invoiceno, query.invoiceno) &&
          matchesFilter(row.serialno, query.serialno) &&
          matchesFilter(row.iccidno, query.iccidno),
      ),
  );
}

/**
 * Adds the routes for activation requests, each with the provider's service request (SR) for it. The SR number and date
 * stay empty until every card in the request has been activated.
 */
function addProviderRequestRoutes({ web }: Routes, world: World) {
  web.get('/sensorise/getSensoriseCARequest', ({ query }) =>
    world.serviceRequests
      .filterBy('kind', 'activation')
      .map(request => toProviderRequest(world, request))
      .filter(
        row =>
          matchesFilter(row.carequestid, query.carequestno) &&
          matchesFilter(row.srno, query.srno) &&
          matchesFilter(row.srdate, query.srdate) &&
          matchesFilter(row.srStatus, query.srstatus),
      ),
  );
  web.get('/sensorise/getSensoriseDownloadICCIDno', ({ query }) =>
    listServicesWithDevices(world, query.carequestid).map(({ device }) => ({ iccidno: device.iccidNo })),
  );
}

function toProviderRequest(world: World, { id, dealerId, date }: ServiceRequest): ProviderRequest {
  const services = world.deviceServices.filterBy('requestId', id);
  const isCompleted = services.every(({ activationDate }) => activationDate);
  return {
    carequestid: id,
    distributor: dealerId,
    carequestdate: date,
    carequestqty: String(services.length),
    srno: isCompleted ? `SR${id}` : '',
    srdate: isCompleted ? (services[0]?.activationDate ?? '') : '',
    srStatus: isCompleted ? 'Completed' : 'Pending',
  };
}

const listServicesWithDevices = (world: World, requestId: string) =>
  world.deviceServices
    .filterBy('requestId', requestId)
    .map(service => ({ service, device: world.device(service.imeiNo)! }));

/** An empty filter matches every value. */
const matchesFilter = (value: string, filter?: string) => !filter || value === filter;

function addDeviceSearchRoutes({ web }: Routes, world: World) {
  web.get('/global/getAllImeiNoDetails', ({ query }): (ImeiDetails & Record<string, string>) | { message: string } => {
    const device = world.device(query.imeiNo);
    if (!device) return { message: 'No Record Found.' };
    const { simNo1, simNo2 } = world.sim(device.iccidNo)!;
    const dealerName = world.dealerById(device.dealerId)!.name;
    return { imeiNo: device.imeiNo, deviceModel: device.model, simNo1, simNo2, dealerName };
  });

  web.get('/global/getimeinolist', ({ query }) =>
    world.devices.filterBy('dealerId', query.dealername).map((device): DealerDevice => ({
      imeiNo: device.imeiNo,
      simcardNo: world.sim(device.iccidNo)!.simNo1,
      deviceManufacturer: device.manufacturer,
      deviceModel: device.model,
      currentAgency: device.vin ? '' : device.dealerId,
    })),
  );

  web.get('/global/searchimei', ({ query }): FoundDevice[] => {
    const device = world.device(query.imeiNo);
    if (!device) return [];
    const vehicle = world.vehicle(device.vin);
    return [
      {
        imei: device.imeiNo,
        vin: device.vin,
        plateNo: vehicle?.record.plateNo,
        companyId: vehicle?.companyId ?? device.companyId,
        simNo: world.sim(device.iccidNo)!.simNo1,
        model: device.model,
      },
    ];
  });
}

function addCompanyRoutes({ web }: Routes, world: World) {
  const toFoundCompany = (company: Company): FoundCompany => ({
    companyId: company.id,
    companyName: company.name,
    contact: getContactNumber(company),
  });

  web.get('/global/searchcontact', ({ query }) => {
    const company = world.companies.find(company => getContactNumber(company) === query.contactNo);
    return company ? toFoundCompany(company) : { contact: '-' };
  });
  web.get('/global/searchCompany', ({ query }) =>
    world.companies.filter(({ id }) => id.includes(query.companyId)).map(toFoundCompany),
  );
  web.get('/global/getdealercompanylist', ({ query }) =>
    world.companies.filterBy('dealerId', world.dealerByCode(query.suffix)?.id).map(({ id }) => id),
  );

  web.delete('/global/delete/company', ({ query }) => {
    const company = world.company(query.companyId);
    if (!company) return 'notdeleted';
    const installedDevices = world.fleet(company.id).map(({ record }) => world.device(record.imeiNo)!);
    for (const device of installedDevices) removeDevice(world, device);
    const unusedDevices = world.devices.filterBy('companyId', company.id);
    for (const device of unusedDevices) unassignDeviceFromCompany(world, device);
    world.companies.remove(company);
    return 'deleted';
  });
}
