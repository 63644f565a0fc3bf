import { FieldColumn } from '@app/blocks/data-grid/column';
import { requestedCertificateColumns, buildRequestedServiceColumns, RequestedService } from './requested-service';

/** Configures `app-request-details` for one kind of service. */
export interface RequestedDeviceList {
  heading: string;
  listPath: string;
  columns: readonly FieldColumn<RequestedService>[];
  removalPath: string;
  /**
   * The server's message after a successful removal. To show the user a different text, use a record that maps the
   * server's message to it.
   */
  removalSuccess: string | Record<string, string>;
  exportTitle: string;
}

export const requestedDeviceLists = {
  topup: {
    heading: 'Top-ups by device',
    listPath: '/esim/getDealerTopupAll',
    columns: buildRequestedServiceColumns('Topup Requested', 'Topup Requested Date'),
    removalPath: '/esim/deleteSingleEsimTopupRequest',
    removalSuccess: { 'Topup Request Deleted Successfully': 'Topup Request Removed Successfully' },
    exportTitle: 'Topup Request',
  },
  extension: {
    heading: 'Extensions by device',
    listPath: '/esim/getDealerExtendOneYearAll',
    columns: buildRequestedServiceColumns('Extend 1 Yr Requested', 'Extend 1 Yr Requested Date'),
    removalPath: '/esim/deleteSingleExtendOneYearRequest',
    removalSuccess: { 'Extend One Year Request Deleted Successfully': 'Extend One Year Request Removed Successfully' },
    exportTitle: 'Extend One Year Request',
  },
  certificate: {
    heading: 'BSNL certificates by device',
    listPath: '/esim/getDealerCertificateAll',
    columns: requestedCertificateColumns,
    removalPath: '/esim/deleteSingleCertificateRequest',
    removalSuccess: 'BSNL Certificate Request Deleted Successfully',
    exportTitle: 'Certificate Request',
  },
} satisfies Record<string, RequestedDeviceList>;
