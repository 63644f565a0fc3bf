import { inject } from '@angular/core';
import { Questions } from '@app/blocks/questions';

/** Login for the accounting system. We ask for it each time it's needed and never store it. */
export type AccountsLogin = Record<'username' | 'password', string>;

/** Creates a function that prompts for the accounting system login. It resolves to `undefined` if the user cancels. */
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
