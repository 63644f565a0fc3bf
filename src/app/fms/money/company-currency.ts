import { inject } from '@angular/core';
import { serverResource } from '@app/services/server-resource';
import { get, serverUrl } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { noCurrency, parseCompanyCurrency } from './currency';

/** Loads the company's currency. Stays at `noCurrency` if the company hasn't picked one yet. */
export function companyCurrencyResource() {
  const server = inject(Server);
  const session = inject(Session);
  return serverResource(() => {
    const query = { companyid: session.user().companyId };
    const request = get(serverUrl('fmsUrl', '/currency/getFmsCurrencySettings'), query);
    return server.loadParsed(request, parseCompanyCurrency);
  }, noCurrency);
}
