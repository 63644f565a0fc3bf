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
  /** URL of the device's Track Now page. */
  linkApi: string;
  SlotNumber: string;
  EsimProvider: string;
  ExpiryDate: string;
  Comments: string;
}

/** Loads the device inventory, and remembers the mode selected on the "Stocks" page. */
@Injectable({ providedIn: 'root' })
export class Stock {
  private readonly server = inject(Server);
  private readonly dealerSession = inject(DealerSession);

  /**
   * Whether the "Stocks" page assigns devices or revokes them. The user's choice is kept in memory until the next
   * login.
   */
  readonly mode = linkedSignal<DealerLogin, 'Assign' | 'Revoke'>({
    source: () => this.dealerSession.dealer,
    computation: () => 'Assign',
  });

  loadInventory() {
    const request = get('/sensorise/getIccidDetails', { companyid: this.dealerSession.dealer.companyId });
    return this.server.loadList<IccidDetail>(request);
  }
}
