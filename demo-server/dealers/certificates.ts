import type { FoundCertificate } from '@app/delar-application/certificates/found-certificate';
import type { FitmentCertificate } from '@app/delar-application/shared/fitment-certificate/certificate';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { today } from '../dates.ts';
import { findLastActivationOrRenewal } from '../world/services.ts';
import type { World } from '../world.ts';

type Sent = Record<'vehicle' | 'capture' | 'camera', File> & { data: FitmentCertificate };

/** The certificates that were made when the devices were fitted; those of renewals are of `customerDevices`. */
export function certificates({ web }: Routes, world: World) {
  const certificateOf = (imei: string) => world.fitmentCertificates.filterBy('imeiNo', imei).find(({ stage }) => stage === 0);

  web.get('/global/get/certificate', ({ query }): FoundCertificate => {
    if (!world.device(query.imeiNo)) return { message: 'Invalid IMEI No' };
    const certificate = certificateOf(query.imeiNo);
    if (!certificate) return { message: 'Success', certificatedetails: '-' };
    return {
      message: 'Success',
      certificatedetails: JSON.stringify({
        ...certificate.otherFields,
        CenterName: certificate.centre,
        CertificateActivaton: certificate.date,
        RegistraionNo: certificate.plateNo,
        ChassisNo: certificate.chassisNo,
        EngineNo: certificate.engineNo,
        imeiNumber: certificate.imeiNo,
      } satisfies FitmentCertificate),
      renewalCount: JSON.stringify(findLastActivationOrRenewal(world, query.imeiNo)?.stage ?? 0),
      panicCount: JSON.stringify(Number(certificate.panicButtons)),
    };
  });

  const save = (path: string, isUpdate: boolean) =>
    web.put<Sent>(path, ({ body: { data } }) => {
      // The centre and the day of the activation are the server's own.
      const { CenterName: _centre, CertificateActivaton: _day, ...sent } = data;
      const { RegistraionNo, ChassisNo, EngineNo, imeiNumber, paniccount = 0, ...more } = sent;
      const device = world.device(String(imeiNumber));
      if (!device) return { message: 'Invalid IMEI No' };
      const known = certificateOf(device.imeiNo);
      if (!!known !== isUpdate)
        return { message: known ? 'Certificate Already Available' : 'No Certificate Available' };
      const certificate = {
        plateNo: String(RegistraionNo),
        chassisNo: String(ChassisNo),
        engineNo: String(EngineNo),
        panicButtons: String(paniccount),
        otherFields: more,
      };
      if (known) world.fitmentCertificates.update(known, certificate);
      else
        world.fitmentCertificates.add({
          imeiNo: device.imeiNo,
          stage: 0,
          centre: world.dealerById(device.dealerId)?.name ?? '',
          engineer: '',
          date: today(),
          createdBy: device.dealerId,
          ...certificate,
        });
      return { message: 'Success' };
    });
  save(openPaths.certificateAddition, false);
  save(openPaths.certificateUpdate, true);
}
