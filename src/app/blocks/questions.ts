import { inject, Injectable } from '@angular/core';
import type { AlertButton, AlertInput, AlertOptions } from '@ionic/angular';
import { AlertController } from '@app/services/overlay-controllers';
import { Dialogs } from '@app/services/dialogs';
import { Overlays } from './overlays';

export interface Question {
  header: string;
  subHeader?: string;
  message?: string;
  /** The confirming button. */
  ok?: string;
  cancel?: string;
  /** The confirming button looks like what it does. */
  removes?: boolean;
  inputs?: AlertInput[];
  password?: PasswordCheck;
}

/** Has a password typed, without which nothing goes ahead. Among the answers it goes by the name `password`. */
interface PasswordCheck {
  placeholder?: string;
  isRight: (typed: string) => boolean | Promise<boolean>;
  /** Told after a wrong one, unless `isRight` has done so. */
  wrong?: string;
}

/** The question where nobody has given its words: they repeat the verb. */
const usualQuestion = (verb: string, what: string): Question => ({
  header: verb,
  message: `${verb} ${what}?`,
  ok: verb,
  removes: true,
});

/** Asks before something changes. A tap beside a question never answers it. */
@Injectable({ providedIn: 'root' })
export class Questions {
  private readonly alerts = inject(AlertController);
  private readonly dialogs = inject(Dialogs);
  private readonly overlays = inject(Overlays);

  /** What was typed or chosen, by the inputs' names (an empty object without inputs); nothing on "Cancel". */
  async ask({ header, subHeader, message, ok = 'Ok', cancel = 'Cancel', removes, inputs = [], password }: Question) {
    const field: AlertInput = { name: 'password', type: 'password', placeholder: password?.placeholder ?? 'Password' };
    const { role, data } = await this.show<{ values?: Record<string, string> }>(`${header}${message}`, {
      header,
      subHeader,
      message,
      inputs: password ? [field, ...inputs] : inputs,
      backdropDismiss: false,
      buttons: [
        { text: cancel, role: 'cancel' },
        { text: ok, role: 'confirm', cssClass: removes ? 'removes' : undefined },
      ],
    });
    if (role !== 'confirm') return undefined;
    const typed = data?.values ?? {};
    if (!password || (await password.isRight(typed['password']))) return typed;
    if (password.wrong) await this.dialogs.presentToast(password.wrong, 'refusal');
    return undefined;
  }

  /** Whether something may be done: it asks first where it has a question, or takes `what` away. */
  async confirmAction(verb: string, what: string, { ask, removes }: { ask?: Question; removes?: boolean }) {
    const question = ask ?? (removes ? usualQuestion(verb, what) : undefined);
    return !question || !!(await this.ask({ removes, ...question }));
  }

  /** Before somebody leaves what he has entered. */
  async confirmLeaving() {
    const question = { header: 'Leave without saving?', message: 'What you have entered will be lost.' };
    return !!(await this.ask({ ...question, ok: 'Leave', cancel: 'Stay' }));
  }

  /** Which of a few ways to go; nothing on "Cancel", in place of which some questions go by a tap beside them. */
  async choose<Way extends string>(header: string, ways: readonly Way[], { goesByTap = false } = {}) {
    const buttons = ways.map((text): AlertButton => ({ text, role: text }));
    if (!goesByTap) buttons.push({ text: 'Cancel', role: 'cancel' });
    const { role } = await this.show(header, { header, buttons, backdropDismiss: goesByTap });
    return ways.find(way => way === role);
  }

  /** The app asks some questions while it opens its first page; only the browser's buttons leave a question. */
  private show<T>(name: string, options: AlertOptions) {
    const create = async () => {
      const alert = await this.alerts.create(options);
      alert.addEventListener('keydown', event => {
        if (event.key === 'Escape') {
          // Ionic would take away a toast that has come meanwhile, too.
          event.stopPropagation();
          void alert.dismiss(undefined, 'cancel');
        }
        // Whoever types an answer can confirm it without leaving the keyboard.
        const isTyped = event.key === 'Enter' && (event.target as HTMLElement).matches('.alert-input');
        if (isTyped) alert.querySelector<HTMLElement>('.alert-button-role-confirm')?.click();
      });
      return alert;
    };
    return this.overlays.show<T>(name, create, ({ navigationTrigger }) => navigationTrigger !== 'imperative');
  }
}
