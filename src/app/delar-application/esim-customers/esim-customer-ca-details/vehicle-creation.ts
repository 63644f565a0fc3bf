import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { EsimDevice } from '../../shared/cards/esim-device';
import { CompanyCreationComponent } from './company-creation.component';
import { ConfirmPopupComponent } from './confirm-popup.component';
import { EndUserCreationComponent } from './end-user-creation.component';

/** Fits a device into a new vehicle. What it hands back tells of a change. */
export function vehicleCreation() {
  const answers = inject(Answers);
  const popups = inject(Popups);
  return async (value: EsimDevice) => {
    const check = get('/site/getvehiclevalidation', { imei: value.imei });
    if (!(await answers.tell(check, { accepted: { success: '' }, harmless: true }))) return undefined;
    const customer = await popups.open(ConfirmPopupComponent);
    if (!customer) return undefined;
    return customer === 1
      ? popups.open(CompanyCreationComponent, { value })
      : popups.open(EndUserCreationComponent, { value });
  };
}
