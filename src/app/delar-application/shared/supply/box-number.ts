import { inject } from '@angular/core';
import { latest } from '@app/services/latest';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { amountIn } from '../amount-in';

/** The number that the server gives to a new box. */
export function boxNumber(path: string) {
  const server = inject(Server);
  const { companyId } = inject(DealerSession).dealer;
  return latest<string | number>(
    () =>
      server.ask(get(path, { companyid: companyId }), number =>
        amountIn(number) ? (number as string | number) : undefined,
      ),
    '',
  );
}
