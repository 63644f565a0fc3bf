import { inject, Injectable } from '@angular/core';
import { ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';

/** Devices to move from one dealer to another. Dealers are identified by their suffixes. */
export interface Transfer {
  /** Pass "---" to let the server work out which dealer currently has the devices. */
  fromDelar: string;
  toDelar: string;
  imeiNo: readonly string[];
}

/** Moves devices from one dealer to another. */
@Injectable({ providedIn: 'root' })
export class StockTransfer {
  private readonly serverActions = inject(ServerActions);

  /** Returns whether the server confirmed at least one transfer. */
  async transferDevices(
    transfers: Transfer[],
    refusalOptions: Pick<SubmitOptions<unknown>, 'refusalMessages' | 'showRefusalAs'> = { showRefusalAs: 'alert' },
  ) {
    // Some servers send suffixes and IMEIs as numbers but expect strings back.
    const requests = transfers.map(({ fromDelar, toDelar, imeiNo }) =>
      post('/simcard/update/asset/manager', {
        fromDelar: String(fromDelar),
        toDelar: String(toDelar),
        imeiNo: imeiNo.map(String),
      }),
    );
    const outcomes = await this.serverActions.sendAll(requests, {
      successResponse: { updated: 'Updated Successfully' },
      noResponseHint: 'Please check Stocks to see whether it is still there.',
      showMessageAs: 'toast',
      ...refusalOptions,
    });
    return outcomes.some(({ accepted }) => accepted);
  }
}
