import { inject } from '@angular/core';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Creates a function that loads the providers that sell SIM cards and bill the manufacturer for their use. */
export function createCardSellersLoader() {
  const server = inject(Server);
  return () => server.loadChoices(get('/esim/getEsimProvider'));
}
