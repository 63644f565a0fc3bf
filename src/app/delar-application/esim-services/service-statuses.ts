import { SubmitOptions, anySuccess } from '@app/blocks/server-actions';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { serverPaths } from '@app/services/server/server-paths';
import { get, post, Request } from '@app/services/server/request';
import { manufacturerCompanyId } from '../shared/service-requests/request-lines';
import { RequestedService, buildRequestedServiceColumns } from './requested-service';

/** A device in a service request, including the status of the service. */
export interface ServiceStatus extends RequestedService {
  /** When the service was carried out. Empty while it is pending. */
  cardactivationdate: string;
  cardstatus: string;
  /** Why an extension can't be carried out. Empty if it can. Not used for top-ups. */
  renewalmessage?: string;
}

/** A device in the request body that marks services as completed. */
type StatusRecord = Pick<ServiceStatus, 'imei' | 'validityperiod' | 'createdby'> & { iccidno: string; comment: string };

/** Configures `app-service-statuses` and its popups for one kind of service. */
export interface ServiceStatusList {
  heading: string;
  listRequest: Request;
  columns: readonly FieldColumn<ServiceStatus>[];
  /** Label for the requested validity period in the popups. */
  validityLabel: string;
  /** With 'all', the table header has a checkbox that ticks every pending service on the current page. */
  ticks: 'many' | 'all';
  /** Returns why a service's status can't be updated, or `undefined` if it can. */
  findUpdateError: (service: ServiceStatus) => string | undefined;
  buildSaveRequest: (service: ServiceStatus, comment: string, userId: string) => Request;
  buildBulkSaveRequest: (services: readonly ServiceStatus[], comment: string) => Request;
  /** The server's message after a successful update. */
  successText: string;
  /** How to recognise a successful update of a single device. Defaults to `successText`. */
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
 * Returns an error message if the service has already been carried out. It only counts as pending if the date is an
 * empty string, not if the date is missing.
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
