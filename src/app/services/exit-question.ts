import { inject, Injectable } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { onBackButton } from './phone/back-button';
import { exitApp } from './phone/exit-app';
import { Session } from './session/session';

/** Asks for confirmation before the phone's back button closes the app. Used on start pages. */
@Injectable({ providedIn: 'root' })
export class ExitQuestion {
  private readonly alerts = inject(AlertController);
  private readonly session = inject(Session);

  private exitPopup = false;

  /** Handles the back button until the calling component is destroyed. */
  askOnBackButton() {
    onBackButton(() => void this.ask());
  }

  async ask() {
    if (this.exitPopup) return;
    this.setExitPopup(true);
    const alert = await this.alerts.create({
      header: 'Exit',
      message: 'Are you sure? You want to exit!',
      backdropDismiss: false,
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Ok', role: 'exit' },
      ],
    });
    await alert.present();
    const { role } = await alert.onDidDismiss();
    this.setExitPopup(false);
    if (role === 'exit') await exitApp();
  }

  private setExitPopup(open: boolean) {
    this.exitPopup = open;
    this.session.write('exitPopup', open ? 'true' : 'false');
  }
}
