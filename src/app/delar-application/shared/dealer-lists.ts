import { inject, Injectable } from '@angular/core';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';

/** A dealer right below the one who is logged in. */
export interface SubDealer {
  /** The dealer's suffix. */
  id: string | number;
  name: string;
}

export interface CompanyVehicle {
  vin: string;
  imei: string;
}

/** What the screens of several areas choose from. */
@Injectable({ providedIn: 'root' })
export class DealerLists {
  private readonly server = inject(Server);
  private readonly session = inject(DealerSession);

  /** The ids of all dealers but the maker. */
  esimDealers() {
    return this.server.words(get('/global/getesimdealerlist'));
  }

  /** Who provides the SIM cards. */
  simProviders() {
    return this.server.words(get('/esim/getServiceProvider'));
  }

  subDealers() {
    return this.server.list<SubDealer>(get('/global/getdealerlist', { suffix: this.session.dealer.companySuffix }));
  }

  vehiclesOf(companyId: string) {
    return this.server.list<CompanyVehicle>(get('/global/getlistofvehiclesinfo', { companyId }));
  }
}
