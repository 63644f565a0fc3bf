import { inject } from '@angular/core';
import { Answers } from '@app/blocks/answers';
import { remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** Deletes a device from the service, and from the lists that the login brought. Tells whether it is gone. */
export function deletingDevices() {
  const answers = inject(Answers);
  const session = inject(DealerSession);

  return async (imeiNo: string) => {
    const isDeleted = await answers.tell(remove('/global/delete/imei', { imeiNo }), {
      accepted: { success: 'Successfully deleted' },
      refused: 'contact support team',
      unsure: 'Please use Check IMEI to see whether it was deleted.',
      mayBeGone: true,
      by: 'toast',
    });
    if (isDeleted) session.forget(imeiNo);
    return isDeleted;
  };
}
