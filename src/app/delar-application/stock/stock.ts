import { inject, Injectable, linkedSignal } from '@angular/core';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLogin } from '@app/services/session/login-response';

/** A device in the inventory, with its SIM cards. */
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

/** State that the screens for a dealer's devices share and remember. */
@Injectable({ providedIn: 'root' })
export class Stock {
  private readonly server = inject(Server);
  private readonly session = inject(DealerSession);

  /** Keeps the selected mode until the next login. */
  readonly mode = linkedSignal<DealerLogin, 'Assign' | 'Revoke'>({
    source: () => this.session.dealer,
    computation: () => 'Assign',
  });

  iccidDetails() {
    return this.server.loadList<IccidDetail>(
      get('/sensorise/getIccidDetails', { companyid: this.session.dealer.companyId }),
    );
  }
}
