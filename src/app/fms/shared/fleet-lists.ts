import { inject, Injectable } from '@angular/core';
import { get, onServer } from '@app/services/server/request';
import { isRefusal, Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/** What the screens of the fleet management choose from. */
@Injectable({ providedIn: 'root' })
export class FleetLists {
  private readonly server = inject(Server);
  private readonly session = inject(Session);

  /** The company's vehicles by their plates, or those that a user sees. */
  vehicles(userid?: string) {
    const companyid = this.session.user().companyId;
    const query = userid === undefined ? { companyid } : { companyid, userid };
    return this.server.ask(get(onServer('fmsUrl', '/dashboard/getVehicleList'), query), named('vin'));
  }

  /** The same of a company that is chosen by its id. */
  vehiclesOf(companyname: string) {
    return this.server.ask(get(onServer('fmsUrl', '/dashboard/getCompanyVehicleList'), { companyname }), named('vin'));
  }

  /** The names of a vehicle's trips. */
  trips(vin: string) {
    const query = { companyid: this.session.user().companyId, vin };
    return this.server.ask(get(onServer('fmsUrl', '/trip/getFmsTrip'), query), named('tripname'));
  }
}

/** Some servers list the names, others the records that bear them. */
const named = (key: string) => (answer: unknown) =>
  Array.isArray(answer) && !answer.some(item => item instanceof Object && isRefusal(item))
    ? answer
        .map((item: Record<string, string | undefined> | string | null) =>
          typeof item === 'object' ? item?.[key] : item,
        )
        .filter(name => !!name)
        .map(String)
    : undefined;
