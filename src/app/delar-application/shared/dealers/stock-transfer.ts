import { inject, Injectable } from '@angular/core';
import { ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';

/** Devices to move from one dealer to another. Dealers are identified by their suffixes. */
export interface Transfer {
  /** "---" lets the server find the current dealer. */
  fromDelar: string;
  toDelar: string;
  imeiNo: readonly string[];
}

/** Moves devices between dealers, for all screens. */
@Injectable({ providedIn: 'root' })
export class StockTransfer {
  private readonly serverActions = inject(ServerActions);

  /**
   * Returns whether at least one transfer succeeded. Converts all values to strings, as some servers list them as
   * numbers.
   */
  async send(
    transfers: Transfer[],
    refusal: Pick<SubmitOptions<unknown>, 'refusalMessages' | 'showRefusalAs'> = { showRefusalAs: 'alert' },
  ) {
    const outcomes = await this.serverActions.sendAll(
      transfers.map(({ fromDelar, toDelar, imeiNo }) =>
        post('/simcard/update/asset/manager', {
          fromDelar: String(fromDelar),
          toDelar: String(toDelar),
          imeiNo: imeiNo.map(String),
        }),
      ),
      {
        successResponse: { updated: 'Updated Successfully' },
        howToCheck: 'Please check Stocks to see whether it is still there.',
        showMessageAs: 'toast',
        ...refusal,
      },
    );
    return outcomes.some(({ accepted }) => accepted);
  }
}
