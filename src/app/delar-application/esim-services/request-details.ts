import { FieldColumn } from '@app/blocks/data-grid/column';
import { requestedCertificateColumns, requestedColumns, RequestedService } from './requested-service';

/** Describes the list of devices for which the user has requested one kind of service. */
export interface RequestDetails {
  heading: string;
  list: string;
  columns: readonly FieldColumn<RequestedService>[];
  remove: string;
  /** The server's success text for a removal. A record maps this text to the one that the user sees instead. */
  removed: string | Record<string, string>;
  /** Title of the exported file. */
  file: string;
}

export const requestDetails = {
  topup: {
    heading: 'Top-ups by device',
    list: '/esim/getDealerTopupAll',
    columns: requestedColumns('Topup Requested', 'Topup Requested Date'),
    remove: '/esim/deleteSingleEsimTopupRequest',
    removed: { 'Topup Request Deleted Successfully': 'Topup Request Removed Successfully' },
    file: 'Topup Request',
  },
  extension: {
    heading: 'Extensions by device',
    list: '/esim/getDealerExtendOneYearAll',
    columns: requestedColumns('Extend 1 Yr Requested', 'Extend 1 Yr Requested Date'),
    remove: '/esim/deleteSingleExtendOneYearRequest',
    removed: { 'Extend One Year Request Deleted Successfully': 'Extend One Year Request Removed Successfully' },
    file: 'Extend One Year Request',
  },
  certificate: {
    heading: 'BSNL certificates by device',
    list: '/esim/getDealerCertificateAll',
    columns: requestedCertificateColumns,
    remove: '/esim/deleteSingleCertificateRequest',
    removed: 'BSNL Certificate Request Deleted Successfully',
    file: 'Certificate Request',
  },
} satisfies Record<string, RequestDetails>;
