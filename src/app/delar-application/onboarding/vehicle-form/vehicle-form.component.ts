import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { form, maxLength, pattern, readonly, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { DocumentFieldComponent } from '@app/blocks/document-field/document-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import {
  fleetManagersResource,
  mustNotContainCommas,
  VehicleRegistration,
} from '@app/components/vehicle-registration/vehicle-registration';
import { Saving } from '@app/blocks/record-form/saving';
import { countryName } from '@app/services/countries.service';
import { Dialogs } from '@app/services/dialogs';
import { serverResource, mayHaveChoices } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { usesPhoneLogin } from '../../shared/companies/company-records';
import { VehicleSetup } from './vehicle-setup';
import { findCompanyError, Customer, toDeviceFields, FormKind, emptyCustomer, emptyVehicle } from './vehicle-records';

/** A customer's address in the dealer's records. An empty object if the company is unknown. */
export interface CompanyAddress {
  contactno?: string;
  addressemail?: string;
  addressline1?: string;
  addressline2?: string;
  addresscity?: string;
  countrycode?: string;
}

const emptyAddress = { email: '', address1: '', address2: '', city: '', country: '' };
/** Time without input after which the user counts as having finished typing, in milliseconds. */
const typingPause = 1000;
const providers = ['Idea', 'Airtel', 'Vodafone', 'Bsnl'];

/**
 * Sets up a customer's vehicle in two steps: the first registers the company and its device, the second assigns the
 * device and adds the vehicle.
 */
@Component({
  selector: 'app-vehicle-form',
  imports: [ResourceStatusComponent, ChoiceFieldComponent, DocumentFieldComponent, formParts, IonButton, PageComponent],
  providers: [VehicleRegistration, VehicleSetup],
  templateUrl: './vehicle-form.component.html',
  styleUrl: './vehicle-form.component.css',
  host: { '(input)': 'noteTyping()' },
})
export class VehicleFormComponent {
  private readonly companyCreation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dealerLists = inject(DealerLists);
  private readonly preferences = inject(Preferences);
  private readonly router = inject(Router);
  private readonly saving = inject(Saving);
  private readonly server = inject(Server);
  private readonly progress = inject(Progress);
  private readonly vehicleSetup = inject(VehicleSetup);

  readonly kind = input.required<FormKind>();

  protected readonly companies = serverResource(() => this.dealerLists.loadCompanyIds(), []);
  private readonly contacts = serverResource(() => this.dealerLists.loadCompanies(), []);
  private readonly companyNames = computed(
    () => new Map(this.contacts.value().map(({ companyId, companyName }) => [companyId, companyName])),
  );
  protected readonly nameOf = (companyId: string) => this.companyNames().get(companyId) ?? companyId;
  private readonly managers = fleetManagersResource(() => this.dealer.companyId);
  protected readonly countries = serverResource(() => this.preferences.loadChoices('countries'), []);
  protected readonly codes = serverResource<Record<string, string>>(
    () => this.preferences.loadRecord('countrycode'),
    {},
  );
  protected readonly manufacturers = serverResource(() => this.preferences.loadChoices('manufactures'), []);
  protected readonly models = serverResource(() => this.preferences.loadChoices('dealerModel'), []);

  protected readonly hasPassword = !usesPhoneLogin();
  protected readonly draft = signal(emptyCustomer);
  private readonly vehicleDraft = signal(emptyVehicle);
  protected readonly photos = {
    vehicle: signal<File | undefined>(undefined),
    paper: signal<File | undefined>(undefined),
  };

  protected readonly isNew = computed(() => {
    const { companyName } = this.draft();
    return !!companyName && this.companies.loaded() && this.vehicleSetup.isNew(companyName, this.companies.value());
  });
  /** The IMEI of the device whose fields come from the inventory. */
  private readonly stockedImei = signal('');
  protected readonly isInStock = computed(() => !!this.stockedImei() && this.stockedImei() === this.draft().imeiNo);
  /**
   * The IMEI that is being looked up in the inventory. Until then the SIM number is optional, as the inventory may have
   * it.
   */
  private readonly lookedUpImei = signal('');
  /** Identifies the company and device for which the first step is complete. */
  private readonly preparedCustomerKey = signal('');
  protected readonly isPrepared = computed(
    () => !!this.preparedCustomerKey() && this.preparedCustomerKey() === buildCustomerKey(this.draft()),
  );
  /** The company's contact number in the dealer's records; `undefined` if they don't have the company. */
  protected readonly knownContact = signal<string | undefined>(undefined);
  private lastTypedAt = -Infinity;
  /** The id of the company that was selected because of its contact number. */
  private companySelectedByContact = '';

  /** The known providers, and those of the current device, which may be others. */
  protected readonly providers = computed(() => [
    ...new Set([...providers, this.draft().provider, this.draft().provider2].filter(Boolean)),
  ]);

  protected readonly customer = form(
    this.draft,
    customer => {
      const isNew = () => this.isNew();
      const isRegistration = () => !this.kind().isCreation;
      required(customer.companyName);
      mustNotContainCommas(customer.companyName, isNew);
      pattern(customer.companyName, () => (isRegistration() ? /^([a-zA-Z0-9!@#$%^&*]|\(|\))+$/ : undefined), {
        message: 'Please use only letters, digits and !@#$%^&*()',
      });
      maxLength(customer.companyName, () => (isRegistration() ? 15 : undefined), {
        message: 'Please enter at most 15 characters',
      });
      const { password, contact, email, address1, address2, city, country } = customer;
      for (const path of [contact, email, address1, city]) required(path, { when: isNew });
      required(country, { when: () => isNew() && mayHaveChoices(this.countries) });
      required(password, { when: () => this.hasPassword && isNew() });
      for (const path of [email, address1, address2, city, country]) readonly(path, () => !isNew());
      required(customer.imeiNo);
      required(customer.simNo, { when: () => !this.isInStock() && this.draft().imeiNo !== this.lookedUpImei() });
      pattern(customer.imeiNo, () => (isRegistration() ? /^\d{15}$/ : /^\d+$/), { message: 'Please enter 15 digits' });
      const { manufacture, model, simNo, provider, simNo2, provider2 } = customer;
      for (const path of [manufacture, model, simNo, provider, simNo2, provider2])
        readonly(path, () => this.isInStock());
    },
    {
      submission: {
        onInvalid: () => {
          const problem = this.isNew() && findCompanyError(this.draft(), this.customer.country().valid());
          if (problem) void this.dialogs.presentToast(problem, 'refusal');
        },
        action: () => this.submit(),
      },
    },
  );

  protected readonly vehicle = form(
    this.vehicleDraft,
    vehicle => {
      required(vehicle.plateNo);
      required(vehicle.assetCategory);
      required(vehicle.odometer, { when: () => this.kind().isCreation });
      pattern(vehicle.odometer, /^\d+(\.\d+)?$/, { message: 'Please enter a number' });
    },
    { submission: { action: () => this.addVehicle() } },
  );

  protected noteTyping() {
    this.lastTypedAt = performance.now();
  }

  /** Fills in the address of the company from the dealer's records, and clears the one of the previous company. */
  protected async checkCompany() {
    const { companyName } = this.draft();
    // Find out whether the company was finished elsewhere, because then it is no longer new.
    void this.companyCreation.findCompletionStatus(companyName, { isTyping: true });
    if (!this.kind().isCreation) return;
    const hadAddress = this.knownContact() !== undefined;
    this.knownContact.set(undefined);
    if (hadAddress) this.updateDraft(emptyAddress);
    if (!companyName) return;
    const query = { companyid: companyName, suffix: this.dealer.companySuffix };
    const request = get('/global/getDealerAddressInfo', query);
    const found = await this.progress.track(this.server.loadRecord<CompanyAddress>(request));
    if (!found || this.destroyRef.destroyed || this.draft().companyName !== companyName) return;
    if (!Object.keys(found).length) return this.showCompanyNotFound(companyName);
    const { contactno, addressemail, addressline1, addressline2, addresscity, countrycode } = found;
    this.knownContact.set(contactno ?? '');
    this.updateDraft({
      email: addressemail ?? '',
      address1: addressline1 ?? '',
      address2: addressline2 ?? '',
      city: addresscity ?? '',
      country: countryName(countrycode ?? '', this.codes.value()),
    });
  }

  /**
   * Tells the user that the company does not exist. Waits for a pause in typing, because the message takes the focus.
   */
  private async showCompanyNotFound(companyName: string) {
    while (performance.now() - this.lastTypedAt < typingPause)
      await new Promise(later => setTimeout(later, typingPause));
    if (this.destroyRef.destroyed || this.draft().companyName !== companyName) return;
    await this.dialogs.presentAlert('Messsage', 'Company Does Not Exits');
  }

  /** Selects the company that has the contact number, unless the entered company is one of several that share it. */
  protected validContact() {
    const { contact, companyName } = this.draft();
    const companiesWithNumber = this.contacts.value().filter(company => contact && company.contact === contact);
    if (companiesWithNumber.some(({ companyId }) => companyId === companyName)) return;
    const match = companiesWithNumber.at(-1);
    const wasSelectedByContact = !!this.companySelectedByContact && this.companySelectedByContact === companyName;
    if (!match && !wasSelectedByContact) return;
    this.companySelectedByContact = match?.companyId ?? '';
    this.updateDraft({ companyName: this.companySelectedByContact, password: '' });
    void this.checkCompany();
  }

  protected async checkImei() {
    const { imeiNo } = this.draft();
    const wasStocked = !!this.stockedImei();
    this.stockedImei.set('');
    if (wasStocked) this.updateDraft(toDeviceFields({}));
    if (imeiNo.length !== 15) return;
    this.lookedUpImei.set(imeiNo);
    // `null` means no response. The inventory is then asked again when the form is submitted.
    const device = await this.progress.track(this.vehicleSetup.loadStockedDevice(imeiNo)).catch(() => null);
    if (this.draft().imeiNo !== imeiNo) return;
    if (device) this.fillFromInventory(device);
    if (device !== null) this.lookedUpImei.set('');
  }

  private async submit() {
    const notice = await this.dialogs.presentNotice('please wait until the process is finished');
    const customer = this.draft();
    const countryCode = this.codes.value()[customer.country];
    const result = await this.vehicleSetup
      .registerCompanyAndDevice(customer, this.kind(), this.companies.value(), countryCode)
      .finally(() => void notice.dismiss());
    this.companies.reload();
    if (!result || buildCustomerKey(this.draft()) !== buildCustomerKey(customer)) return;
    if (result.stocked) this.fillFromInventory(result.stocked);
    this.preparedCustomerKey.set(buildCustomerKey(customer));
    this.customer().reset();
    if (!this.vehicleDraft().plateNo) this.vehicle.plateNo().focusBoundControl();
  }

  private async addVehicle() {
    const setUpVehicle = () =>
      this.vehicleSetup.assignDeviceAndAddVehicle(
        this.draft(),
        this.vehicleDraft(),
        this.kind(),
        this.managers.value(),
      );
    if (!(await this.saving.runExclusively(this.draft().imeiNo, setUpVehicle))) return;
    if (!this.destroyRef.destroyed) await this.router.navigateByUrl('/dashboard');
  }

  private fillFromInventory(device: Partial<Customer>) {
    this.updateDraft(device);
    this.stockedImei.set(this.draft().imeiNo);
  }

  private updateDraft(fields: Partial<Customer>) {
    this.draft.update(draft => ({ ...draft, ...fields }));
  }
}

const buildCustomerKey = ({ companyName, imeiNo }: Customer) => [companyName, imeiNo].filter(Boolean).join(' ');
