import { inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { get } from '@app/services/server/request';

/**
 * Creates a function that checks the password for card corrections on the server. If it's wrong, the user sees an error
 * message.
 */
export function createCardPasswordCheck() {
  const serverActions = inject(ServerActions);
  return (password: string) =>
    serverActions.submit(get('/esim/cardenddateupdatepassword', { password }), {
      successResponse: { 'Password Success.': noMessage },
      isIdempotent: true,
    });
}
