import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { get } from '@app/services/server/request';
import { noMessage } from '../../shared/no-message';

/** Returns a function that checks the password for card corrections on the server. A wrong password shows a message. */
export function createCardPasswordCheck() {
  const serverActions = inject(ServerActions);
  return (password: string) =>
    serverActions.submit(get('/esim/cardenddateupdatepassword', { password }), {
      successResponse: { 'Password Success.': noMessage },
      canBeRepeated: true,
    });
}
