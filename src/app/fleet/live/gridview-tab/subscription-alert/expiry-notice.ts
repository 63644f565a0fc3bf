import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { SubscriptionAlertComponent } from './subscription-alert.component';

export interface ExpiryAnswer {
  message?: string;
  /** Hours between two notices. */
  interval?: number | string;
  /** The vehicles concerned. */
  assets?: unknown[];
}

/** Tells now and then which vehicles' subscriptions have run out. */
@Injectable({ providedIn: 'root' })
export class ExpiryNotice {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  async check(isWanted: () => boolean) {
    const { companyId, userId } = this.session.user();
    const hour = new Date().getHours();
    const request = get('/device/expiry', { companyId, userId });
    const answer = await firstValueFrom(this.server.record<ExpiryAnswer>(request, ['message', 'interval']));
    if (!answer || !isWanted() || !isDue(answer, hour, this.session.data('SubscriptionDate'))) return;
    // It would take the keys of whoever types, so it waits for the next opening.
    if (document.activeElement?.matches('input, select, textarea, ion-modal *')) return;
    this.session.write('SubscriptionDate', hour);
    await this.popups.open(SubscriptionAlertComponent, { assets: answer.assets ?? [] });
  }
}

/** Goes by the hour of the day alone, also for the last notice: no date is kept with it. */
export function isDue({ message, interval }: ExpiryAnswer, hour: number, last?: number) {
  if (last === undefined && message === 'Expired') return true;
  return hour - (last ?? 0) >= parseInt(String(interval), 10);
}
