import { inject } from '@angular/core';
import { Questions } from '@app/blocks/questions';

/** The login for the accounting system. The user enters it for each request, and it is never stored. */
export type AccountsLogin = Record<'username' | 'password', string>;

/** Returns a function that asks the user for the login. It resolves to `undefined` if the user cancels. */
export function createAccountsLoginPrompt() {
  const questions = inject(Questions);
  return async (message: string, header: string): Promise<AccountsLogin | undefined> => {
    const entries = await questions.ask({
      header,
      message,
      okLabel: 'Submit',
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
    if (!entries) return undefined;
    return { username: entries['username'], password: entries['password'] };
  };
}
