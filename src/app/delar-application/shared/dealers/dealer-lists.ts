import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { readChoices, byKey } from '@app/services/server/choices';
import { get, toPathSegments } from '@app/services/server/request';
import { isRecordList, Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { getAdministratorId } from '../companies/company-records';

/** A dealer directly below the one who is logged in. */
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
  /** The date of purchase. */
  dop?: string;
  warrantyExpiryDate?: string;
}

/** A vehicle as the server sends it, with the plate number in `plateNo` or `plateno`. */
export type ReceivedVehicle = CompanyVehicle & { plateno?: string };

const normalizePlateKey = ({ plateno, plateNo, ...vehicle }: ReceivedVehicle): CompanyVehicle => ({
  ...vehicle,
  plateNo: plateNo || plateno,
});

/** If a dealer has a suffix, the suffix identifies the dealer, and the id is only the number of the record. */
const useSuffixAsId = ({ suffix, ...dealer }: SubDealer & { suffix?: string }): SubDealer => ({
  ...dealer,
  id: suffix || dealer.id,
});

/** A device in the inventory. All fields are missing if the device is not in stock. */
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

/** Removes the password, and converts ids and phone numbers to strings, because some servers send numbers. */
const normalizeCompany = ({ password: _, ...company }: ListedCompany & { password?: string }): ListedCompany => ({
  ...company,
  companyId: String(company.companyId ?? ''),
  contact: String(company.contact ?? ''),
});

/** A company with the fields that identify it and its administrator. */
export type Customer = ListedCompany & { userId: string };

/** Returns a company's name and id, because several companies may have the same name. */
export const getCompanyLabel = ({ companyId, companyName }: Pick<ListedCompany, 'companyId' | 'companyName'>) =>
  companyName && companyName !== companyId ? `${companyName} (${companyId})` : companyId;

/** Loads the dealers, companies, vehicles and providers that users choose from on several screens. */
@Injectable({ providedIn: 'root' })
export class DealerLists {
  private readonly server = inject(Server);
  private readonly dealerSession = inject(DealerSession);

  /** The ids of all dealers except the manufacturer. */
  loadEsimDealers() {
    return this.server.loadChoicesByKey(get('/global/getesimdealerlist'), 'dealerid');
  }

  /** The dealers who buy eSIMs and are invoiced for them. */
  loadEsimBuyers() {
    return this.server.loadChoicesByKey(get('/esim/getDealer'), 'dealerid');
  }

  loadSimProviders() {
    return this.server.loadChoices(get('/esim/getServiceProvider'));
  }

  /** Loads the dealers directly below the current one. Omits dealers without an id, and fails if all lack one. */
  loadSubDealers() {
    const request = get('/global/getdealerlist', { suffix: this.dealerSession.dealer.companySuffix });
    const parseDealers = (response: unknown) => {
      if (!isRecordList<SubDealer>(response)) return undefined;
      const dealersWithId = response.map(useSuffixAsId).filter(({ id }) => !!id);
      const lacksAllIds = response.length > 0 && dealersWithId.length === 0;
      return lacksAllIds ? undefined : dealersWithId;
    };
    return this.server.loadParsed(request, parseDealers, 'a list of records with a "suffix" or "id"');
  }

  loadCompanies() {
    const request = get('/global/getcompanylist', { suffix: this.dealerSession.dealer.companySuffix });
    return this.server
      .loadList<ListedCompany>(request)
      .pipe(map(companies => companies && companies.map(normalizeCompany)));
  }

  /** Loads the dealer's companies. Fills in names and administrators, which some servers leave out. */
  loadCustomers() {
    const fillInDefaults = (company: ListedCompany & { userId?: string }): Customer => ({
      ...company,
      companyName: company.companyName || company.companyId,
      userId: company.userId || getAdministratorId(company.companyId),
    });
    return this.loadCompanies().pipe(map(companies => companies && companies.map(fillInDefaults)));
  }

  loadCompanyIds() {
    const request = get('/global/getdealercompanylist', { suffix: this.dealerSession.dealer.companySuffix });
    return this.server.loadChoicesByKey(request, 'companyid');
  }

  loadInventoryDevice(imeiNo: string) {
    return this.server.loadRecordOrEmpty<StockedDevice>(get('/global/getInventorydevice', { imeiNo }));
  }

  /**
   * Loads the names of a company's fleet managers. Without `fallback`, a response that contains no names counts as
   * failed.
   */
  loadFleetManagerNames({ companyId, userId }: { companyId: string; userId: string }, fallback?: string[]) {
    const segment = toPathSegments(JSON.stringify({ branchID: companyId, companyID: companyId, userId }));
    const request = get(`/api/vts/company/fleetmanager${segment}`);
    return this.server.loadParsed(request, response => readChoices(response, byKey('fleetManager')) ?? fallback);
  }

  loadVehicles(companyId: string) {
    return this.server
      .loadList<ReceivedVehicle>(get('/global/getlistofvehiclesinfo', { companyId }))
      .pipe(map(vehicles => vehicles && vehicles.map(normalizePlateKey)));
  }
}
