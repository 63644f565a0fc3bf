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
  /** Styles the confirm button as destructive. */
  isDestructive?: boolean;
  inputs?: AlertInput[];
  password?: PasswordCheck;
}

/** Makes the user enter a password, which `ask` returns under the key `password`. */
interface PasswordCheck {
  placeholder?: string;
  isCorrect: (password: string) => boolean | Promise<boolean>;
  /** Shown after a wrong password. Leave this out if `isCorrect` shows its own message. */
  wrongPasswordMessage?: string;
}

const buildDefaultQuestion = (verb: string, subject: string): Question => ({
  header: verb,
  message: `${verb} ${subject}?`,
  okLabel: verb,
  isDestructive: true,
});

/** Shows confirmation prompts and other questions. */
@Injectable({ providedIn: 'root' })
export class Questions {
  private readonly alerts = inject(AlertController);
  private readonly dialogs = inject(Dialogs);
  private readonly overlays = inject(Overlays);

  /**
   * Shows a prompt and returns the values that the user entered, keyed by input name. For checkboxes, returns an array
   * of the ticked values instead. Without inputs, the object is empty. Returns `undefined` if the user cancels or
   * enters a wrong password.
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
    // `Overlays` uses this key to ignore repeated calls, so a double click only asks once.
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
   * Returns whether to go ahead with an action. Asks the user first if the action has a `confirmation` prompt or is
   * destructive. The default prompt combines the verb and the subject, e.g. "Delete KA 01 A 1?".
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
   * Lets the user choose one of a few options. Returns `undefined` if they cancel. With `closesOnTapOutside`, users
   * cancel by tapping outside the prompt instead of pressing "Cancel".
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
          // Keep Ionic from closing an open toast as well.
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
