import { inject, Injectable } from '@angular/core';
import { Answers, Expected } from '@app/blocks/answers';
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
  private readonly answers = inject(Answers);

  /** Tells whether any device has moved. All is sent as text, though some servers list it as numbers. */
  async send(
    transfers: Transfer[],
    refusal: Pick<Expected<unknown>, 'refused' | 'refusedBy'> = { refusedBy: 'alert' },
  ) {
    const outcomes = await this.answers.sendAll(
      transfers.map(({ fromDelar, toDelar, imeiNo }) =>
        post('/simcard/update/asset/manager', {
          fromDelar: String(fromDelar),
          toDelar: String(toDelar),
          imeiNo: imeiNo.map(String),
        }),
      ),
      {
        accepted: { updated: 'Updated Successfully' },
        unsure: 'Please check Stocks to see whether it is still there.',
        by: 'toast',
        ...refusal,
      },
    );
    return outcomes.some(({ accepted }) => accepted);
  }
}
