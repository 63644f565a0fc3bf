import { inject, Injectable } from '@angular/core';
import { map } from 'rxjs';
import { readChoices, byKey } from '@app/services/server/choices';
import { get, toPathSegments } from '@app/services/server/request';
import { isRecordList, Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { getAdministratorId } from '../companies/company-records';

/** A dealer directly below the logged-in one. */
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

/** A vehicle as sent by the server, which spells the plate number's key either `plateNo` or `plateno`. */
export type ReceivedVehicle = CompanyVehicle & { plateno?: string };

const normalizePlateKey = ({ plateno, plateNo, ...vehicle }: ReceivedVehicle): CompanyVehicle => ({
  ...vehicle,
  plateNo: plateNo || plateno,
});

/** If the server sends a suffix, that's what identifies the dealer, and `id` is just the record number. */
const useSuffixAsId = ({ suffix, ...dealer }: SubDealer & { suffix?: string }): SubDealer => ({
  ...dealer,
  id: suffix || dealer.id,
});

/** Inventory data for a device. All fields are missing if the device isn't in the inventory. */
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

/** Strips the password, and converts IDs and phone numbers to strings because some servers send them as numbers. */
const normalizeCompany = ({ password: _, ...company }: ListedCompany & { password?: string }): ListedCompany => ({
  ...company,
  companyId: String(company.companyId ?? ''),
  contact: String(company.contact ?? ''),
});

/** A company along with its administrator's user ID. */
export type Customer = ListedCompany & { userId: string };

/**
 * Returns a company's name with its ID in brackets, since several companies can share a name. Returns just the ID if
 * the company has no other name.
 */
export const getCompanyLabel = ({ companyId, companyName }: Pick<ListedCompany, 'companyId' | 'companyName'>) =>
  companyName && companyName !== companyId ? `${companyName} (${companyId})` : companyId;

/** Loads lists that several screens need, such as dealers, companies and vehicles. */
@Injectable({ providedIn: 'root' })
export class DealerLists {
  private readonly server = inject(Server);
  private readonly dealerSession = inject(DealerSession);

  /** Loads the IDs of all dealers except the manufacturer. */
  loadEsimDealers() {
    return this.server.loadChoicesByKey(get('/global/getesimdealerlist'), 'dealerid');
  }

  /** Loads the IDs of the dealers who buy eSIMs and get invoiced for them. */
  loadEsimBuyers() {
    return this.server.loadChoicesByKey(get('/esim/getDealer'), 'dealerid');
  }

  loadSimProviders() {
    return this.server.loadChoices(get('/esim/getServiceProvider'));
  }

  /**
   * Loads the dealers directly below the current one. Skips dealers without an ID, but fails if none of them has one.
   */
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

  /** Loads the dealer's companies, and fills in names and administrators that the server left out. */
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
   * Loads the names of a company's fleet managers. If the response isn't a list of names, the result is `fallback`.
   * Without a `fallback`, the request counts as failed.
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
