import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { get } from '@app/services/server/request';

/**
 * Returns a function that asks the server whether the password for corrections of cards is correct. If not, the user
 * sees a message.
 */
export function cardPassword() {
  const serverActions = inject(ServerActions);
  return (password: string) =>
    serverActions.submit(get('/esim/cardenddateupdatepassword', { password }), {
      accepted: { 'Password Success.': '' },
      safeToRepeat: true,
    });
}
