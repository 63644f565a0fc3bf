import { inject } from '@angular/core';
import { Questions } from '@app/blocks/questions';

/** Typed when something is made or deleted for good, and forgotten with the request that takes it. */
export type Login = Record<'username' | 'password', string>;

/** Asks for the login of the accounts, and tells what it is for. */
export function accountsLogin() {
  const questions = inject(Questions);
  return async (message: string, header: string): Promise<Login | undefined> => {
    const typed = await questions.ask({
      header,
      message,
      ok: 'Submit',
      inputs: [
        {
          name: 'username',
          placeholder: 'Enter the User Name',
          attributes: { 'aria-label': 'User Name', autocapitalize: 'none', autocorrect: false },
        },
        {
          name: 'password',
          type: 'password',
          placeholder: 'Enter the Password',
          attributes: { 'aria-label': 'Password' },
        },
      ],
    });
    return typed && { username: typed['username'], password: typed['password'] };
  };
}
