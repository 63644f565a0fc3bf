import { inject } from '@angular/core';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { get } from '@app/services/server/request';
import { EsimDevice } from '../../shared/cards/esim-device';
import { CompanyCreationComponent } from './company-creation.component';
import { ConfirmPopupComponent, customerKinds } from './confirm-popup.component';
import { EndUserCreationComponent } from './end-user-creation.component';

/**
 * Creates a function that walks the user through adding a vehicle for a device. It resolves to `undefined` unless the
 * server confirmed the new vehicle.
 */
export function createVehicleWorkflow() {
  const serverActions = inject(ServerActions);
  const popups = inject(Popups);
  return async (device: EsimDevice) => {
    const checkRequest = get('/site/getvehiclevalidation', { imei: device.imei });
    const canHaveVehicle = await serverActions.submit(checkRequest, {
      successResponse: { success: noMessage },
      isIdempotent: true,
    });
    if (!canHaveVehicle) return undefined;

    const customerKind = await popups.open(ConfirmPopupComponent);
    if (!customerKind) return undefined;
    return customerKind === customerKinds.company
      ? popups.open(CompanyCreationComponent, { value: device })
      : popups.open(EndUserCreationComponent, { value: device });
  };
}
