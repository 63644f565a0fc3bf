import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { get } from '@app/services/server/request';

/** The server knows the password that corrections of cards take. A wrong one is told to the user. */
export function cardPassword() {
  const answers = inject(Answers);
  return (password: string) =>
    answers.tell(get('/esim/cardenddateupdatepassword', { password }), {
      accepted: { 'Password Success.': '' },
      harmless: true,
    });
}
