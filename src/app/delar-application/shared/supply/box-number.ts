import { inject } from '@angular/core';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { parseAmount } from '../amount-in';

/** Loads the number that the server assigns to a new box. */
export function createBoxNumberResource(path: string) {
  const server = inject(Server);
  const { companyId } = inject(DealerSession).dealer;
  return serverResource<string | number>(
    () =>
      server.loadParsed(get(path, { companyid: companyId }), number =>
        parseAmount(number) ? (number as string | number) : undefined,
      ),
    '',
  );
}
