import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { get } from '@app/services/server/request';

/** The server knows the password that corrections of cards take. A wrong one is told to the user. */
export function cardPassword() {
  const serverActions = inject(ServerActions);
  return (password: string) =>
    serverActions.submit(get('/esim/cardenddateupdatepassword', { password }), {
      accepted: { 'Password Success.': '' },
      safeToRepeat: true,
    });
}
