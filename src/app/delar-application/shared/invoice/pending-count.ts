import { inject } from '@angular/core';
import { map } from 'rxjs';
import { serverResource } from '@app/services/server-resource';
import { Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** Loads the number of approved invoices. The response calls it `pending` for every status. */
export function createInvoiceCountResource(request: () => Request) {
  const server = inject(Server);
  return serverResource(
    () =>
      server
        .loadRecord<{ pending: number | string }>(request(), 'pending')
        .pipe(map(response => response && String(response.pending || 0))),
    '',
  );
}
