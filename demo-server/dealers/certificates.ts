import type { CertificateResponse } from '@app/delar-application/certificates/found-certificate';
import type { FitmentCertificate } from '@app/delar-application/shared/fitment-certificate/certificate';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import type { Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { activationStage, findLastActivationOrRenewal } from '../world/services.ts';
import type { StoredCertificate, World } from '../world.ts';

type CertificateForm = Record<'vehicle' | 'capture' | 'camera', File> & { data: FitmentCertificate };

/**
 * Adds endpoints that find, add and update the fitment certificates of new installations. For renewal certificates, see
 * `customerDevices`.
 */
export function certificates({ web }: Routes, world: World) {
  const findInstallationCertificate = (imeiNo: string) =>
    world.fitmentCertificates.filterBy('imeiNo', imeiNo).find(({ stage }) => stage === activationStage);

  web.get('/global/get/certificate', ({ query }): CertificateResponse => {
    if (!world.device(query.imeiNo)) return { message: 'Invalid IMEI No' };
    const certificate = findInstallationCertificate(query.imeiNo);
    const noCertificate = '-';
    if (!certificate) return { message: 'Success', certificatedetails: noCertificate };
    return {
      message: 'Success',
      certificatedetails: JSON.stringify(toFitmentCertificate(certificate)),
      renewalCount: JSON.stringify(findLastActivationOrRenewal(world, query.imeiNo)?.stage ?? activationStage),
      panicCount: JSON.stringify(Number(certificate.panicButtons)),
    };
  });

  web.put<CertificateForm>(serverPaths.certificateAddition, ({ body: { data } }) => {
    const device = world.device(String(data.imeiNumber));
    if (!device) return { message: 'Invalid IMEI No' };
    if (findInstallationCertificate(device.imeiNo)) return { message: 'Certificate Already Available' };
    world.fitmentCertificates.add({
      imeiNo: device.imeiNo,
      stage: activationStage,
      centre: world.dealerById(device.dealerId)?.name ?? '',
      engineer: '',
      date: today(),
      createdBy: device.dealerId,
      ...readEditableFields(data),
    });
    return { message: 'Success' };
  });

  web.put<CertificateForm>(serverPaths.certificateUpdate, ({ body: { data } }) => {
    const device = world.device(String(data.imeiNumber));
    if (!device) return { message: 'Invalid IMEI No' };
    const certificate = findInstallationCertificate(device.imeiNo);
    if (!certificate) return { message: 'No Certificate Available' };
    world.fitmentCertificates.update(certificate, readEditableFields(data));
    return { message: 'Success' };
  });
}

const toFitmentCertificate = (certificate: StoredCertificate): FitmentCertificate => ({
  ...certificate.otherFields,
  CenterName: certificate.centre,
  CertificateActivaton: certificate.date,
  RegistraionNo: certificate.plateNo,
  ChassisNo: certificate.chassisNo,
  EngineNo: certificate.engineNo,
  imeiNumber: certificate.imeiNo,
});

/** Picks out the fields that users may edit: all except the centre, the activation date and the device's IMEI. */
function readEditableFields(sentCertificate: FitmentCertificate) {
  const { CenterName: _centre, CertificateActivaton: _date, imeiNumber: _imei, ...editable } = sentCertificate;
  const { RegistraionNo, ChassisNo, EngineNo, paniccount = 0, ...otherFields } = editable;
  return {
    plateNo: String(RegistraionNo),
    chassisNo: String(ChassisNo),
    engineNo: String(EngineNo),
    panicButtons: String(paniccount),
    otherFields,
  } satisfies Partial<StoredCertificate>;
}
