import { inject, Injectable } from '@angular/core';
import { Answers, Expected } from '@app/blocks/answers';
import { AjaxService } from '@app/services/server/ajax.service';
import { DealerSession } from '@app/services/session/dealer-session';
import { web } from '@app/services/server/web';

/** A device with its SIM cards, as the ICCID inventory knows it. */
export interface IccidDetail {
  companyid: string;
  imeino: string;
  simcardno1: string;
  simcardno2: string;
  vehiclenumber: string;
  createddate: string;
  providername: string;
  userid: string;
  /** The device's Track Now page. */
  linkApi: string;
  SlotNumber: string;
  EsimProvider: string;
  ExpiryDate: string;
  Comments: string;
}

/** Devices that go from one dealer to another, both named by their suffixes. */
export interface StockTransfer {
  /** "---" leaves it to the server to know who holds them. */
  fromDelar: string;
  toDelar: string;
  imeiNo: readonly string[];
}

/** What the screens about a dealer's devices share. */
@Injectable({ providedIn: 'root' })
export class Stock {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly session = inject(DealerSession);

  iccidDetails() {
    return this.ajax.ajaxGet<IccidDetail[]>(
      web('/sensorise/getIccidDetails', { companyid: this.session.dealer.companyId }),
    );
  }

  /** Tells whether devices have moved. */
  async transfer(
    transfers: StockTransfer[],
    refusal: Pick<Expected<unknown>, 'refused' | 'refusedBy'> = { refusedBy: 'alert' },
  ) {
    const moved = await this.answers.accepted(
      transfers.map(transfer => this.ajax.ajaxPostMethod(web('/simcard/update/asset/manager'), transfer)),
      { accepted: { updated: 'Updated Successfully' }, by: 'toast', ...refusal },
    );
    return moved.length > 0;
  }
}
