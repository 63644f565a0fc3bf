import { inject, Injectable } from '@angular/core';
import { environment } from '@env/environment';
import { Questions } from '@app/blocks/questions';
import { isPhone } from '@app/services/phone/device';
import { FleetSession } from '@app/services/session/fleet-session';
import { Session } from '@app/services/session/session';
import { isNewer } from '@app/services/versions';

/** Prompts phone users to update when there's a newer version in the app stores. */
@Injectable({ providedIn: 'root' })
export class UpdatePrompt {
  private readonly fleetSession = inject(FleetSession);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);

  async offerUpdate() {
    const { appName, appVersion } = environment.app;
    const publishedVersion = this.session.getData('appSettings')?.appComVersion?.[appName];
    if (!isPhone() || !publishedVersion || !isNewer(publishedVersion, appVersion)) return;
    const message = 'A new update is now available. Please update from the appstore or playstore.';
    const wantsUpdate = await this.questions.ask({ header: 'Update Alert', message, okLabel: 'update' });
    if (wantsUpdate) await this.openAppStore();
  }

  private async openAppStore() {
    await this.fleetSession.end();
    const { openAppStore } = await import('@app/services/phone/app-store');
    openAppStore(environment.app.package);
  }
}
