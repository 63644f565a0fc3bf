import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import type { AlertInput } from '@ionic/angular';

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

  /** What was typed or chosen, by the inputs' names (an empty object without inputs); nothing on "Cancel". */
  async ask({ header, message, ok = 'Ok', cancel = 'Cancel', inputs = [] }: Question) {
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
    await alert.present();
    const { role, data } = await alert.onDidDismiss<{ values?: Record<string, string> }>();
    return role === 'confirm' ? (data?.values ?? {}) : undefined;
  }
}
