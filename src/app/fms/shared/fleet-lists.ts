import { inject, Injectable } from '@angular/core';
import { Transaction } from '@app/components/books/entry';
import { get, serverUrl } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

const groupPaths = {
  Expense: '/incomeexpensegroup/getFmsExpenseGroup',
  Income: '/incomeexpensegroup/getFmsIncomeGroup',
};

/** Loads the choices for the forms and reports of the fleet management edition. */
@Injectable({ providedIn: 'root' })
export class FleetLists {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** Loads the plate numbers of the company's vehicles. With a `userid`, only those that this user may see. */
  vehicles(userid?: string) {
    const companyid = this.session.user().companyId;
    const query = userid === undefined ? { companyid } : { companyid, userid };
    return this.server.loadChoicesByKey(get(serverUrl('fmsUrl', '/dashboard/getVehicleList'), query), 'vin');
  }

  /** Loads the plate numbers of a company's vehicles. `companyname` is the company's id. */
  vehiclesOf(companyname: string) {
    return this.server.loadChoicesByKey(
      get(serverUrl('fmsUrl', '/dashboard/getCompanyVehicleList'), { companyname }),
      'vin',
    );
  }

  /** Loads the names of a vehicle's trips. */
  trips(vin: string) {
    const query = { companyid: this.session.user().companyId, vin };
    return this.server.loadChoicesByKey(get(serverUrl('fmsUrl', '/trip/getFmsTrip'), query), 'tripname');
  }

  /** Loads the names of the company's groups of expenses or incomes. */
  groups(transaction: Transaction) {
    const companyid = this.session.user().companyId;
    return this.server.loadChoicesByKey(
      get(serverUrl('fmsUrl', groupPaths[transaction]), { companyid }),
      'description',
    );
  }
}
