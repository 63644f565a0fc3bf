import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { Popups } from '@app/blocks/popup/popups';
import { AjaxService } from '@app/services/server/ajax.service';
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
  private readonly ajax = inject(AjaxService);
  private readonly popups = inject(Popups);
  private readonly session = inject(Session);

  async check(isWanted: () => boolean) {
    const [company, user] = [this.session.text('corpId') ?? '', this.session.text('userName') ?? ''];
    const hour = new Date().getHours();
    const query = `companyId=${encodeURIComponent(company)}&userId=${encodeURIComponent(user)}`;
    const value = await firstValueFrom(
      this.ajax.ajaxGet<ExpiryAnswer>(`${environment.serverUrl.web}/device/expiry?${query}`),
    );
    if (!value || !isWanted() || !isDue(value, hour, this.session.data('SubscriptionDate'))) return;
    this.session.write('SubscriptionDate', hour);
    await this.popups.open(SubscriptionAlertComponent, { value });
  }
}

/** Goes by the hour of the day alone, also for the last notice: no date is kept with it. */
export function isDue({ message, interval }: ExpiryAnswer, hour: number, last?: number) {
  if (last === undefined && message === 'Expired') return true;
  return hour - (last ?? 0) >= parseInt(String(interval), 10);
}
