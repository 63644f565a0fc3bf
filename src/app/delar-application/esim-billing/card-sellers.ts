import { inject } from '@angular/core';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Those who sell cards, and bill the maker for their use. */
export function cardSellers() {
  const server = inject(Server);
  return () => server.choices(get('/esim/getEsimProvider'));
}
