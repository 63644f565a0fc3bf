import { inject } from '@angular/core';
import { map } from 'rxjs';
import { latest } from '@app/services/latest';
import { Request } from '@app/services/server/request';
import { Server } from '@app/services/server/server';

/** How many approved invoices there are. Whatever their status, the answer calls them pending. */
export function pendingCount(request: () => Request) {
  const server = inject(Server);
  return latest(
    () =>
      server
        .record<{ pending: number | string }>(request(), 'pending')
        .pipe(map(answer => answer && String(answer.pending || 0))),
    '',
  );
}
