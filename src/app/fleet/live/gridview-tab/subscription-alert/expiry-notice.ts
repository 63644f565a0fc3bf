import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { SubscriptionAlertComponent } from './subscription-alert.component';

export interface ExpiryAnswer {
  message?: string;
  /** Minimum number of hours between two notices. */
  interval?: number | string;
  /** The vehicles whose subscriptions have expired. */
  assets?: unknown[];
}

/** Opens a popup with the vehicles whose subscriptions have expired, at the interval that the server sets. */
@Injectable({ providedIn: 'root' })
export class ExpiryNotice {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  async check(isPageOpen: () => boolean) {
    const { companyId, userId } = this.session.user();
    const hour = new Date().getHours();
    const request = get('/device/expiry', { companyId, userId });
    const expiry = await firstValueFrom(this.server.loadRecord<ExpiryAnswer>(request, ['message', 'interval']));
    if (!expiry || !isPageOpen() || !isDue(expiry, hour, this.session.getData('SubscriptionDate'))) return;
    // Don't interrupt the user's typing. The next visit to the grid checks again.
    if (document.activeElement?.matches('input, select, textarea, ion-modal *')) return;
    this.session.write('SubscriptionDate', hour);
    await this.popups.open(SubscriptionAlertComponent, { assets: expiry.assets ?? [] });
  }
}

/** Whether to show the notice now. Compares hours of the day only, because the date of the last notice isn't stored. */
export function isDue({ message, interval }: ExpiryAnswer, hour: number, lastHour?: number) {
  if (lastHour === undefined && message === 'Expired') return true;
  return hour - (lastHour ?? 0) >= parseInt(String(interval), 10);
}
