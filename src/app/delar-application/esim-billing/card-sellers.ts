import { inject } from '@angular/core';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Returns a function that loads the providers who sell SIM cards and charge the manufacturer for their use. */
export function createCardSellersLoader() {
  const server = inject(Server);
  return () => server.loadChoices(get('/esim/getEsimProvider'));
}
