import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { environment } from '@env/environment';
import { AjaxService } from './ajax.service';
import { CommonService } from '../common.service';

/** Finds out why a request brought no answer, and tells the user. */
@Injectable({ providedIn: 'root' })
export class ServerCheck {
  private readonly ajax = inject(AjaxService);
  private readonly common = inject(CommonService);

  async isRunning() {
    const answer = await firstValueFrom(this.ajax.ajaxGetWithString(`${environment.serverUrl.web}/login/test`));
    return answer === '["Hi Web....!"]';
  }

  tellMaintenance() {
    return this.common.presentAlert(
      'Server maintanance error',
      'Sorry for the inconvenience please try after some times',
    );
  }

  /** The alert comes with a delay, whatever screen is open by then. */
  async explain(alertAfter: number) {
    if (!navigator.onLine) return this.common.networkChecker();
    if (await this.isRunning()) return;
    if (this.common.isLoading) void this.common.dismissLoader();
    setTimeout(() => void this.tellMaintenance(), alertAfter);
  }
}
