/*
 * Registers endpoints that find one stage of a device's card and change its status, dates and
 * comments, for a single card, a list or an uploaded sheet. Requests name a device by IMEI or a
 * card by ICCID, and `findServiceAtStage` turns that and a stage number into the service to work
 * on. Status changes from forms and sheets meet in `setCardStatus`, which takes back a term the
 * stage has already added before activating it again. Lists and sheets are checked in full before
 * the first change, so an invalid row leaves the data as it was.
 */
import type { RequestDateRow } from '@app/delar-application/esim-services/esim-device-detail-update/esim-device-detail-update.page';
import type { CommentRow, StatusRow } from '@app/delar-application/shared/cards/card-sheets';
import type { StagedDevice } from '@app/delar-application/shared/cards/card-stages';
import { serverPaths } from '../../src/app/services/server/server-paths.ts';
import { jsonAsPlainText, type Routes } from '../routes.ts';
import { formatDateTime } from '../dates.ts';
import {
  activateService,
  activationStage,
  getCommentsAtStage,
  findEsimDevice,
  findServiceRequests,
  getServiceStatus,
} from '../world/services.ts';
import type { Device, DeviceService, World } from '../world.ts';
import { toReplacementRow } from './device-exchange.ts';

const correctionPassword = 'card-demo';

/**
 * Adds the endpoints that the back office uses to look up and update the stages of a device's card. Stage 0 is the
 * activation, and stages 1 to 5 are the renewals.
 */
export function deviceCards(routes: Routes, world: World) {
  addSearchRoutes(routes, world);
  // The stage name shapes the paths and messages, and decides which kind of request the bulk date
  // route accepts. Which renewal is meant comes from `renewalno` in each request.
  addStageRoutes(routes, world, 'CA');
  addStageRoutes(routes, world, 'Renewal');
  addSpreadsheetRoutes(routes, world);
  addCorrectionRoutes(routes, world);
}

function addSearchRoutes({ web }: Routes, world: World) {
  // Answers with a list of one row in every case. A found device has an empty `message`, and a
  // failed search has only the `message`, which tells an unknown IMEI from a device without that
  // stage.
  const findDeviceAtStage = (imei: string, stage: number) => {
    const device = world.device(imei);
    if (!device) return [{ message: 'Invalid IMEI No' }];
    const service = findServiceAtStage(world, imei, stage);
    const stageName = stage === activationStage ? 'CA' : `renewal ${stage}`;
    if (!service) return [{ message: `This IMEI has no ${stageName} request` }];
    return [{ message: '', ...toStagedDevice(world, device, service) }];
  };

  web.get('/esim/getDealerCARequest', ({ query }) => findDeviceAtStage(query.imeino, activationStage));
  web.get('/esim/getDealerRenewalRequest', ({ query }) => findDeviceAtStage(query.imeino, Number(query.renewalno)));
  // Goes from requests to their services, with the order of the requests reversed. The stage is
  // compared for each service rather than for the request. `toReversed` makes a copy, so the list
  // it is called on keeps its order.
  web.get(serverPaths.renewalReport, ({ query }) =>
    findServiceRequests(world, 'renewal', query.companyid, query.renewalrequestno)
      .toReversed()
      .flatMap(({ id }) => world.deviceServices.filterBy('requestId', id))
      .filter(({ stage }) => stage === Number(query.renewalno))
      .map(service => toStagedDevice(world, world.device(service.imeiNo)!, service)),
  );
  web.get('/esim/getReplacementDevice', () =>
    world.replacements.map(replacement => toReplacementRow(world, replacement)),
  );
}

/** Combines a device with the data for one stage of its card: the activation or a renewal. */
const toStagedDevice = (world: World, device: Device, service: DeviceService): StagedDevice => ({
  ...findEsimDevice(world, device),
  ...getCommentsAtStage(device, service.stage),
  validityperiod: service.request.validity,
  cardactivationdate: service.activationDate,
  cardenddate: service.endDate,
  cardstatus: getServiceStatus(service),
  createdby: service.createdBy,
  renewalno: String(service.stage),
  [service.stage === activationStage ? 'carequestid' : 'renewalrequestid']: service.request.id,
});

/**
 * A status row that names the card by its ICCID instead of naming the device by its IMEI.
 */
interface StatusForm extends Omit<StatusRow, 'imeino'> {
  iccidno: string;
  createdby: string;
  /** Missing for the activation. */
  renewalno?: string;
}

/** Adds the routes that update a card's activation ("CA") or one of its renewals, for a single card or in bulk. */
function addStageRoutes({ web }: Routes, world: World, stageName: 'CA' | 'Renewal') {
  // Goes from the ICCID to the device, and from its IMEI and the stage to the service. The form
  // sends the stage as a string, so '2' becomes stage 2, and a missing value means the activation.
  const findServiceOfCard = ({ iccidno, renewalno = String(activationStage) }: StatusForm) =>
    findServiceAtStage(world, world.devices.findBy('iccidNo', iccidno)?.imeiNo, Number(renewalno));
  // The comment is added whatever its text, whereas the spreadsheet routes skip empty ones.
  const saveStatus = (service: DeviceService, form: StatusForm) => {
    setCardStatus(world, service, form);
    addStageComment(world, service, form.comment, form.createdby);
  };

  web.post<StatusForm>(`/esim/saveEsim${stageName}Status`, ({ body }) => {
    const service = findServiceOfCard(body);
    if (!service) return { message: 'Invalid ICCID No' };
    saveStatus(service, body);
    return { message: `Esim ${stageName} Status Saved Successfully` };
  });
  web.post<StatusForm[]>(`/esim/saveEsimBulk${stageName}Status`, ({ body }) => {
    // Reject the whole list if any card is invalid.
    if (!body.every(findServiceOfCard)) return { message: 'Invalid ICCID No' };
    // The `!` relies on the check above having found a service for each form. An empty list passes
    // that check too, and reports success without changing anything.
    for (const form of body) saveStatus(findServiceOfCard(form)!, form);
    return { message: `Esim ${stageName} Status Saved Successfully` };
  });

  // Adds a comment without touching the status or dates. Unlike the status routes, it sends its
  // JSON as plain text, for errors as well.
  web.post<StatusForm>(`/esim/saveEsim${stageName}Comment`, ({ body }) => {
    const service = findServiceOfCard(body);
    if (!service) return jsonAsPlainText({ message: 'Invalid ICCID No' });
    addStageComment(world, service, body.comment, body.createdby);
    return jsonAsPlainText({ message: `Esim ${stageName} Comment Saved Successfully` });
  });

  web.post<{ imei: string; renewalno?: number; requestdate: string }>(
    `/esim/saveEsim${stageName}RequestDate`,
    ({ body }) => {
      // Here the stage is already a number, so it needs no conversion as in the status forms.
      const service = findServiceAtStage(world, body.imei, body.renewalno ?? activationStage);
      if (!service) return { message: 'Invalid IMEI No' };
      // The date belongs to the request, not to the device's service.
      service.request.date = body.requestdate;
      return { message: `Esim ${stageName} Requested Date Saved Successfully` };
    },
  );
  web.post<'carequestid' | 'renewalrequestid' | 'requestdate'>(
    `/esim/bulksaveEsim${stageName}RequestDate`,
    ({ body }) => {
      // The id comes in one of two fields, depending on the kind of request. The kind is then
      // compared with the route's own, so a renewal request can't be dated through the CA route.
      // An unknown id has no kind and fails the same test.
      const request = world.serviceRequests.findBy('id', body.carequestid ?? body.renewalrequestid);
      const expectedKind = stageName === 'CA' ? 'activation' : 'renewal';
      if (request?.kind !== expectedKind) return { message: 'Invalid Request No' };
      request.date = body.requestdate;
      return { message: `Esim ${stageName} Requested Date Saved Successfully` };
    },
  );
}

/**
 * Adds the routes for uploaded spreadsheets. Each sheet updates many cards at the same stage, e.g. the first renewal.
 */
function addSpreadsheetRoutes({ web }: Routes, world: World) {
  // Builds one upload route. Rows need only an IMEI, and `updateService` makes the change that is
  // specific to the sheet. Without it, the route does nothing but add the comments in the rows.
  const addSpreadsheetRoute = <Row extends Pick<CommentRow, 'imeino'> & Partial<CommentRow>>(
    path: string,
    successMessage: string,
    updateService?: (service: DeviceService, row: Row) => void,
  ) =>
    web.post<Row[]>(path, ({ query, body }) => {
      // The stage comes from the URL, not from the rows: `renewalno=1` applies the sheet to the
      // first renewals, and leaving it out applies it to the activations.
      const stage = Number(query.renewalno ?? activationStage);
      // Reject the whole sheet if any row is invalid.
      const invalidRow = body.find(({ imeino }) => !findServiceAtStage(world, imeino, stage));
      if (invalidRow) return { message: `Invalid IMEI No ${invalidRow.imeino}` };
      // Rows are applied from top to bottom, so if a device is listed twice, the later row's
      // values replace the earlier ones.
      for (const row of body) {
        const service = findServiceAtStage(world, row.imeino, stage)!;
        updateService?.(service, row);
        if (row.comment) addStageComment(world, service, row.comment, query.createdby);
      }
      return { message: successMessage };
    });

  addSpreadsheetRoute(serverPaths.cardActivations, 'Device CA Updated Successfully', service => {
    // Skips services that are already active, so uploading the same sheet again doesn't extend the
    // card a second time or change its activation date.
    if (!service.activationDate) activateService(world, service);
  });
  addSpreadsheetRoute<RequestDateRow>(
    serverPaths.renewalRequestDates,
    'Renewal Updated Successfully',
    (service, row) => {
      service.request.date = row.renewalrequestdate;
    },
  );
  // A row without a status is saved as 'Active', the default in `setCardStatus`.
  addSpreadsheetRoute<StatusRow>('/esim/saveEsimCAStatusUpdate', 'Esim CA Status Saved Successfully', (service, row) =>
    setCardStatus(world, service, row),
  );
  addSpreadsheetRoute<StatusRow>(
    serverPaths.renewalStatuses,
    'Esim Renewal Status Saved Successfully',
    (service, row) => setCardStatus(world, service, row),
  );
  addSpreadsheetRoute(serverPaths.activationComments, 'Esim CA Comment Saved Successfully');
  addSpreadsheetRoute(serverPaths.renewalComments, 'Esim Renewal Comment Saved Successfully');
}

function addCorrectionRoutes({ web }: Routes, world: World) {
  web.get('/esim/cardenddateupdatepassword', ({ query }) => ({
    message: query.password === correctionPassword ? 'Password Success.' : 'Invalid Password.',
  }));
  web.post<'imei' | 'renewalno' | 'cardenddate'>(serverPaths.cardEndDate, ({ body }) => {
    const service = findServiceAtStage(world, body.imei, Number(body.renewalno));
    if (!service) return { message: 'Invalid IMEI No' };
    // The end date is held both by the service and by the SIM, so both are set.
    // `removeServiceTerm` later relies on the service's copy to restore the SIM's.
    service.endDate = body.cardenddate;
    world.sim(world.device(body.imei)!.iccidNo)!.validUntil = body.cardenddate;
    return { message: 'Card End Date Saved Successfully' };
  });

  const removeService = (requestId: string, imei: string, successMessage: string) => {
    // Both the request and the IMEI have to match, so the device's services under other requests
    // are left alone.
    const service = world.deviceServices.filterBy('requestId', requestId).find(({ imeiNo }) => imeiNo === imei);
    if (!service) return { message: 'Invalid Request No' };
    world.deviceServices.remove(service);
    return { message: successMessage };
  };
  web.get('/esim/deleteEsimCARequestimei', ({ query }) =>
    removeService(query.carequestno, query.imei, 'CA Request Deleted Successfully'),
  );
  web.get('/esim/deleteEsimRenewalRequestimei', ({ query }) =>
    removeService(query.renewalrequestno, query.imei, 'Renewal Request IMEI Deleted Successfully'),
  );

  web.get('/esim/updatesimno', ({ query }) => {
    // The SIM numbers are stored with the card, so the VLTD number is first resolved to a device
    // and then to its SIM.
    const device = world.devices.findBy('vltdNo', query.vltdsno);
    if (!device) return { message: 'Invalid VLTD No' };
    const sim = world.sim(device.iccidNo)!;
    sim.simNo1 = query.simno1;
    sim.simNo2 = query.simno2;
    return { message: 'Changed Successfully' };
  });
  web.get('/esim/technocarddetailsupdate', ({ query }) => ({
    message: world.device(query.imei) ? 'Updated Successfully' : 'Invalid IMEI No',
  }));
}

/** Finds a device's activation (stage 0) or renewal (stages 1 to 5), even if it's still pending. */
function findServiceAtStage(world: World, imeiNo: string | undefined, stage: number) {
  // The kind is checked along with the stage, so that another kind of service for the same device,
  // such as a top-up, isn't mistaken for a renewal.
  const kind = stage === activationStage ? 'activation' : 'renewal';
  return world.deviceServices
    .filterBy('imeiNo', imeiNo)
    .find(service => service.stage === stage && service.request.kind === kind);
}

type CardStatus = Pick<StatusRow, 'cardactivationdate' | 'cardenddate' | 'cardstatus'>;

/**
 * Saves a status, and activates the service again if its dates are changing. A missing
 * `cardstatus` counts as 'Active'.
 */
function setCardStatus(
  world: World,
  service: DeviceService,
  { cardactivationdate, cardenddate, cardstatus = 'Active' }: CardStatus,
) {
  // With the stored activation date and no end date, there is no new term to work out, so only the
  // status changes. A different activation date, or any end date, leads to a new activation below.
  const keepsTerm = cardactivationdate === service.activationDate && !cardenddate;
  if (keepsTerm) {
    service.status = cardstatus;
    return;
  }
  // `activateService` extends the card from its current end date. If this service has already extended it, undo that
  // first, or the term could be added twice.
  if (service.activationDate) removeServiceTerm(world, service);
  activateService(world, service, { activationDate: cardactivationdate, endDate: cardenddate, status: cardstatus });
}

/** Resets the card's end date to that of the previous stage, or clears it if there isn't one. */
function removeServiceTerm(world: World, { imeiNo, stage }: DeviceService) {
  // For stage 2, the SIM goes back to the end date of stage 1. For the activation, the search is
  // for stage -1, which finds nothing, so the date is cleared. The service's own dates stay as
  // they are, because the caller activates it again straight afterwards.
  const previousService = findServiceAtStage(world, imeiNo, stage - 1);
  const sim = world.sim(world.device(imeiNo)!.iccidNo)!;
  sim.validUntil = previousService?.endDate ?? '';
}

/**
 * Comments of all stages share one list on the device, so each is stored with its stage to tell
 * them apart.
 */
const addStageComment = (world: World, { imeiNo, stage }: DeviceService, text: string, createdBy: string) =>
  world.device(imeiNo)!.comments.push({ date: formatDateTime(new Date()), createdBy, text, stage });
