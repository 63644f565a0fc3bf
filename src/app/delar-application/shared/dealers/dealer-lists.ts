import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { readChoices, byKey } from '@app/services/server/choices';
import { get, pathSegments } from '@app/services/server/request';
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
  plateNo?: string;
  sim?: string;
  /** When it was bought. */
  dop?: string;
  warrantyExpiryDate?: string;
}

/** Servers write the plate's key in one way or the other. */
export type ReceivedVehicle = CompanyVehicle & { plateno?: string };

const withPlate = ({ plateno, plateNo, ...vehicle }: ReceivedVehicle): CompanyVehicle => ({
  plateNo: plateNo || plateno,
  ...vehicle,
});

/** Beside a suffix, the id is only the number of the record. */
const bySuffix = ({ suffix, ...dealer }: SubDealer & { suffix?: string }): SubDealer => ({
  ...dealer,
  id: suffix || dealer.id,
});

/** What the inventory knows of a device; nothing of one that it does not have. */
export interface StockedDevice {
  manufacturerName?: string;
  modelName?: string;
  provider?: string;
  simCardNo?: string;
  additionalSimcard1?: string;
  additionalProvider1?: string;
}

/** A dealer's customer. */
export interface ListedCompany {
  companyId: string;
  companyName: string;
  contact?: string;
  emailId?: string;
  vehicle_Count?: number | string;
  address?: string;
  city?: string;
  country?: string;
}

/** Nobody here needs the password. Ids and phone numbers are compared with texts, which some servers write as numbers. */
const withoutPassword = ({ password: _, ...company }: ListedCompany & { password?: string }): ListedCompany => ({
  ...company,
  companyId: String(company.companyId ?? ''),
  contact: String(company.contact ?? ''),
});

/** What the screens of several areas choose from. */
@Injectable({ providedIn: 'root' })
export class DealerLists {
  private readonly server = inject(Server);
  private readonly session = inject(DealerSession);

  /** The ids of all dealers but the maker. */
  esimDealers() {
    return this.server.choicesByKey(get('/global/getesimdealerlist'), 'dealerid');
  }

  /** The dealers who buy eSIMs and are invoiced for them. */
  buyers() {
    return this.server.choicesByKey(get('/esim/getDealer'), 'dealerid');
  }

  /** Who provides the SIM cards. */
  simProviders() {
    return this.server.choices(get('/esim/getServiceProvider'));
  }

  /** Only those with an id can be given anything. */
  subDealers() {
    const request = get('/global/getdealerlist', { suffix: this.session.dealer.companySuffix });
    return this.server.list<SubDealer>(request).pipe(
      map(dealers => {
        const known = dealers?.map(bySuffix).filter(({ id }) => !!id) ?? null;
        return known?.length || !dealers?.length ? known : null;
      }),
    );
  }

  companies() {
    const request = get('/global/getcompanylist', { suffix: this.session.dealer.companySuffix });
    return this.server.list<ListedCompany>(request).pipe(map(companies => companies && companies.map(withoutPassword)));
  }

  companyIds() {
    const request = get('/global/getdealercompanylist', { suffix: this.session.dealer.companySuffix });
    return this.server.choicesByKey(request, 'companyid');
  }

  inventoryDevice(imeiNo: string) {
    return this.server.recordOrEmpty<StockedDevice>(get('/global/getInventorydevice', { imeiNo }));
  }

  /** The names of a company's fleet managers, as its administrator sees them. An answer without any names stands for `none`. */
  managersOf({ companyId, userId }: { companyId: string; userId: string }, none?: string[]) {
    const asked = pathSegments(JSON.stringify({ branchID: companyId, companyID: companyId, userId }));
    const request = get(`/api/vts/company/fleetmanager${asked}`);
    return this.server.parsed(request, answer => readChoices(answer, byKey('fleetManager')) ?? none);
  }

  vehiclesOf(companyId: string) {
    return this.server
      .list<ReceivedVehicle>(get('/global/getlistofvehiclesinfo', { companyId }))
      .pipe(map(found => found && found.map(withPlate)));
  }
}
