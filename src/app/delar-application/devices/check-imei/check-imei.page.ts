import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Answers } from '@app/blocks/answers';
import { CardComponent, Fact } from '@app/blocks/card/card.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { Question, Questions } from '@app/blocks/questions';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { get, remove } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { findRows } from '../../shared/find-rows';
import { searches, searchFor, SearchMode } from './searches';

export interface FoundDevice {
  imei: string;
  vin?: string;
  plateNo?: string;
  companyId?: string;
  simNo?: string;
  model?: string;
}

export interface FoundCompany {
  companyId: string;
  companyName?: string;
  contact?: string;
}

/** What a search has brought, as cards. */
interface Found {
  heading: string;
  facts: Fact[];
  removal?: { label: string; run: () => void };
}

const step = 30;

/** Finds a device, a customer or a company, deletes vehicles and companies, and lists the dealer's companies. */
@Component({
  selector: 'app-check-imei',
  imports: [AnswerComponent, CardComponent, IonButton, PageComponent, ScrollEndComponent],
  template: `
    <app-page heading="Check IMEI">
      <form class="tool" (submit)="$event.preventDefault(); search()">
        <select class="tool" aria-label="Search for" (change)="choose(modes[$any($event.target).selectedIndex])">
          @for (each of modes; track each) {
            <option>{{ each }}</option>
          }
        </select>
        <input
          #field
          class="tool"
          type="search"
          required
          [attr.aria-label]="searches[mode()].holder.trim()"
          [placeholder]="searches[mode()].holder"
          [maxLength]="searches[mode()].maxNum"
          [value]="entry()"
          (input)="entry.set(field.value)"
        />
        <ion-button class="tool" fill="outline" type="submit">Search</ion-button>
      </form>
      @if (found().length) {
        <div class="cards">
          @for (each of found(); track each.heading) {
            <app-card [heading]="each.heading" [facts]="each.facts">
              @if (each.removal; as removal) {
                <ion-button class="tool removes" fill="outline" (click)="removal.run()">{{ removal.label }}</ion-button>
              }
            </app-card>
          }
        </div>
      }
      <h2>Companies</h2>
      <app-answer [of]="companies" none="You have no companies yet">
        <ul class="panel">
          @for (company of shown(); track $index) {
            <li>{{ company }}</li>
          }
        </ul>
        @if (shown().length < companies.value().length) {
          <app-scroll-end (reached)="count.set(count() + step)" />
        }
      </app-answer>
    </app-page>
  `,
  styleUrl: './check-imei.page.css',
})
export class CheckImeiPage {
  private readonly answers = inject(Answers);
  private readonly dialogs = inject(Dialogs);
  private readonly find = findRows();
  private readonly lists = inject(DealerLists);
  private readonly questions = inject(Questions);
  private readonly server = inject(Server);
  private readonly session = inject(DealerSession);

  protected readonly searches = searches;
  protected readonly modes = Object.keys(searches) as SearchMode[];
  protected readonly mode = signal<SearchMode>('Imei Number');
  protected readonly entry = signal('');
  protected readonly found = signal<Found[]>([]);

  protected readonly companies = latest(() => this.lists.companyIds(), []);
  protected readonly step = step;
  protected readonly count = linkedSignal({ source: this.companies.value, computation: () => step });
  protected readonly shown = computed(() => this.companies.value().slice(0, this.count()));

  protected choose(mode: SearchMode) {
    this.mode.set(mode);
    this.entry.set('');
    this.found.set([]);
  }

  protected async search() {
    const entry = this.entry();
    const mode = this.mode();
    const search = searchFor(entry, mode);
    if (!search) return this.dialogs.presentToast('please check the number', 'refusal');
    const found = await this.finders[search](entry);
    // Whoever has gone on to another search meanwhile waits for that one.
    if (!found || mode !== this.mode() || entry !== this.entry()) return;
    this.entry.set('');
    this.found.set(found);
  }

  private readonly finders: Record<SearchMode, (entry: string) => Promise<Found[] | undefined>> = {
    'Imei Number': async imeiNo => {
      const request = get('/global/searchimei', { imeiNo });
      const devices = await this.find<FoundDevice>(request, 'Imei not available', { by: 'toast', loader: false });
      return devices?.map(({ imei, vin, plateNo, companyId, simNo, model }) => ({
        heading: imei,
        facts: [
          { name: 'Plate', text: plateNo },
          { name: 'VIN', text: vin },
          { name: 'Company', text: companyId },
          { name: 'SIM', text: simNo },
          { name: 'Model', text: model },
        ],
        removal: { label: 'Delete vehicle', run: () => void this.deleteVehicle(imei) },
      }));
    },
    'Mobile Number': async contactNo => {
      const { accepted, text, value } = await this.answers.send<FoundCompany>(
        get('/global/searchcontact', { contactNo }),
        {
          accepted: { when: customer => !!customer.contact && customer.contact !== '-', say: '' },
          refused: 'Mobile number not available',
          by: 'toast',
        },
      );
      if (accepted) return [this.company({ ...value!, companyId: value!.companyId ?? contactNo })];
      return text === undefined ? undefined : [];
    },
    Company: async companyId => {
      const request = get('/global/searchCompany', { companyId });
      const companies = await this.find<FoundCompany>(request, 'Company not available', { by: 'toast', loader: false });
      return companies?.map(company => ({
        ...this.company(company),
        removal: { label: 'Delete company', run: () => void this.deleteCompany(company.companyId) },
      }));
    },
  };

  private company({ companyId, companyName, contact }: FoundCompany): Found {
    const facts = [
      { name: 'Name', text: companyName },
      { name: 'Contact', text: contact },
    ];
    return { heading: companyId, facts };
  }

  private isConfirmed(question: Question) {
    return this.questions.ask({
      ...question,
      ok: 'ok',
      removes: true,
      password: {
        placeholder: 'Enter dealer password',
        isRight: typed => this.session.isPassword(typed),
        wrong: 'dealer password is wrong',
      },
    });
  }

  private async deleteVehicle(imeiNo: string) {
    if (!(await this.isConfirmed({ header: 'Delete vehicle', message: 'vehicle will be deleted' }))) return;
    const isDeleted = await this.answers.tell(remove('/global/delete/imei', { imeiNo }), {
      accepted: { success: 'Successfully deleted' },
      refused: 'contact support team',
      silence: 'contact support team',
      by: 'toast',
    });
    if (!isDeleted) return;
    this.session.forget(imeiNo);
    this.found.set([]);
  }

  private async deleteCompany(companyId: string) {
    if (!(await this.isConfirmed({ header: 'Delete company', message: 'company will be deleted' }))) return;
    const isDeleted = await this.answers.tell(remove('/global/delete/company', { companyId }), {
      accepted: { deleted: 'Deleted Successfully' },
      refused: 'Contact support team',
      silence: 'Contact support team',
      by: 'toast',
      loader: false,
    });
    if (!isDeleted) return;
    this.found.set([]);
    this.companies.reload();
  }
}
