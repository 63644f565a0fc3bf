import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/**
 * Returns a function that deletes a device on the server and, once that's confirmed, removes it from the device lists
 * we received at login. It resolves to whether the server confirmed the deletion.
 */
export function createDeviceDeletion() {
  const serverActions = inject(ServerActions);
  const dealerSession = inject(DealerSession);

  return async (imeiNo: string) => {
    const isDeleted = await serverActions.submit(remove('/global/delete/imei', { imeiNo }), {
      successResponse: { success: 'Successfully deleted' },
      refusalMessages: 'contact support team',
      noResponseHint: 'Please use Check IMEI to see whether it was deleted.',
      reloadIfRefused: true,
      showMessageAs: 'toast',
    });
    if (isDeleted) dealerSession.removeDevice(imeiNo);
    return isDeleted;
  };
}
