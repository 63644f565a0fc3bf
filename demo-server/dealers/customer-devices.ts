import type { AssignedDevice } from '@app/delar-application/esim-customers/esim-customer-ca-details/assign-dealer.component';
import type { DealerOrVehicle } from '@app/delar-application/esim-customers/esim-customer-ca-details/dealer-details.component';
import type { NewVehicle } from '@app/delar-application/esim-customers/esim-customer-ca-details/new-vehicle';
import type {
  CertificateResponse,
  FitmentCertificate,
  SavedCertificate,
} from '@app/delar-application/shared/fitment-certificate/certificate';
import type { Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { addCompany, installDevice } from '../world/fleet.ts';
import { activationStage } from '../world/services.ts';
import type { StoredCertificate, World } from '../world.ts';

/** Adds endpoints that issue fitment certificates, install devices in vehicles, and look up a device's dealer. */
export function customerDevices(routes: Routes, world: World) {
  addCertificateRoutes(routes, world);
  addVehicleRoutes(routes, world);
  addDealerRoutes(routes, world);
}

function addCertificateRoutes({ web }: Routes, world: World) {
  /** Finds the certificate for one of the device's renewals, or for its activation if `renewalNo` is empty. */
  const findCertificate = (imei: string, renewalNo = '') =>
    world.fitmentCertificates.filterBy('imeiNo', imei).find(({ stage }) => stage === Number(renewalNo));

  web.get('/global/getCertificateDetails', ({ query }): CertificateResponse => {
    const device = world.device(query.imei);
    if (!device) return { message: 'Invalid IMEI No' };
    const certificate = findCertificate(device.imeiNo, query.renewalno);
    if (certificate) {
      return {
        message: 'Certificate Already generated',
        certificatedetails: formatCertificate(certificate),
        plateno: certificate.plateNo,
        imei: device.imeiNo,
        engineno: certificate.engineNo,
        chassisno: certificate.chassisNo,
        serviceengineername: certificate.engineer,
        paniccount: certificate.panicButtons,
      };
    }

    // Prefill the form for a new certificate with the vehicle's data, and with the device's previous certificate for
    // that vehicle, if there is one.
    const vehicle = world.vehicle(device.vin)?.record;
    const previousCertificate = world.fitmentCertificates
      .filterBy('imeiNo', device.imeiNo)
      .findLast(({ plateNo }) => plateNo === vehicle?.plateNo);
    return {
      message: '',
      plateno: vehicle?.plateNo ?? '',
      imei: device.imeiNo,
      engineno: previousCertificate?.engineNo ?? '',
      chassisno: previousCertificate?.chassisNo ?? vehicle?.vin ?? '',
      serviceengineername: '',
      paniccount: previousCertificate?.panicButtons ?? '',
    };
  });

  web.post<SavedCertificate>('/global/saveCertificateDetails', ({ body }): CertificateResponse => {
    if (!world.device(body.imei)) return { message: 'Invalid IMEI No' };
    const replacedCertificate = findCertificate(body.imei, body.renewalno);
    if (replacedCertificate) world.fitmentCertificates.remove(replacedCertificate);
    const certificate = world.fitmentCertificates.add({
      imeiNo: body.imei,
      stage: Number(body.renewalno ?? activationStage),
      centre: world.dealerById(body.createdby)?.name ?? '',
      plateNo: body.plateno,
      chassisNo: body.chassisno,
      engineNo: body.engineno,
      engineer: body.serviceengineer,
      panicButtons: String(body.panicCount),
      date: today(),
      createdBy: body.createdby,
      otherFields: replacedCertificate?.otherFields ?? {},
    });
    return { message: 'Certificate Saved Successfully', certificatedetails: formatCertificate(certificate) };
  });
}

const formatCertificate = (certificate: StoredCertificate) =>
  JSON.stringify({
    CenterName: certificate.centre,
    ChassisNo: certificate.chassisNo,
    EngineNo: certificate.engineNo,
    RegistraionNo: certificate.plateNo,
    paniccount: certificate.panicButtons,
  } satisfies FitmentCertificate);

function addVehicleRoutes({ web }: Routes, world: World) {
  const findDeviceError = (imei: string) => {
    const device = world.device(imei);
    if (!device) return 'Invalid IMEI No';
    return device.vin ? 'ImeiNo Already Exist' : undefined;
  };

  web.get('/site/getvehiclevalidation', ({ query }) => ({ message: findDeviceError(query.imei) ?? 'success' }));

  web.post<NewVehicle>('/site/NewVehicleCreation', ({ body }) => {
    const { companyId, imeiNo, plateNo, contactNo, icon } = body;
    const deviceError = findDeviceError(imeiNo);
    if (deviceError) return { message: deviceError };
    if (world.vehicles.some(({ record }) => record.plateNo === plateNo)) return { message: 'PlateNo Already Exist' };

    const device = world.device(imeiNo)!;
    if (!world.company(companyId)) {
      if (!contactNo) return { message: 'Invalid Company' };
      addPrivateCustomer(world, companyId, contactNo, device.dealerId);
    }
    installDevice(world, device, { companyId, vin: createVin(world, companyId), plateNo, icon });
    return { message: 'Added Successfully' };
  });
}

/** Adds a company for a private customer, who logs in with their phone number. */
function addPrivateCustomer(world: World, companyId: string, phone: string, dealerId: string) {
  const login = { id: companyId, password: companyId };
  const company = addCompany(world, companyId, companyId, dealerId, login);
  company.phone = phone;
}

/** Generates an unused VIN from the company's id and a number. */
const createVin = ({ vehicles }: World, companyId: string) =>
  vehicles.nextUnused('vin', number => `${companyId}${number}`, 100 + vehicles.filterBy('companyId', companyId).length);

function addDealerRoutes({ web }: Routes, world: World) {
  web.get('/esim/getIMEIDealerDetail', ({ query }): DealerOrVehicle[] => {
    const device = world.device(query.imeino);
    if (!device) return [];
    const { simNo1: sim1, simNo2: sim2 } = world.sim(device.iccidNo)!;
    const dealer = world.dealerById(device.dealerId)!;
    const dealerRow = {
      id: dealer.code,
      providerName: dealer.name,
      contactNo: '',
      sim1,
      sim2,
      emailId: `office@${dealer.companyId}.example`,
      companyId: dealer.companyId,
      plateno: '',
    };
    const vehicle = world.vehicle(device.vin);
    if (!vehicle) return [dealerRow];
    return [dealerRow, { ...dealerRow, companyId: vehicle.companyId, plateno: vehicle.record.plateNo }];
  });

  web.post<{ imei: string }[]>('/esim/getAssignimei', ({ body }) =>
    body.map(({ imei }): AssignedDevice => ({
      imei,
      assigndealer: world.dealerById(world.device(imei)?.dealerId)?.name ?? '',
    })),
  );
}
