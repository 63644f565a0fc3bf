import type { AssignedDevice } from '@app/delar-application/esim-customers/esim-customer-ca-details/assign-dealer.component';
import type { DealerDetail } from '@app/delar-application/esim-customers/esim-customer-ca-details/dealer-details.component';
import type { NewVehicle } from '@app/delar-application/esim-customers/esim-customer-ca-details/new-vehicle';
import type {
  CertificateAnswer,
  FitmentCertificate,
  SavedCertificate,
} from '@app/delar-application/shared/fitment-certificate/certificate';
import type { Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { addCompany, installDevice } from '../world/fleet.ts';
import type { StoredCertificate, World } from '../world.ts';

/** What becomes of a device at the customer's: its certificate, its vehicle, and who has it. */
export function customerDevices({ web }: Routes, world: World) {
  const certificateOf = (imei: string, renewalno = '') =>
    world.fitmentCertificates.filterBy('imeiNo', imei).find(({ stage }) => stage === Number(renewalno));
  const composed = (certificate: StoredCertificate) =>
    JSON.stringify({
      CenterName: certificate.centre,
      ChassisNo: certificate.chassisNo,
      EngineNo: certificate.engineNo,
      RegistraionNo: certificate.plateNo,
      paniccount: certificate.panicButtons,
    } satisfies FitmentCertificate);

  web.get('/global/getCertificateDetails', ({ query }): CertificateAnswer => {
    const device = world.device(query.imei);
    if (!device) return { message: 'Invalid IMEI No' };
    const certificate = certificateOf(query.imei, query.renewalno);
    const vehicle = world.vehicle(device.vin)?.record;
    // That of a renewal is for the same vehicle as the one before.
    const former = world.fitmentCertificates.filterBy('imeiNo', query.imei).findLast(({ plateNo }) => plateNo === vehicle?.plateNo);
    const known = certificate ?? former;
    return {
      message: certificate ? 'Certificate Already generated' : '',
      certificatedetails: certificate && composed(certificate),
      plateno: certificate?.plateNo ?? vehicle?.plateNo ?? '',
      imei: device.imeiNo,
      engineno: known?.engineNo ?? '',
      chassisno: known?.chassisNo ?? vehicle?.vin ?? '',
      serviceengineername: certificate?.engineer ?? '',
      paniccount: known?.panicButtons ?? '',
    };
  });
  web.post<SavedCertificate>('/global/saveCertificateDetails', ({ body }): CertificateAnswer => {
    if (!world.device(body.imei)) return { message: 'Invalid IMEI No' };
    const known = certificateOf(body.imei, body.renewalno);
    if (known) world.fitmentCertificates.remove(known);
    const certificate = world.fitmentCertificates.add({
      imeiNo: body.imei,
      stage: Number(body.renewalno ?? 0),
      centre: world.dealerById(body.createdby)?.name ?? '',
      plateNo: body.plateno,
      chassisNo: body.chassisno,
      engineNo: body.engineno,
      engineer: body.serviceengineer,
      panicButtons: String(body.panicCount),
      date: today(),
      createdBy: body.createdby,
      otherFields: known?.otherFields ?? {},
    });
    return { message: 'Certificate Saved Successfully', certificatedetails: composed(certificate) };
  });

  const refusal = (imei: string) => {
    const device = world.device(imei);
    return device ? device.vin && 'ImeiNo Already Exist' : 'Invalid IMEI No';
  };
  web.get('/site/getvehiclevalidation', ({ query }) => ({ message: refusal(query.imei) || 'success' }));
  /** A person's company begins with the first vehicle. */
  web.post<NewVehicle>('/site/NewVehicleCreation', ({ body }) => {
    const { companyId, imeiNo, plateNo, contactNo } = body;
    const device = world.device(imeiNo);
    const message = refusal(imeiNo);
    if (!device || message) return { message };
    if (world.vehicles.some(({ record }) => record.plateNo === plateNo)) return { message: 'PlateNo Already Exist' };
    if (!world.company(companyId) && !contactNo) return { message: 'Invalid Company' };
    if (!world.company(companyId)) {
      addCompany(world, companyId, companyId, device.dealerId, { id: companyId, password: companyId }).phone =
        contactNo;
    }
    const vin = world.vehicles.nextUnused('vin', number => `${companyId}${number}`, 100 + world.fleet(companyId).length);
    installDevice(world, device, { companyId, vin, plateNo, icon: body.icon });
    return { message: 'Added Successfully' };
  });

  web.get('/esim/getIMEIDealerDetail', ({ query }): DealerDetail[] => {
    const device = world.device(query.imeino);
    if (!device) return [];
    const { simNo1: sim1, simNo2: sim2 } = world.sim(device.iccidNo)!;
    const dealer = world.dealerById(device.dealerId)!;
    const vehicle = world.vehicle(device.vin);
    const record = { id: dealer.suffix, providerName: dealer.name, contactNo: '', sim1, sim2 };
    const emailId = `office@${dealer.companyId}.example`;
    return [
      { ...record, emailId, companyId: dealer.companyId, plateno: '' },
      ...(vehicle ? [{ ...record, emailId, companyId: vehicle.companyId, plateno: vehicle.record.plateNo }] : []),
    ];
  });
  web.post<{ imei: string }[]>('/esim/getAssignimei', ({ body }) =>
    body.map(({ imei }): AssignedDevice => ({
      imei,
      assigndealer: world.dealerById(world.device(imei)?.dealerId)?.name ?? '',
    })),
  );
}
