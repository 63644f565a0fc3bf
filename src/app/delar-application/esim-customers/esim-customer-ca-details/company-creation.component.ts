import { Component, inject, input, signal } from '@angular/core';
import { readonly, required } from '@angular/forms/signals';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { mustNotContainCommas } from '@app/components/vehicle-registration/vehicle-registration';
import { Dialogs, noResponseText } from '@app/services/dialogs';
import { serverResource, mayHaveChoices } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { titleCaseAssetCategories } from '../../shared/vehicles/asset-categories';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { usesPhoneLogin, buildCompanyRecords } from '../../shared/companies/company-records';
import { getCustomerFormError, requireTenDigits } from '../../shared/companies/customer-rules';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { EsimDevice } from '../../shared/cards/esim-device';
import { noVehicle, savingVehicles } from './new-vehicle';

const noCompany = { companyName: '', email: '', contactNo: '', address: '', city: '', country: '' };
const modes = ['Vehicle', 'New company'] as const;

/** Creates a vehicle with a device for a company. The company can be created in the same popup. */
@Component({
  selector: 'app-company-creation',
  imports: [ModeSwitchComponent, recordParts],
  template: `
    @let customer = company.entries;
    @let fitted = vehicle.entries;
    <app-record-form
      popup
      heading="New vehicle for a company"
      [subject]="value().imei"
      [submitLabel]="mode() === 'New company' ? 'Add' : 'Submit'"
      [record]="mode() === 'New company' ? company : vehicle"
    >
      @if (!created()) {
        <app-mode-switch label="What to create" [modes]="modes" [(mode)]="mode" />
      }
      @if (mode() === 'New company') {
        <app-input label="Company name" autocapitalize="none" [formField]="customer.companyName" />
        <app-input label="E-mail" type="email" [formField]="customer.email" />
        <app-input label="Contact number" type="tel" [formField]="customer.contactNo" />
        <app-input label="Address" [formField]="customer.address" />
        <app-input label="City" [formField]="customer.city" />
        <app-choice-field label="Country" [choices]="countries" [formField]="customer.country" />
      } @else {
        <app-choice-field
          label="Company"
          [choices]="companies"
          [formField]="fitted.companyId"
          (valueChange)="check($event)"
        />
        <app-input label="Plate number" autocapitalize="characters" [formField]="fitted.plateNo" />
        <app-choice-field label="Asset category" [choices]="categories" [formField]="fitted.assetCategory" />
        <app-input label="Engine number" [formField]="fitted.engineno" />
        <app-input label="Chassis number" [formField]="fitted.chassisno" />
      }
    </app-record-form>
  `,
})
export class CompanyCreationComponent {
  private readonly creation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  private readonly preferences = inject(Preferences);
  private readonly save = savingVehicles();
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);

  readonly value = input.required<EsimDevice>();

  protected readonly modes = modes;
  protected readonly mode = signal<(typeof modes)[number]>('Vehicle');
  /** Whether a company has been created in this popup. */
  protected readonly created = signal(false);
  /**
   * Whether the company of the vehicle is fixed. This is so as soon as the server has returned an id for the new
   * company.
   */
  private readonly isNamed = signal(false);
  protected readonly categories = titleCaseAssetCategories;
  protected readonly companies = serverResource(() => this.lists.loadCompanyIds(), []);
  protected readonly countries = serverResource(
    () => this.preferences.loadChoices('countries', this.dealer.companyId),
    [],
  );
  protected readonly codes = serverResource<Record<string, string>>(
    () => this.preferences.loadRecord('countrycode', this.dealer.companyId),
    {},
  );

  protected readonly company = recordForm({
    waitFor: this.codes,
    defaults: () => noCompany,
    optional: ['country'],
    rules: ({ companyName, contactNo, country }) => {
      mustNotContainCommas(companyName, () => !usesPhoneLogin());
      requireTenDigits(contactNo);
      required(country, { when: () => mayHaveChoices(this.countries) });
    },
    validate: ({ contactNo }, isValid) => !isValid && getCustomerFormError(contactNo),
    showMessageAs: 'toast',
    save: company => this.create(company),
  });

  protected readonly vehicle = recordForm({
    defaults: () => ({ companyId: '', ...noVehicle }),
    optional: ['engineno', 'chassisno'],
    rules: ({ companyId }) => readonly(companyId, this.isNamed),
    validate: async ({ companyId }) => {
      if (!companyId) return 'Please Select the Company';
      const standing = await this.creation.findCompletionStatus(companyId);
      if (!standing) return noResponseText;
      return standing !== 'finished' && `${companyId} has no users yet. Please press “Add” under “New company” again.`;
    },
    save: ({ companyId, ...vehicle }) => this.save(vehicle, { companyId, imeiNo: this.value().imei }),
    dedupeKey: () => this.value().imei,
  });

  /**
   * Deselects a company that the dealer no longer has, and tells the user. The list may still contain such companies.
   */
  protected async check(companyid = '') {
    if (!companyid) return;
    const query = { companyid, suffix: this.dealer.companySuffix };
    const found = await this.progress.track(this.server.loadRecord(get('/global/getDealerAddressInfo', query)));
    if (!found || Object.keys(found).length || this.vehicle.entries.companyId().value() !== companyid) return;
    this.take('');
    await this.dialogs.showConfirm('Company Does Not Exits', 'refusal');
  }

  /** Creates the company with its users, and then lets the user enter its vehicle. */
  private async create(entry: typeof noCompany) {
    const { companyName, contactNo, country } = entry;
    const records = buildCompanyRecords(
      { ...entry, loginId: companyName, firstName: companyName, password: contactNo },
      this.codes.value()[country],
      this.dealer,
    );
    let companyId = records.company.companyID;
    const isCreated = await this.creation.createWithUniqueNumber({
      ...records,
      query: { ...records.query, companyid: companyName },
      onCompanyIdKnown: id => this.name((companyId = id)),
    });
    if (!isCreated) return;
    this.name(companyId);
    this.created.set(true);
    this.companies.reload();
    this.mode.set('Vehicle');
    await this.dialogs.showConfirm('Successfully Presisted', 'success');
  }

  /** Assigns the vehicle to the new company. The user can't select another company afterwards. */
  private name(companyId: string) {
    this.isNamed.set(true);
    this.take(companyId);
  }

  private take(companyId: string) {
    this.vehicle.entries.companyId().value.set(companyId);
  }
}
