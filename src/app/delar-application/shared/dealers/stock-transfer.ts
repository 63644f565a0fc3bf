import { inject, Injectable } from '@angular/core';
import { ServerActions, SubmitOptions } from '@app/blocks/server-actions';
import { post } from '@app/services/server/request';

/** Devices that go from one dealer to another, both named by their suffixes. */
export interface Transfer {
  /** "---" leaves it to the server to know who holds them. */
  fromDelar: string;
  toDelar: string;
  imeiNo: readonly string[];
}

/** Every screen that hands devices on does it in this form. */
@Injectable({ providedIn: 'root' })
export class StockTransfer {
  private readonly serverActions = inject(ServerActions);

  /** Tells whether any device has moved. All is sent as text, though some servers list it as numbers. */
  async send(
    transfers: Transfer[],
    refusal: Pick<SubmitOptions<unknown>, 'refused' | 'showRefusalAs'> = { showRefusalAs: 'alert' },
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
        accepted: { updated: 'Updated Successfully' },
        howToCheck: 'Please check Stocks to see whether it is still there.',
        showAs: 'toast',
        ...refusal,
      },
    );
    return outcomes.some(({ accepted }) => accepted);
  }
}
