import type { RequestDateRow } from '@app/delar-application/esim-services/esim-device-detail-update/esim-device-detail-update.page';
import type { CommentRow, StatusRow } from '@app/delar-application/shared/cards/card-sheets';
import type { Replacement } from '@app/delar-application/shared/cards/replacement';
import type { StagedDevice } from '@app/delar-application/shared/cards/card-stages';
import { openPaths } from '../../src/app/services/server/open-paths.ts';
import type { Routes } from '../routes.ts';
import { formatDateTime } from '../dates.ts';
import { activateService, commentsAtStage, toEsimDevice, findServiceRequests, serviceStatus } from '../world/services.ts';
import type { Device, DeviceService, World } from '../world.ts';

const password = 'card-demo';

/** The back office's look at a device's card, stage by stage. The activation is stage 0 here. */
export function deviceCards({ web }: Routes, world: World) {
  const kindOf = (stage: number) => (stage ? 'renewal' : 'ca');
  const serviceAt = (imeiNo: string, stage: number) =>
    world.deviceServices.filterBy('imeiNo', imeiNo).find(each => each.stage === stage && each.request.kind === kindOf(stage));

  const row = (device: Device, service: DeviceService): StagedDevice => ({
    ...toEsimDevice(world, world.sim(device.iccidNo)!),
    ...commentsAtStage(device, service.stage),
    validityperiod: service.request.validity,
    cardactivationdate: service.activationDate,
    cardenddate: service.endDate,
    cardstatus: serviceStatus(service),
    createdby: service.createdBy,
    renewalno: String(service.stage),
    [service.stage ? 'renewalrequestid' : 'carequestid']: service.request.id,
  });
  const search = (imei: string, stage: number) => {
    const device = world.device(imei);
    const service = device && serviceAt(imei, stage);
    if (!device) return [{ message: 'Invalid IMEI No' }];
    if (!service) return [{ message: `This IMEI has no ${stage ? `renewal ${stage}` : 'CA'} request` }];
    return [{ message: '', ...row(device, service) }];
  };
  web.get('/esim/getDealerCARequest', ({ query }) => search(query.imeino, 0));
  web.get('/esim/getDealerRenewalRequest', ({ query }) => search(query.imeino, Number(query.renewalno)));
  web.get(openPaths.renewalReport, ({ query }) =>
    findServiceRequests(world, 'renewal', query.companyid, query.renewalrequestno)
      .toReversed()
      .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
      .filter(({ stage }) => stage === Number(query.renewalno))
      .map(service => row(world.device(service.imeiNo)!, service)),
  );
  web.get('/esim/getReplacementDevice', () => world.replacements.map(each => replacement(world, each)));
  web.get('/esim/technocarddetailsupdate', ({ query }) => ({
    message: world.device(query.imei) ? 'Updated Successfully' : 'Invalid IMEI No',
  }));

  /** A status given again counts from where the stage before ended. */
  const setStatus = (
    service: DeviceService,
    { cardactivationdate, cardenddate, cardstatus = 'Active' }: Omit<StatusRow, 'imeino'>,
  ) => {
    // On the same day as before the card ends as it did.
    if (cardactivationdate === service.activationDate && !cardenddate) return void (service.status = cardstatus);
    const sim = world.sim(world.device(service.imeiNo)!.iccidNo)!;
    if (service.activationDate) sim.validUntil = serviceAt(service.imeiNo, service.stage - 1)?.endDate ?? '';
    activateService(world, service, { activationDate: cardactivationdate, endDate: cardenddate, status: cardstatus });
  };
  const comment = (imeiNo: string, stage: number, text: string, createdBy: string) =>
    world.device(imeiNo)!.comments.push({ date: formatDateTime(new Date()), createdBy, text, stage });

  interface Saved extends Omit<StatusRow, 'imeino'> {
    iccidno: string;
    createdby: string;
    renewalno?: string;
  }
  const bySim = ({ iccidno, renewalno = '0' }: Pick<Saved, 'iccidno' | 'renewalno'>) =>
    serviceAt(world.devices.findBy('iccidNo', iccidno)?.imeiNo ?? '', Number(renewalno));

  for (const name of ['CA', 'Renewal']) {
    web.post<Saved[]>(`/esim/saveEsimBulk${name}Status`, ({ body }) => {
      const found = body.map(saved => ({ saved, service: bySim(saved) }));
      if (found.some(({ service }) => !service)) return { message: 'Invalid ICCID No' };
      for (const { saved, service } of found) {
        setStatus(service!, saved);
        comment(service!.imeiNo, service!.stage, saved.comment, saved.createdby);
      }
      return { message: `Esim ${name} Status Saved Successfully` };
    });
    web.post<Saved>(`/esim/saveEsim${name}Status`, ({ body }) => {
      const service = bySim(body);
      if (!service) return { message: 'Invalid ICCID No' };
      setStatus(service, body);
      comment(service.imeiNo, service.stage, body.comment, body.createdby);
      return { message: `Esim ${name} Status Saved Successfully` };
    });
    web.post<Saved>(`/esim/saveEsim${name}Comment`, ({ body }) => {
      const service = bySim(body);
      if (!service) return JSON.stringify({ message: 'Invalid ICCID No' });
      comment(service.imeiNo, service.stage, body.comment, body.createdby);
      return JSON.stringify({ message: `Esim ${name} Comment Saved Successfully` });
    });
    web.post<{ imei: string; renewalno?: number; requestdate: string }>(
      `/esim/saveEsim${name}RequestDate`,
      ({ body }) => {
        const service = serviceAt(body.imei, body.renewalno ?? 0);
        if (!service) return { message: 'Invalid IMEI No' };
        service.request.date = body.requestdate;
        return { message: `Esim ${name} Requested Date Saved Successfully` };
      },
    );
    web.post<'carequestid' | 'renewalrequestid' | 'requestdate'>(`/esim/bulksaveEsim${name}RequestDate`, ({ body }) => {
      const request = world.serviceRequests.findBy('id', body.carequestid ?? body.renewalrequestid);
      if (request?.kind !== (name === 'CA' ? 'ca' : 'renewal')) return { message: 'Invalid Request No' };
      request.date = body.requestdate;
      return { message: `Esim ${name} Requested Date Saved Successfully` };
    });
  }

  web.get('/esim/cardenddateupdatepassword', ({ query }) => ({
    message: query.password === password ? 'Password Success.' : 'Invalid Password.',
  }));
  for (const [path, key, said] of [
    ['/esim/deleteEsimCARequestimei', 'carequestno', 'CA Request Deleted Successfully'],
    ['/esim/deleteEsimRenewalRequestimei', 'renewalrequestno', 'Renewal Request IMEI Deleted Successfully'],
  ]) {
    web.get(path, ({ query }) => {
      const held = world.deviceServices.filterBy('requestId', query[key]).find(({ imeiNo }) => imeiNo === query.imei);
      if (!held) return { message: 'Invalid Request No' };
      world.deviceServices.remove(held);
      return { message: said };
    });
  }
  web.post<'imei' | 'renewalno' | 'cardenddate'>(openPaths.cardEndDate, ({ body }) => {
    const service = serviceAt(body.imei, Number(body.renewalno));
    if (!service) return { message: 'Invalid IMEI No' };
    service.endDate = body.cardenddate;
    world.sim(world.device(body.imei)!.iccidNo)!.validUntil = body.cardenddate;
    return { message: 'Card End Date Saved Successfully' };
  });
  web.get('/esim/updatesimno', ({ query }) => {
    const device = world.devices.findBy('vltdNo', query.vltdsno);
    if (!device) return { message: 'Invalid VLTD No' };
    Object.assign(world.sim(device.iccidNo)!, { simNo1: query.simno1, simNo2: query.simno2 });
    return { message: 'Changed Successfully' };
  });

  /** One unknown device refuses the whole list. */
  const list = <Row extends Pick<CommentRow, 'imeino'> & Partial<CommentRow>>(
    path: string,
    said: string,
    take: (service: DeviceService, row: Row) => void,
  ) =>
    web.post<Row[]>(path, ({ query, body }) => {
      const found = body.map(row => ({ row, service: serviceAt(row.imeino, Number(query.renewalno ?? 0)) }));
      const unknown = found.find(({ service }) => !service);
      if (unknown) return { message: `Invalid IMEI No ${unknown.row.imeino}` };
      for (const { row, service } of found) {
        take(service!, row);
        if (row.comment) comment(row.imeino, service!.stage, row.comment, query.createdby);
      }
      return { message: said };
    });
  list(openPaths.cardActivations, 'Device CA Updated Successfully', service => {
    if (!service.activationDate) activateService(world, service);
  });
  list<RequestDateRow>(
    openPaths.renewalRequestDates,
    'Renewal Updated Successfully',
    ({ request }, { renewalrequestdate }) => (request.date = renewalrequestdate),
  );
  list<StatusRow>('/esim/saveEsimCAStatusUpdate', 'Esim CA Status Saved Successfully', setStatus);
  list<StatusRow>(openPaths.renewalStatuses, 'Esim Renewal Status Saved Successfully', setStatus);
  list(openPaths.activationComments, 'Esim CA Comment Saved Successfully', () => undefined);
  list(openPaths.renewalComments, 'Esim Renewal Comment Saved Successfully', () => undefined);
}

export function replacement(
  world: World,
  { oldImeiNo, imeiNo, dealerId, date, createdBy }: World['replacements'][number],
): Replacement {
  const former = world.device(oldImeiNo)!;
  // It may have been deleted since.
  const present = world.device(imeiNo);
  return {
    dealername: dealerId,
    oldiccidno1: former.iccidNo,
    oldiccidno2: world.sim(former.iccidNo)!.iccidNo2,
    iccidno1: present?.iccidNo ?? '',
    iccidno2: world.sim(present?.iccidNo)?.iccidNo2 ?? '',
    oldimeino: oldImeiNo,
    imeino: imeiNo,
    vltdsno: present?.vltdNo ?? '',
    replaceddate: date,
    replacedby: createdBy,
    replacestatus: 'Replaced',
  };
}
