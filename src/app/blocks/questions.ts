import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import type { AlertInput } from '@ionic/angular';
import { Overlays } from './overlays';

export interface Question {
  header: string;
  message?: string;
  /** The confirming button. */
  ok?: string;
  cancel?: string;
  inputs?: AlertInput[];
}

/** Asks before something changes. A tap beside the question never answers it. */
@Injectable({ providedIn: 'root' })
export class Questions {
  private readonly alerts = inject(AlertController);
  private readonly overlays = inject(Overlays);

  /** What was typed or chosen, by the inputs' names (an empty object without inputs); nothing on "Cancel". */
  async ask({ header, message, ok = 'Ok', cancel = 'Cancel', inputs = [] }: Question) {
    const create = async () => {
      const alert = await this.alerts.create({
        header,
        message,
        inputs,
        backdropDismiss: false,
        buttons: [
          { text: cancel, role: 'cancel' },
          { text: ok, role: 'confirm' },
        ],
      });
      // Whoever types an answer can confirm it without leaving the keyboard.
      alert.addEventListener('keydown', event => {
        const isTyped = event.key === 'Enter' && (event.target as HTMLElement).matches('.alert-input');
        if (isTyped) alert.querySelector<HTMLElement>('.alert-button-role-confirm')?.click();
      });
      return alert;
    };
    // The app asks some questions while it opens its first page; only the browser's buttons leave a question.
    const { role, data } = await this.overlays.show<{ values?: Record<string, string> }>(
      header + message,
      create,
      ({ navigationTrigger }) => navigationTrigger !== 'imperative',
    );
    return role === 'confirm' ? (data?.values ?? {}) : undefined;
  }
}
