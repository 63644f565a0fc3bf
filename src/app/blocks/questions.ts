import { inject, Injectable } from '@angular/core';
import type { NavigationStart } from '@angular/router';
import type { AlertButton, AlertInput, AlertOptions } from '@ionic/angular';
import { AlertController } from '@app/services/overlay-controllers';
import { Dialogs } from '@app/services/dialogs';
import { Overlays } from './overlays';

export interface Question {
  header: string;
  subHeader?: string;
  message?: string;
  /** "Ok" by default. */
  okLabel?: string;
  cancelLabel?: string;
  /** Shows the confirming button as destructive. */
  isDestructive?: boolean;
  inputs?: AlertInput[];
  password?: PasswordCheck;
}

/** A password that the user has to enter. `ask` returns it with the key `password`. */
interface PasswordCheck {
  placeholder?: string;
  isCorrect: (password: string) => boolean | Promise<boolean>;
  /** Message after a wrong password. Leave it out if `isCorrect` shows one itself. */
  wrongPasswordMessage?: string;
}

const buildDefaultQuestion = (verb: string, subject: string): Question => ({
  header: verb,
  message: `${verb} ${subject}?`,
  okLabel: verb,
  isDestructive: true,
});

/** Asks for confirmation before something changes. */
@Injectable({ providedIn: 'root' })
export class Questions {
  private readonly alerts = inject(AlertController);
  private readonly dialogs = inject(Dialogs);
  private readonly overlays = inject(Overlays);

  /**
   * Shows a question. Returns the entered values by the names of the inputs; without inputs, the object is empty.
   * Returns `undefined` if the user cancels or enters a wrong password.
   */
  async ask({
    header,
    subHeader,
    message,
    okLabel = 'Ok',
    cancelLabel = 'Cancel',
    isDestructive,
    inputs = [],
    password,
  }: Question) {
    const passwordInput: AlertInput = {
      name: 'password',
      type: 'password',
      placeholder: password?.placeholder ?? 'Password',
    };
    // Calls with the same key are ignored while the question opens, so that a double click asks only once.
    const questionKey = `${header}${message}`;
    const { role, data } = await this.show<{ values?: Record<string, string> }>(questionKey, {
      header,
      subHeader,
      message,
      inputs: password ? [passwordInput, ...inputs] : inputs,
      backdropDismiss: false,
      buttons: [
        { text: cancelLabel, role: 'cancel' },
        { text: okLabel, role: 'confirm', cssClass: isDestructive ? 'destructive' : undefined },
      ],
    });
    if (role !== 'confirm') return undefined;
    const values = data?.values ?? {};
    if (!password || (await password.isCorrect(values['password']))) return values;
    if (password.wrongPasswordMessage) await this.dialogs.presentToast(password.wrongPasswordMessage, 'error');
    return undefined;
  }

  /**
   * Returns whether an action may run. Asks the user first if the action has a `confirmation` or is destructive. By
   * default, the question consists of the verb and the subject, for example "Delete KA 01 A 1?".
   */
  async confirmAction(
    verb: string,
    subject: string,
    { confirmation, isDestructive }: { confirmation?: Question; isDestructive?: boolean },
  ) {
    const question = confirmation ?? (isDestructive ? buildDefaultQuestion(verb, subject) : undefined);
    return !question || !!(await this.ask({ isDestructive, ...question }));
  }

  /** Asks whether to discard unsaved entries. */
  async confirmLeaving() {
    const question = { header: 'Leave without saving?', message: 'What you have entered will be lost.' };
    return !!(await this.ask({ ...question, okLabel: 'Leave', cancelLabel: 'Stay' }));
  }

  /**
   * Lets the user choose one of a few options. Returns `undefined` if the user cancels: with the button "Cancel", or
   * with `closesOnTapOutside` by a tap outside the question.
   */
  async choose<Option extends string>(header: string, options: readonly Option[], { closesOnTapOutside = false } = {}) {
    const buttons = options.map((text): AlertButton => ({ text, role: text }));
    if (!closesOnTapOutside) buttons.push({ text: 'Cancel', role: 'cancel' });
    const { role } = await this.show(header, { header, buttons, backdropDismiss: closesOnTapOutside });
    return options.find(option => option === role);
  }

  private show<T>(key: string, options: AlertOptions) {
    const createAlert = async () => {
      const alert = await this.alerts.create(options);
      alert.addEventListener('keydown', event => {
        if (event.key === 'Escape') {
          // Otherwise Ionic would also close a toast that is open.
          event.stopPropagation();
          void alert.dismiss(undefined, 'cancel');
        }
        const isEnterInField = event.key === 'Enter' && (event.target as HTMLElement).matches('.alert-input');
        if (isEnterInField) alert.querySelector<HTMLElement>('.alert-button-role-confirm')?.click();
      });
      return alert;
    };
    // Keep prompts open when the app itself navigates, because some appear while it's still opening its first page.
    const closesOnNavigation = ({ navigationTrigger }: NavigationStart) => navigationTrigger !== 'imperative';
    return this.overlays.show<T>(key, createAlert, closesOnNavigation);
  }
}
