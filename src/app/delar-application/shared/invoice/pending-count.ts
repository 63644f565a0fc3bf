import { inject } from '@angular/core';
import { map } from 'rxjs';
import { serverResource } from '@app/services/server-resource';
import { Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/**
 * Loads the number of approved invoices or provider bills with the status given in the request. The server returns this
 * number as `pending`, whatever the status.
 */
export function createInvoiceCountResource(buildCountRequest: () => Request) {
  const server = inject(Server);
  return serverResource(
    () =>
      server
        .loadRecord<{ pending: number | string }>(buildCountRequest(), { requiredField: 'pending' })
        .pipe(map(response => response && String(response.pending || 0))),
    '',
  );
}
