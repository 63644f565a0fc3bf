import { inject, Injectable, linkedSignal } from '@angular/core';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLogin } from '@app/services/session/login-response';

/** A device with its SIM cards, as the inventory knows it. */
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

/** What the screens about a dealer's devices share, and what they remember. */
@Injectable({ providedIn: 'root' })
export class Stock {
  private readonly server = inject(Server);
  private readonly session = inject(DealerSession);

  /** The page is found as it was left, until somebody logs in anew. */
  readonly mode = linkedSignal<DealerLogin, 'Assign' | 'Revoke'>({
    source: () => this.session.dealer,
    computation: () => 'Assign',
  });

  iccidDetails() {
    return this.server.list<IccidDetail>(
      get('/sensorise/getIccidDetails', { companyid: this.session.dealer.companyId }),
    );
  }
}
