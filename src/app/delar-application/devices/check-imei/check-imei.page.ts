import { Component, computed, effect, inject, signal } from '@angular/core';
import { Params, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions, removalOptions, followListUpdates } from '@app/blocks/server-actions';
import { CardComponent, CardDetail } from '@app/blocks/card/card.component';
import { searchResource } from '@app/blocks/list-page/search-resource';
import { SearchComponent } from '@app/blocks/list-page/search.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { restorePageState } from '@app/blocks/page/restore-page-state';
import { PageComponent } from '@app/blocks/page/page.component';
import { Question, Questions } from '@app/blocks/questions';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { serverResource } from '@app/services/server-resource';
import { remove } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { createDeviceDeletion } from '../../shared/vehicles/deleting-devices';
import { toCardDetails } from '../card-details';
import { findSearchMode, parseSearchResults, searches, SearchMode, SearchResult } from './searches';

interface PageLink {
  label: string;
  route: string;
  queryParams: Params;
}

/** A search result, as shown on a card. */
interface ResultCard {
  heading: string;
  details: CardDetail[];
  link?: PageLink;
  deleteAction?: { label: string; run: () => void };
}

/**
 * Searches for devices, customers and companies, and lists the dealer's companies. Users can also delete vehicles and
 * companies here.
 */
@Component({
  selector: 'app-check-imei',
  imports: [
    ResourceStatusComponent,
    CardComponent,
    IonButton,
    ModeSwitchComponent,
    PageComponent,
    RouterLink,
    ScrollEndComponent,
    SearchComponent,
  ],
  template: `
    <app-page heading="Check IMEI" [scrollState]="scrollState()">
      <div class="search">
        <app-mode-switch label="Search for" [modes]="modes" [mode]="mode()" (modeChange)="selectMode($event)" />
        <app-search [resource]="results" />
      </div>
      <app-resource-status [resource]="results">
        <div class="cards">
          @for (card of cards(); track card.heading) {
            <app-card [heading]="card.heading" [details]="card.details">
              @if (card.link; as link) {
                <a [routerLink]="link.route" [queryParams]="link.queryParams">{{ link.label }}</a>
              }
              @if (card.deleteAction; as action) {
                <ion-button class="tool destructive" fill="outline" (click)="action.run()">{{
                  action.label
                }}</ion-button>
              }
            </app-card>
          }
        </div>
      </app-resource-status>
      <h2>Companies</h2>
      <app-resource-status [resource]="companies" emptyMessage="You have no companies yet">
        <ul class="panel">
          @for (companyId of companies.value().slice(0, shownCompanyCount()); track $index) {
            @let link = buildDevicesLink(companyId);
            <li>
              <a [routerLink]="link.route" [queryParams]="link.queryParams">{{ companyId }}</a>
            </li>
          }
        </ul>
        <app-scroll-end [(count)]="shownCompanyCount" [total]="companies.value().length" />
      </app-resource-status>
    </app-page>
  `,
  styleUrl: './check-imei.page.css',
})
export class CheckImeiPage {
  private readonly serverActions = inject(ServerActions);
  private readonly deleteDevice = createDeviceDeletion();
  private readonly lists = inject(DealerLists);
  private readonly questions = inject(Questions);
  private readonly dealerSession = inject(DealerSession);
  private readonly session = inject(Session);

  protected readonly modes = Object.keys(searches) as SearchMode[];
  private readonly pageState = restorePageState({
    mode: 'Imei Number' as SearchMode,
    entry: '',
    shownCompanyCount: 30,
    top: 0,
  });
  protected readonly mode = signal(this.pageState.mode);
  protected readonly results = searchResource<SearchResult, 'entry'>({
    fields: {
      entry: {
        label: () => searches[this.mode()].fieldLabel,
        kind: 'id',
        mayContainSpaces: () => this.mode() === 'Company',
        required: true,
      },
    },
    validate: ({ entry }) => (findSearchMode(entry, this.mode()) ? undefined : 'please check the number'),
    request: ({ entry }) => this.getSearch(entry).buildRequest(entry),
    nothingFoundMessage: ({ entry }) => this.getSearch(entry).nothingFoundMessage,
    parseRows: (response, { entry = '' }) => parseSearchResults(response, entry),
    isSuccess: response => !!parseSearchResults(response, ''),
    keepRowsUntil: 'searchStarts',
    showMessageAs: 'toast',
    clearFieldsAfter: 'anyResponse',
  });
  protected readonly cards = computed(() => {
    const sentEntry = this.results.sentEntries()?.entry ?? '';
    const areDevices = findSearchMode(sentEntry, this.mode()) === 'Imei Number';
    const results = this.results.value();
    return areDevices
      ? results.map(device => this.buildDeviceCard(device, sentEntry))
      : results.map(company => this.buildCompanyCard(company));
  });

  protected readonly companies = serverResource(() => this.lists.loadCompanyIds(), []);
  protected readonly shownCompanyCount = signal(this.pageState.shownCompanyCount);
  /**
   * `undefined` until the companies have loaded, and during a search. At these times, the page may be too short to
   * restore its scroll position.
   */
  protected readonly scrollState = computed(() =>
    this.companies.loaded() && !this.results.loading() ? this.pageState : undefined,
  );

  constructor() {
    if (this.pageState.entry) {
      this.results.setEntry('entry', this.pageState.entry);
      this.results.search();
    }
    effect(() => {
      this.pageState.mode = this.mode();
      this.pageState.shownCompanyCount = this.shownCompanyCount();
    });
    effect(() => {
      if (!this.results.loading()) this.pageState.entry = this.results.sentEntries()?.entry ?? '';
    });
    followListUpdates(this.companies);
    followListUpdates(this.results);
  }

  protected selectMode(mode: SearchMode) {
    this.mode.set(mode);
    this.results.clear();
  }

  protected buildDevicesLink(companyid: string): PageLink {
    return { label: 'Devices', route: '/tabs-login/device-data-last-received', queryParams: { companyid } };
  }

  /**
   * Returns the search to run for an entry. Only pass entries that have been validated, because there's no search for
   * invalid ones.
   */
  private getSearch(entry: string) {
    return searches[findSearchMode(entry, this.mode())!];
  }

  /**
   * Builds the card for a device. Some servers leave out the IMEI, so we fall back to the one that the user searched
   * for.
   */
  private buildDeviceCard(device: SearchResult, searchedImei: string): ResultCard {
    const imei = String(device.imei || searchedImei);
    return {
      heading: imei,
      details: toCardDetails(device, imei),
      link: { label: 'Details', route: '/tabs-login/imei-full-details', queryParams: { imeiNo: imei } },
      deleteAction: { label: 'Delete vehicle', run: () => void this.deleteVehicle(imei, device.plateNo) },
    };
  }

  /** Builds the card for a company or customer. It only gets a delete button if the user searched in "Company" mode. */
  private buildCompanyCard(company: SearchResult): ResultCard {
    const { companyId, companyName, contact } = company;
    // Customers found by mobile number may not have a company ID. In that case, the mobile number becomes the heading.
    const heading = String(companyId || contact || companyName || '–');
    const card: ResultCard = { heading, details: toCardDetails(company, heading) };
    if (!companyId) return card;

    const id = String(companyId);
    card.link = this.buildDevicesLink(id);
    if (this.mode() === 'Company') {
      card.deleteAction = { label: 'Delete company', run: () => void this.deleteCompany(id, companyName) };
    }
    return card;
  }

  private confirmWithPassword(question: Question) {
    return this.questions.ask({
      ...question,
      okLabel: 'ok',
      isDestructive: true,
      password: {
        placeholder: 'Enter dealer password',
        isCorrect: password => this.dealerSession.isPassword(password),
        wrongPasswordMessage: 'dealer password is wrong',
      },
    });
  }

  private async deleteVehicle(imeiNo: string, plateNo = '') {
    const vehicleName = [plateNo, imeiNo].filter(Boolean).join(', ');
    const question = { header: 'Delete vehicle', message: `vehicle will be deleted: ${vehicleName}` };
    if (!(await this.confirmWithPassword(question))) return;
    if (await this.deleteDevice(imeiNo)) this.results.clear();
  }

  private async deleteCompany(companyId: string, companyName = '') {
    const companyLabel = [companyName, companyId].filter(Boolean).join(', ');
    const question = { header: 'Delete company', message: `company will be deleted: ${companyLabel}` };
    if (!(await this.confirmWithPassword(question))) return;

    const isDeleted = await this.serverActions.submit(remove('/global/delete/company', { companyId }), {
      successResponse: { deleted: 'Deleted Successfully' },
      refusalMessages: 'Contact support team',
      ...removalOptions,
      reloadIfRefused: true,
      showMessageAs: 'toast',
    });
    if (!isDeleted) return;
    this.deselectCompany(companyId);
    this.results.clear();
    this.companies.reload();
  }

  /**
   * If the deleted company is still selected, clears the selection, so that the "Company vehicles" page doesn't open
   * with it.
   */
  private deselectCompany(companyId: string) {
    const selectedCompany = this.session.getData('selectedCompanyData');
    if (selectedCompany?.companyId === companyId) this.session.remove('selectedCompanyData');
  }
}
