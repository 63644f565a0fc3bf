import { inject, Injectable } from '@angular/core';
import { Transaction } from '@app/components/books/entry';
import { get, serverUrl } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

const groupPaths = {
  Expense: '/incomeexpensegroup/getFmsExpenseGroup',
  Income: '/incomeexpensegroup/getFmsIncomeGroup',
};

/** Loads the options for fields in fleet management forms and reports. */
@Injectable({ providedIn: 'root' })
export class FleetLists {
  private readonly session = inject(Session);
  private readonly server = inject(Server);

  /**
   * Loads the plate numbers of the company's vehicles. With a `userId`, the server may leave out vehicles that this
   * user can't see.
   */
  loadPlateNumbers(userId?: string) {
    const companyQuery = this.buildCompanyQuery();
    const query = userId === undefined ? companyQuery : { ...companyQuery, userid: userId };
    return this.loadChoices('/dashboard/getVehicleList', query, 'vin');
  }

  /**
   * Loads the plate numbers of a company's vehicles. In spite of its name, the `companyname` parameter contains an ID.
   */
  loadCompanyPlateNumbers(companyId: string) {
    return this.loadChoices('/dashboard/getCompanyVehicleList', { companyname: companyId }, 'vin');
  }

  loadTripNames(plateNo: string) {
    return this.loadChoices('/trip/getFmsTrip', { ...this.buildCompanyQuery(), vin: plateNo }, 'tripname');
  }

  /** Loads the names of the company's expense or income groups. */
  loadGroupNames(transaction: Transaction) {
    return this.loadChoices(groupPaths[transaction], this.buildCompanyQuery(), 'description');
  }

  private buildCompanyQuery() {
    return { companyid: this.session.user().companyId };
  }

  /** Loads a list of records and picks one field from each. */
  private loadChoices(path: string, query: Record<string, string>, field: string) {
    return this.server.loadChoicesByKey(get(serverUrl('fmsUrl', path), query), field);
  }
}
