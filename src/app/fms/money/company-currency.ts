import { inject } from '@angular/core';
import { latest } from '@app/services/latest';
import { get, onServer } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { noCurrency, readCompanyCurrency } from './currency';

/** What the company keeps its books in; both parts are empty as long as it has not chosen. */
export function companyCurrency() {
  const server = inject(Server);
  const session = inject(Session);
  return latest(() => {
    const companyid = session.user().companyId;
    return server.ask(get(onServer('fmsUrl', '/currency/getFmsCurrencySettings'), { companyid }), readCompanyCurrency);
  }, noCurrency);
}
