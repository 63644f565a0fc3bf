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

  private isOpen = false;

  /** Handles the back button until the calling component is destroyed. */
  askOnBackButton() {
    onBackButton(() => void this.ask());
  }

  async ask() {
    if (this.isOpen) return;
    this.setOpen(true);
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
    this.setOpen(false);
    if (role === 'exit') await exitApp();
  }

  private setOpen(isOpen: boolean) {
    this.isOpen = isOpen;
    this.session.write('exitPopup', isOpen ? 'true' : 'false');
  }
}
