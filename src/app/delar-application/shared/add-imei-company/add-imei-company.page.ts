import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { Router } from '@angular/router';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions } from '@app/blocks/server-actions';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Questions } from '@app/blocks/questions';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { buildWarrantyDates } from '@app/components/vehicle-registration/new-vehicle';
import { SearchFilterService } from '@app/services/filters/search.pipes';
import { serverResource } from '@app/services/server-resource';
import { put } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { Session } from '@app/services/session/session';
import { Customer, DealerLists } from '../dealers/dealer-lists';

/** A device in the dealer's stock, with the fields we need to assign it to a company. */
interface ImeiDetails {
  manufacture?: string;
  provider?: string;
  imei: string;
  checked: string;
  simno?: string;
  modal?: string;
}

/** How many companies to render at first, and how many more each time the user scrolls to the end of the list. */
const renderStep = 60;

/** Lets the user assign a device to a company, then opens the page with that company's vehicles. */
@Component({
  selector: 'app-add-imei-company',
  imports: [ResourceStatusComponent, PopupComponent, ScrollEndComponent],
  template: `
    <app-popup size="small" heading="Assign to a company">
      <input
        #search
        type="search"
        placeholder="Search companies"
        aria-label="Search companies"
        (input)="searchText.set(search.value)"
      />
      <app-resource-status [resource]="companies">
        <ul>
          @for (company of matchingCompanies().slice(0, renderedCount()); track company.companyId) {
            <li>
              <button
                type="button"
                [disabled]="isSending() || !imeiDetails().imei"
                (click)="assignImeiToCompany(company)"
              >
                {{ company.companyName }}
              </button>
            </li>
          } @empty {
            <li class="none">No company</li>
          }
        </ul>
        <app-scroll-end [(count)]="renderedCount" [total]="matchingCompanies().length" [step]="renderStep" />
      </app-resource-status>
      <p foot="start">{{ imeiDetails().imei ? 'IMEI ' + imeiDetails().imei : 'No device selected' }}</p>
    </app-popup>
  `,
  styleUrl: '../dealers/pick-list.css',
})
export class AddImeiCompanyPage {
  private readonly serverActions = inject(ServerActions);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dealerLists = inject(DealerLists);
  readonly popup = inject<Popup<'assigned'>>(Popup);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);
  private readonly session = inject(Session);

  readonly imeiDetails = input.required<ImeiDetails>();

  protected readonly companies = serverResource(() => this.dealerLists.loadCustomers(), []);
  protected readonly searchText = signal('');
  private readonly searchFilter = inject(SearchFilterService);
  protected readonly matchingCompanies = computed(() =>
    this.searchFilter.transform(this.companies.value(), this.searchText()),
  );
  protected readonly renderedCount = linkedSignal({ source: this.matchingCompanies, computation: () => renderStep });
  protected readonly renderStep = renderStep;
  protected readonly isSending = signal(false);

  protected async assignImeiToCompany(company: Customer) {
    const { companyId } = company;
    const message = `You want to assign ${this.imeiDetails().imei} to this company ${companyId}`;
    if (!(await this.questions.ask({ header: 'Are you sure?', message }))) return;

    this.isSending.set(true);
    const isAssigned = await this.sendAssignment(companyId);
    this.isSending.set(false);
    if (!isAssigned) return;

    this.session.write('selectedCompanyData', company);
    await this.popup.close('assigned');
    await this.router.navigateByUrl('/company-vehicle');
  }

  private sendAssignment(companyId: string) {
    const { manufacture, provider, imei, checked, simno, modal } = this.imeiDetails();
    const device = { manufacture, provider, imei, checked, simno, modal };
    const assignment = { ...device, companyId, userId: this.dealer.userId, ...buildWarrantyDates() };
    const request = put('/api/vts/superadmin/device', [assignment]);
    return this.serverActions.submit<{ devicestatus?: string }>(request, {
      successResponse: {
        isSuccess: ({ devicestatus }) => devicestatus === 'persisted',
        message: 'Your Imei assign successfully',
      },
      refusalMessages: 'There was a problem to assign this Imei',
      noResponseHint: 'Please use Check IMEI to see whether the device was assigned.',
      showMessageAs: 'toast',
      skipRetryConfirmation: true,
    });
  }
}
