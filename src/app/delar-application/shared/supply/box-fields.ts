import { inject } from '@angular/core';
import { SearchField } from '@app/blocks/list-page/search-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

/** Keys of the search fields. They double as query parameters. */
export type BoxSearchKey = 'carequestid' | 'invoiceno' | 'serialno';

const pathsByProvider = {
  esim: {
    requests: '/esim/getCaRequest',
    requestedInvoices: '/esim/getDealerCAInvoice',
    boughtInvoices: '/esim/getDealerInvoice',
    boxes: '/esim/getInvoiceSerial',
  },
  sensorise: {
    requests: '/sensorise/getCaRequest',
    requestedInvoices: '/sensorise/getDealerCAInvoice',
    boughtInvoices: '/sensorise/getDealerInvoice',
    boxes: '/sensorise/getInvoiceSerial',
  },
};
type Provider = keyof typeof pathsByProvider;

/**
 * Creates search fields that narrow the results down from an activation request to one of its invoices, and then to a
 * box. None of the fields are required by default.
 */
export function createRequestedBoxSearchFields(provider: Provider): Record<BoxSearchKey, SearchField<BoxSearchKey>> {
  const server = inject(Server);
  const { companyId: companyid, userId: dealer } = inject(DealerSession).dealer;
  const paths = pathsByProvider[provider];
  return {
    carequestid: {
      label: 'CA request',
      choices: () => server.loadChoicesByKey(get(paths.requests, { companyid, dealer }), 'carequestid'),
    },
    invoiceno: {
      label: 'Invoice',
      dependsOn: 'carequestid',
      choices: ({ carequestid }) =>
        server.loadChoicesByKey(get(paths.requestedInvoices, { companyid, dealer, carequestid }), 'invoiceno'),
    },
    serialno: createBoxField(server, paths.boxes, companyid),
  };
}

/** Creates search fields for choosing an invoice from the manufacturer and, optionally, one of its boxes. */
export function createBoughtBoxSearchFields(
  provider: Provider,
): Record<'invoiceno' | 'serialno', SearchField<'invoiceno' | 'serialno'>> {
  const server = inject(Server);
  const dealer = inject(DealerSession).dealer.userId;
  const companyid = manufacturer.companyId;
  const paths = pathsByProvider[provider];
  return {
    invoiceno: {
      label: 'Invoice',
      required: true,
      choices: () => server.loadChoicesByKey(get(paths.boughtInvoices, { companyid, dealer }), 'invoiceno'),
    },
    serialno: createBoxField(server, paths.boxes, companyid),
  };
}

const createBoxField = (server: Server, path: string, companyid: string): SearchField<'invoiceno' | 'serialno'> => ({
  label: 'Box',
  dependsOn: 'invoiceno',
  choices: ({ invoiceno }) => server.loadChoicesByKey(get(path, { companyid, invoiceno }), 'serialno'),
});
