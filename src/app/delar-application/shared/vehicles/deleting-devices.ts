import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/**
 * Returns a function that deletes a device on the server and from the lists in the login response. Resolves to whether
 * the device was deleted.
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
