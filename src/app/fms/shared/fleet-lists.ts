import { inject, Injectable } from '@angular/core';
import { Transaction } from '@app/components/books/entry';
import { get, serverUrl } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

const groupPaths = {
  Expense: '/incomeexpensegroup/getFmsExpenseGroup',
  Income: '/incomeexpensegroup/getFmsIncomeGroup',
};

/** What the screens of the fleet management choose from. */
@Injectable({ providedIn: 'root' })
export class FleetLists {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** The company's vehicles by their plates, or those that a user sees. */
  vehicles(userid?: string) {
    const companyid = this.session.user().companyId;
    const query = userid === undefined ? { companyid } : { companyid, userid };
    return this.server.choicesByKey(get(serverUrl('fmsUrl', '/dashboard/getVehicleList'), query), 'vin');
  }

  /** The same of a company that is chosen by its id. */
  vehiclesOf(companyname: string) {
    return this.server.choicesByKey(
      get(serverUrl('fmsUrl', '/dashboard/getCompanyVehicleList'), { companyname }),
      'vin',
    );
  }

  /** The names of a vehicle's trips. */
  trips(vin: string) {
    const query = { companyid: this.session.user().companyId, vin };
    return this.server.choicesByKey(get(serverUrl('fmsUrl', '/trip/getFmsTrip'), query), 'tripname');
  }

  /** What the company calls the parts of its expenses or incomes. */
  groups(transaction: Transaction) {
    const companyid = this.session.user().companyId;
    return this.server.choicesByKey(get(serverUrl('fmsUrl', groupPaths[transaction]), { companyid }), 'description');
  }
}
