import { inject } from '@angular/core';
import { SearchField } from '@app/blocks/list-page/search-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { manufacturer } from '@app/services/session/manufacturer';

/** Keys of the search fields, which are also the parameters of the request. */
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
 * Creates search fields that narrow down from an activation request to one of its invoices, and then to a box. Each
 * step is optional.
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

/** Creates search fields that narrow down from an invoice of the manufacturer to one of its boxes. */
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
