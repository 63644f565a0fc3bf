import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { EsimDevice } from '../../shared/cards/esim-device';
import { CompanyCreationComponent } from './company-creation.component';
import { ConfirmPopupComponent } from './confirm-popup.component';
import { EndUserCreationComponent } from './end-user-creation.component';

/**
 * Returns a function that creates a vehicle for a device. The result of that function is `undefined` if nothing was
 * created.
 */
export function vehicleCreation() {
  const serverActions = inject(ServerActions);
  const popups = inject(Popups);
  return async (value: EsimDevice) => {
    const check = get('/site/getvehiclevalidation', { imei: value.imei });
    if (!(await serverActions.submit(check, { successResponse: { success: '' }, safeToRepeat: true })))
      return undefined;
    const customer = await popups.open(ConfirmPopupComponent);
    if (!customer) return undefined;
    return customer === 1
      ? popups.open(CompanyCreationComponent, { value })
      : popups.open(EndUserCreationComponent, { value });
  };
}
