import { SubmitOptions, anySuccess } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { serverPaths } from '@app/services/server/server-paths';
import { get, post, Request } from '@app/services/server/request';
import { manufacturerCompanyId } from '../shared/service-requests/request-lines';
import { RequestedService, buildRequestedServiceColumns } from './requested-service';

/** A device in a service request, with the state of the service. */
export interface ServiceStatus extends RequestedService {
  /** When the service was carried out. Empty while it is pending. */
  cardactivationdate: string;
  cardstatus: string;
  /** Why the service can't be carried out. Empty if it can; omitted for top-ups. */
  renewalmessage?: string;
}

/** One device in the request that records services as carried out. */
type StatusRecord = Pick<ServiceStatus, 'imei' | 'validityperiod' | 'createdby'> & { iccidno: string; comment: string };

/** Describes the page where the back office records that one kind of service has been carried out. */
export interface ServiceStatusList {
  heading: string;
  listRequest: Request;
  columns: readonly FieldColumn<ServiceStatus>[];
  /** Label of the requested validity in the popups. */
  validityLabel: string;
  /** With 'all', the heading of the table has a box that ticks all pending services. */
  ticks: 'many' | 'all';
  /** Returns why the status of a service can't be updated, or `undefined` if it can. */
  findUpdateError: (service: ServiceStatus) => string | undefined;
  buildSaveRequest: (service: ServiceStatus, comment: string, userId: string) => Request;
  buildBulkSaveRequest: (services: readonly ServiceStatus[], comment: string) => Request;
  /** The server's success text. */
  successText: string;
  /** How to recognise success for a single device. Omitted if the server sends `successText`. */
  successResponseForOne?: SubmitOptions<unknown>['successResponse'];
  exportTitle: string;
}

const buildStatusRecord = (
  { iccidno1, imei, validityperiod, createdby }: ServiceStatus,
  comment: string,
): StatusRecord => ({
  iccidno: iccidno1,
  imei,
  validityperiod,
  createdby,
  comment,
});

/**
 * Returns an error if the service has already been carried out. Only an empty string as its date means that it is
 * pending; a missing date doesn't.
 */
const findCompletedError = ({ cardactivationdate }: ServiceStatus) =>
  cardactivationdate === '' ? undefined : 'Already Activated This IMEI No';

export const serviceStatusLists = {
  topup: {
    heading: 'Top-up status',
    listRequest: get('/esim/getDealerTopupRequestAll', { companyid: manufacturerCompanyId, topuprequestno: '' }),
    columns: [
      ...buildRequestedServiceColumns('Topup Requested', 'Topup Requested Date'),
      { field: 'cardactivationdate', title: 'Topup Date', kind: 'date' },
      { field: 'cardstatus', title: 'Topup Status' },
    ],
    validityLabel: 'Topup Requested',
    ticks: 'all',
    findUpdateError: findCompletedError,
    buildSaveRequest: ({ renewalrequestid, iccidno1, validityperiod }, comment, userId) =>
      post('/esim/saveEsimTopupStatus', {
        topuprequestid: renewalrequestid,
        iccidno: iccidno1,
        topupvaliditymonth: validityperiod,
        comment,
        createdby: userId,
      }),
    buildBulkSaveRequest: (services, comment) =>
      post(
        '/esim/saveEsimBulkTopupStatus',
        services.map(service => ({ topuprequestid: service.renewalrequestid, ...buildStatusRecord(service, comment) })),
      ),
    successText: 'Topup Status Updated Successfully',
    exportTitle: 'Device Topup Status Update',
  },
  extension: {
    heading: 'Extension status',
    listRequest: get('/esim/getDealerExtendOneYearRequestAll', {
      companyid: manufacturerCompanyId,
      extendoneyearrequestno: '',
    }),
    columns: [
      ...buildRequestedServiceColumns('Extend 1 Yr Requested', 'Extend 1 Yr Requested Date'),
      { field: 'cardactivationdate', title: 'Extend Date', kind: 'date' },
      { field: 'cardstatus', title: 'Extend Status' },
    ],
    validityLabel: 'Extend 1 Yr Requested',
    ticks: 'many',
    findUpdateError: service => {
      const canBeExtended = service.renewalmessage === '';
      if (canBeExtended) return findCompletedError(service);
      return service.renewalmessage || 'The server does not say whether this IMEI No can be extended';
    },
    buildSaveRequest: (service, comment, userId) =>
      post(serverPaths.extensionStatus, {
        extendoneyearrequestid: service.renewalrequestid,
        ...buildStatusRecord({ ...service, createdby: userId }, comment),
      }),
    buildBulkSaveRequest: (services, comment) =>
      post(
        '/esim/saveEsimBulkExtendOneYearStatus',
        services.map(service => ({
          extendoneyearrequestid: service.renewalrequestid,
          ...buildStatusRecord(service, comment),
        })),
      ),
    successText: 'Extend One Year Status Updated Successfully',
    successResponseForOne: anySuccess({ message: 'Extend One Year Status Updated Successfully' }),
    exportTitle: 'Device Extend One Year Status Update',
  },
} satisfies Record<string, ServiceStatusList>;
