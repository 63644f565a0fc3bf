import { SubmitOptions, anySuccess } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { assumedPaths } from '@app/services/server/assumed-paths';
import { get, post, Request } from '@app/services/server/request';
import { companyid } from '../shared/service-requests/request-lines';
import { RequestedService, requestedColumns } from './requested-service';

/** A device in a request for a service, and what has become of it. */
export interface ServiceStatus extends RequestedService {
  /** Empty as long as the service waits. */
  cardactivationdate: string;
  cardstatus: string;
  /** Why the service can't be carried out; empty where nothing bars it. Top-ups have none. */
  renewalmessage?: string;
}

/** What is sent of each of several devices. */
type Entry = Pick<ServiceStatus, 'imei' | 'validityperiod' | 'createdby'> & { iccidno: string; comment: string };

/** One kind of service, as the back office records that it has been carried out. */
export interface ServiceStatuses {
  heading: string;
  list: Request;
  columns: readonly FieldColumn<ServiceStatus>[];
  /** What the popups call the requested validity. */
  asked: string;
  /** Whether the open services are ticked all at once. */
  ticks: 'many' | 'all';
  refuse: (service: ServiceStatus) => string | undefined;
  saveOne: (service: ServiceStatus, comment: string, user: string) => Request;
  saveMany: (services: readonly ServiceStatus[], comment: string) => Request;
  /** The server's word for yes. */
  saved: string;
  /** The same for one device, where it differs. */
  savedOne?: SubmitOptions<unknown>['accepted'];
  /** The title of the exported file. */
  file: string;
}

const entry = ({ iccidno1: iccidno, imei, validityperiod, createdby }: ServiceStatus, comment: string): Entry => ({
  iccidno,
  imei,
  validityperiod,
  createdby,
  comment,
});

/** Only an empty text stands for a service that waits. */
const refuseDone = ({ cardactivationdate }: ServiceStatus) =>
  cardactivationdate === '' ? undefined : 'Already Activated This IMEI No';

export const serviceStatuses = {
  topup: {
    heading: 'Top-up status',
    list: get('/esim/getDealerTopupRequestAll', { companyid, topuprequestno: '' }),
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
    list: get('/esim/getDealerExtendOneYearRequestAll', { companyid, extendoneyearrequestno: '' }),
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
      post(assumedPaths.extensionStatus, {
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
