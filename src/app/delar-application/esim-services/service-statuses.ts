import { SubmitOptions, anySuccess } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get, post, Request } from '@app/services/server/request';
import { manufacturerCompanyId } from '../shared/service-requests/request-lines';
import { RequestedService, requestedColumns } from './requested-service';

/** A device in a service request, with the state of the service. */
export interface ServiceStatus extends RequestedService {
  /** When the service was carried out. Empty while it is pending. */
  cardactivationdate: string;
  cardstatus: string;
  /** Why the service can't be carried out. Empty if it can; omitted for top-ups. */
  renewalmessage?: string;
}

/** A device in the request that saves the status of several devices. */
type Entry = Pick<ServiceStatus, 'imei' | 'validityperiod' | 'createdby'> & { iccidno: string; comment: string };

/** Describes one kind of service for the page where the back office records that it has been carried out. */
export interface ServiceStatuses {
  heading: string;
  list: Request;
  columns: readonly FieldColumn<ServiceStatus>[];
  /** Label of the requested validity in the popups. */
  asked: string;
  /** Whether the heading of the table has a box that ticks all pending services ('all'). */
  ticks: 'many' | 'all';
  /** Returns why the status of a service can't be updated, or `undefined` if it can. */
  refuse: (service: ServiceStatus) => string | undefined;
  saveOne: (service: ServiceStatus, comment: string, user: string) => Request;
  saveMany: (services: readonly ServiceStatus[], comment: string) => Request;
  /** The server's success text. */
  saved: string;
  /** How to recognise success for a single device. Omitted if the server's text is the same as `saved`. */
  savedOne?: SubmitOptions<unknown>['successResponse'];
  /** Title of the exported file. */
  file: string;
}

const entry = ({ iccidno1: iccidno, imei, validityperiod, createdby }: ServiceStatus, comment: string): Entry => ({
  iccidno,
  imei,
  validityperiod,
  createdby,
  comment,
});

/**
 * Returns why the service can't be completed, or `undefined` if it is pending. Only an empty string means that it is
 * pending; a missing date doesn't.
 */
const refuseDone = ({ cardactivationdate }: ServiceStatus) =>
  cardactivationdate === '' ? undefined : 'Already Activated This IMEI No';

export const serviceStatuses = {
  topup: {
    heading: 'Top-up status',
    list: get('/esim/getDealerTopupRequestAll', { companyid: manufacturerCompanyId, topuprequestno: '' }),
    columns: [
      ...requestedColumns('Topup Requested', 'Topup Requested Date'),
      { field: 'cardactivationdate', title: 'Topup Date', kind: 'date' },
      { field: 'cardstatus', title: 'Topup Status' },
    ],
    asked: 'Topup Requested',
    ticks: 'all',
    refuse: refuseDone,
    saveOne: ({ renewalrequestid: topuprequestid, iccidno1: iccidno, validityperiod }, comment, createdby) =>
      post('/esim/saveEsimTopupStatus', {
        topuprequestid,
        iccidno,
        topupvaliditymonth: validityperiod,
        comment,
        createdby,
      }),
    saveMany: (services, comment) =>
      post(
        '/esim/saveEsimBulkTopupStatus',
        services.map(service => ({ topuprequestid: service.renewalrequestid, ...entry(service, comment) })),
      ),
    saved: 'Topup Status Updated Successfully',
    file: 'Device Topup Status Update',
  },
  extension: {
    heading: 'Extension status',
    list: get('/esim/getDealerExtendOneYearRequestAll', {
      companyid: manufacturerCompanyId,
      extendoneyearrequestno: '',
    }),
    columns: [
      ...requestedColumns('Extend 1 Yr Requested', 'Extend 1 Yr Requested Date'),
      { field: 'cardactivationdate', title: 'Extend Date', kind: 'date' },
      { field: 'cardstatus', title: 'Extend Status' },
    ],
    asked: 'Extend 1 Yr Requested',
    ticks: 'many',
    refuse: service =>
      service.renewalmessage === ''
        ? refuseDone(service)
        : service.renewalmessage || 'The server does not say whether this IMEI No can be extended',
    saveOne: (service, comment, createdby) =>
      post(provisionalPaths.extensionStatus, {
        extendoneyearrequestid: service.renewalrequestid,
        ...entry({ ...service, createdby }, comment),
      }),
    saveMany: (services, comment) =>
      post(
        '/esim/saveEsimBulkExtendOneYearStatus',
        services.map(service => ({ extendoneyearrequestid: service.renewalrequestid, ...entry(service, comment) })),
      ),
    saved: 'Extend One Year Status Updated Successfully',
    savedOne: anySuccess('Extend One Year Status Updated Successfully'),
    file: 'Device Extend One Year Status Update',
  },
} satisfies Record<string, ServiceStatuses>;
