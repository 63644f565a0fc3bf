import { inject } from '@angular/core';
import { FieldColumn } from '@app/blocks/data-grid/column';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { BoxSearchKey, createRequestedBoxSearchFields } from '../shared/supply/box-fields';
import { EsimDevice } from '../shared/cards/esim-device';

/** A device in an activation request. */
export interface RequestedDevice extends EsimDevice {
  /** The dealer who made the request. */
  carequestby: string;
}

/** How many days an activation can be backdated on the "eSIM card status" page. */
export const maxDaysSinceActivation = 7;

/**
 * Creates a searchable list of devices with an activation request. Users can narrow it down by request, invoice and
 * box. `initialRows` controls whether the list shows all devices or none before the first search.
 */
export function createRequestedDeviceSearch({ initialRows }: { initialRows: 'all' | 'none' }) {
  const { companyId, userId } = inject(DealerSession).dealer;
  const searchFields = createRequestedBoxSearchFields('esim');
  const buildRequest = (entries: Record<BoxSearchKey, string>) =>
    get(serverPaths.esimActivationReport, { companyid: companyId, dealer: userId, ...entries });
  const buildFullListRequest = () => buildRequest({ carequestid: '', invoiceno: '', serialno: '' });

  return searchResource<RequestedDevice, BoxSearchKey>({
    fields: {
      ...searchFields,
      // Searching without a CA request would load all devices, so require one if the list is meant to start empty.
      carequestid: { ...searchFields.carequestid, required: initialRows === 'none' },
    },
    request: buildRequest,
    fullListRequest: initialRows === 'all' ? buildFullListRequest : undefined,
    searchOnChange: true,
  });
}

export const requestedDeviceColumns: FieldColumn<RequestedDevice>[] = [
  { field: 'vltdsno', title: 'VLTD No' },
  { field: 'imei', title: 'IMEI No', rowHeader: true },
  { field: 'carequestby', title: 'CA Requested by' },
  { field: 'iccidno1', title: 'ICCID No 1' },
  { field: 'sim1', title: 'SIM 1' },
  { field: 'sim2', title: 'SIM 2' },
  { field: 'cardactivationdate', title: 'Card Activated Date', kind: 'date' },
  { field: 'cardenddate', title: 'Card End Date', kind: 'date' },
  { field: 'cardstatus', title: 'Card Status' },
  { field: 'purcomment', title: 'Comment' },
];

/** Converts a device to a BSNL certificate, except for the validity period, which the user picks later. */
export const toCertificateWithoutValidity = ({ carequestby, imei, vltdsno, createdby }: RequestedDevice) => ({
  dealerid: carequestby,
  imei,
  vltdsno,
  createdby,
});
