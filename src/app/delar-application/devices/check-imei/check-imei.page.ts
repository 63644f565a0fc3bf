import { Component, computed, effect, inject, signal } from '@angular/core';
import { Params, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions, removalDefaults, reloadWhenStale } from '@app/blocks/server-actions';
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
import { factsOf } from '../record-facts';
import { Found, foundIn, searches, searchFor, SearchMode } from './searches';

/** A search result, as shown on a card. */
interface FoundCard {
  heading: string;
  facts: CardDetail[];
  more?: { label: string; route: string; about: Params };
  deleteAction?: { label: string; run: () => void };
}

/** Finds devices, customers and companies, deletes vehicles and companies, and lists the dealer's companies. */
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
    <app-page heading="Check IMEI" [scrollState]="place()">
      <div class="search">
        <app-mode-switch label="Search for" [modes]="modes" [mode]="mode()" (modeChange)="choose($event)" />
        <app-search [resource]="found" />
      </div>
      <app-resource-status [resource]="found">
        <div class="cards">
          @for (each of cards(); track each.heading) {
            <app-card [heading]="each.heading" [details]="each.facts">
              @if (each.more; as more) {
                <a [routerLink]="more.route" [queryParams]="more.about">{{ more.label }}</a>
              }
              @if (each.deleteAction; as action) {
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
          @for (company of companies.value().slice(0, count()); track $index) {
            @let devices = devicesOf(company);
            <li>
              <a [routerLink]="devices.route" [queryParams]="devices.about">{{ company }}</a>
            </li>
          }
        </ul>
        <app-scroll-end [(count)]="count" [total]="companies.value().length" />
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
  private readonly session = inject(DealerSession);
  private readonly stored = inject(Session);

  protected readonly modes = Object.keys(searches) as SearchMode[];
  private readonly left = restorePageState({ mode: 'Imei Number' as SearchMode, entry: '', count: 30, top: 0 });
  protected readonly mode = signal(this.left.mode);
  protected readonly found = searchResource<Found, 'entry'>({
    fields: { entry: { label: () => searches[this.mode()].holder, kind: 'id', required: true } },
    validate: ({ entry }) => !searchFor(entry, this.mode()) && 'please check the number',
    request: ({ entry }) => this.searchFor(entry).request(entry),
    nothingFoundMessage: ({ entry }) => this.searchFor(entry).none,
    parseRows: (answer, { entry = '' }) => foundIn(answer, entry),
    isSuccess: answer => !!foundIn(answer, ''),
    clearRowsOn: 'start',
    showMessageAs: 'toast',
    clearFieldsAfter: 'all',
  });
  protected readonly cards = computed(() => {
    const { entry = '' } = this.found.sentEntries() ?? {};
    const isDevice = searchFor(entry, this.mode()) === 'Imei Number';
    return this.found.value().map(each => (isDevice ? this.deviceCard(each, entry) : this.companyCard(each)));
  });

  protected readonly companies = serverResource(() => this.lists.loadCompanyIds(), []);
  protected readonly count = signal(this.left.count);
  protected readonly place = computed(() => (this.companies.loaded() && !this.found.loading() ? this.left : undefined));

  constructor() {
    if (this.left.entry) {
      this.found.setEntry('entry', this.left.entry);
      this.found.search();
    }
    effect(() => void Object.assign(this.left, { mode: this.mode(), count: this.count() }));
    effect(() => {
      if (!this.found.loading()) this.left.entry = this.found.sentEntries()?.entry ?? '';
    });
    reloadWhenStale(this.companies);
    reloadWhenStale(this.found);
  }

  protected choose(mode: SearchMode) {
    this.mode.set(mode);
    this.found.clear();
  }

  protected devicesOf(companyid: string) {
    return { label: 'Devices', route: '/tabs-login/device-data-last-received', about: { companyid } };
  }

  private searchFor(entry: string) {
    return searches[searchFor(entry, this.mode())!];
  }

  /** Builds the card of a device. Some servers omit the IMEI; the card then shows the one that was searched for. */
  private deviceCard(device: Found, entry: string): FoundCard {
    const imei = String(device.imei || entry);
    return {
      heading: imei,
      facts: factsOf(device, imei),
      more: { label: 'Details', route: '/tabs-login/imei-full-details', about: { imeiNo: imei } },
      deleteAction: { label: 'Delete vehicle', run: () => void this.deleteVehicle(imei, device.plateNo) },
    };
  }

  private companyCard(company: Found): FoundCard {
    const { companyId, companyName, contact } = company;
    const heading = String(companyId || contact || companyName || '–');
    const card = { heading, facts: factsOf(company, heading) };
    if (!companyId) return card;
    const more = this.devicesOf(heading);
    if (this.mode() !== 'Company') return { ...card, more };
    const deleteAction = { label: 'Delete company', run: () => void this.deleteCompany(heading, companyName) };
    return { ...card, more, deleteAction };
  }

  private isConfirmed(question: Question) {
    return this.questions.ask({
      ...question,
      ok: 'ok',
      isDestructive: true,
      password: {
        placeholder: 'Enter dealer password',
        isCorrect: typed => this.session.isPassword(typed),
        wrongPasswordMessage: 'dealer password is wrong',
      },
    });
  }

  private async deleteVehicle(imeiNo: string, plate = '') {
    if (
      !(await this.isConfirmed({
        header: 'Delete vehicle',
        message: `vehicle will be deleted: ${[plate, imeiNo].filter(Boolean).join(', ')}`,
      }))
    )
      return;
    if (await this.deleteDevice(imeiNo)) this.found.clear();
  }

  private async deleteCompany(companyId: string, name = '') {
    if (
      !(await this.isConfirmed({
        header: 'Delete company',
        message: `company will be deleted: ${[name, companyId].filter(Boolean).join(', ')}`,
      }))
    )
      return;
    const isDeleted = await this.serverActions.submit(remove('/global/delete/company', { companyId }), {
      successResponse: { deleted: 'Deleted Successfully' },
      refusalMessages: 'Contact support team',
      ...removalDefaults,
      reloadIfRefused: true,
      showMessageAs: 'toast',
    });
    if (!isDeleted) return;
    // If the page "Company vehicles" is set to this company, reset it, so that it doesn't show a deleted company.
    if (this.stored.getData('selectedCompanyData')?.companyId === companyId) this.stored.remove('selectedCompanyData');
    this.found.clear();
    this.companies.reload();
  }
}
