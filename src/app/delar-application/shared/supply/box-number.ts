import { inject } from '@angular/core';
import { serverResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { parseAmount } from '../amounts';

/** Loads the number that the server assigns to a new box. */
export function createBoxNumberResource(path: string) {
  const server = inject(Server);
  const { companyId } = inject(DealerSession).dealer;
  const request = get(path, { companyid: companyId });
  return serverResource<string | number>(
    () =>
      server.loadParsed(request, response => {
        const isNumber = parseAmount(response) !== undefined;
        return isNumber ? (response as string | number) : undefined;
      }),
    '',
  );
}
