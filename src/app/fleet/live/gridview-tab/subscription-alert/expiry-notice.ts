import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { SubscriptionAlertComponent } from './subscription-alert.component';

/** Whether subscriptions of the user's vehicles have expired, and how often to show a notice. */
export interface ExpiryStatus {
  /** "Expired" if subscriptions have expired. */
  message?: string;
  /** Minimum number of hours between two notices. */
  interval?: number | string;
  /** The vehicles whose subscriptions have expired. */
  assets?: unknown[];
}

/** A response needs at least one of these fields. Without them, it isn't an expiry status. */
const identifyingFields: (keyof ExpiryStatus & string)[] = ['message', 'interval'];

/** The session's key for the hour of the day (0 to 23) at which the last notice was shown. */
const lastNoticeHourKey = 'SubscriptionDate';

/** Opens a popup with the vehicles whose subscriptions have expired, at the interval that the server sets. */
@Injectable({ providedIn: 'root' })
export class ExpiryNotice {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Asks the server whether a notice is due, and shows it unless the page has closed in the meantime. */
  async showNoticeIfDue(isPageOpen: () => boolean) {
    const { companyId, userId } = this.session.user();
    const currentHour = new Date().getHours();
    const request = get('/device/expiry', { companyId, userId });
    const expiryStatus = await firstValueFrom(
      this.server.loadRecord<ExpiryStatus>(request, { anyOf: identifyingFields }),
    );
    if (!expiryStatus || !isPageOpen()) return;

    const lastNoticeHour = this.session.getData(lastNoticeHourKey);
    if (!isNoticeDue(expiryStatus, currentHour, lastNoticeHour)) return;

    // Don't interrupt the user's typing. The next visit to the grid checks again.
    const isUserBusy = document.activeElement?.matches('input, select, textarea, ion-modal *');
    if (isUserBusy) return;

    this.session.write(lastNoticeHourKey, currentHour);
    await this.popups.open(SubscriptionAlertComponent, { assets: expiryStatus.assets ?? [] });
  }
}

/** Whether to show the notice now. Compares only hours of the day, because the date of the last notice isn't stored. */
export function isNoticeDue({ message, interval }: ExpiryStatus, currentHour: number, lastNoticeHour?: number) {
  const isFirstNotice = lastNoticeHour === undefined;
  if (isFirstNotice && message === 'Expired') return true;
  const hoursSinceLastNotice = currentHour - (lastNoticeHour ?? 0);
  return hoursSinceLastNotice >= parseInt(String(interval), 10);
}
