import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { SubscriptionAlertComponent } from './subscription-alert.component';

/** Whether any of the user's vehicles have an expired subscription, and how often to show a notice about it. */
export interface ExpiryStatus {
  /** "Expired" makes a session's first notice due right away. */
  message?: string;
  /** Minimum number of hours between two notices. */
  interval?: number | string;
  /** The vehicles whose subscriptions have expired. */
  assets?: unknown[];
}

/** A response only counts as an expiry status if it has at least one of these fields. */
const identifyingFields: (keyof ExpiryStatus & string)[] = ['message', 'interval'];

/** Session key for the hour of the day (0 to 23) when we last showed a notice. */
const lastNoticeHourKey = 'SubscriptionDate';

/** Shows a popup with the vehicles whose subscriptions have expired, at the interval set by the server. */
@Injectable({ providedIn: 'root' })
export class ExpiryNotice {
  private readonly popups = inject(Popups);
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /**
   * Fetches the expiry status and shows a notice if one is due. Skips the notice if the page has closed in the
   * meantime, or if the user is busy.
   */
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

    // Don't interrupt users who are filling in a field or using a popup. The next visit to the grid checks again.
    const isUserBusy = document.activeElement?.matches('input, select, textarea, ion-modal *');
    if (isUserBusy) return;

    this.session.write(lastNoticeHourKey, currentHour);
    await this.popups.open(SubscriptionAlertComponent, { assets: expiryStatus.assets ?? [] });
  }
}

/**
 * Whether a notice is due. Only compares hours of the day, because we don't store the date of the last notice. With an
 * `interval` of 24 or more, the notice therefore never repeats within a session.
 */
export function isNoticeDue({ message, interval }: ExpiryStatus, currentHour: number, lastNoticeHour?: number) {
  const isFirstNotice = lastNoticeHour === undefined;
  if (isFirstNotice && message === 'Expired') return true;
  const hoursSinceLastNotice = currentHour - (lastNoticeHour ?? 0);
  return hoursSinceLastNotice >= parseInt(String(interval), 10);
}
