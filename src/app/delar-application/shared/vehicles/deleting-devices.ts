import { inject } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** Deletes a device from the service, and from the lists that the login brought. Tells whether it is gone. */
export function deletingDevices() {
  const serverActions = inject(ServerActions);
  const session = inject(DealerSession);

  return async (imeiNo: string) => {
    const isDeleted = await serverActions.submit(remove('/global/delete/imei', { imeiNo }), {
      accepted: { success: 'Successfully deleted' },
      refused: 'contact support team',
      howToCheck: 'Please use Check IMEI to see whether it was deleted.',
      reloadIfRefused: true,
      showAs: 'toast',
    });
    if (isDeleted) session.removeDevice(imeiNo);
    return isDeleted;
  };
}
