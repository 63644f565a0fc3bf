import { inject } from '@angular/core';
import { map } from 'rxjs';
import { serverResource } from '@app/services/server-resource';
import { Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** How many approved invoices there are. Whatever their status, the answer calls them pending. */
export function pendingCount(request: () => Request) {
  const server = inject(Server);
  return serverResource(
    () =>
      server
        .record<{ pending: number | string }>(request(), 'pending')
        .pipe(map(answer => answer && String(answer.pending || 0))),
    '',
  );
}
