import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { form, pattern, readonly, required, SchemaPathTree } from '@angular/forms/signals';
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
import { textOrEmpty } from '@app/services/missing-values';
import { serverResource, isKnownToBeEmpty } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { Progress } from '@app/services/progress';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { usesPhoneLogin } from '../../shared/companies/company-records';
import { VehicleSetup } from './vehicle-setup';
import {
  findCompanyError,
  findCompanyId,
  CustomerDevice,
  emptyDevice,
  VehiclePageOptions,
  emptyCustomer,
  emptyVehicle,
} from './vehicle-records';

/** A customer's address in the dealer's records. All fields are missing if the company is unknown. */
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
const commonProviders = ['Idea', 'Airtel', 'Vodafone', 'Bsnl'];

const severalCompaniesText = 'Several companies have this name. The contact number selects one.';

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
  host: { '(input)': 'rememberTyping()' },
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

  readonly pageOptions = input.required<VehiclePageOptions>();

  protected readonly companyIds = serverResource(() => this.dealerLists.loadCompanyIds(), []);
  protected readonly companies = serverResource(() => this.dealerLists.loadCompanies(), []);
  private readonly companyNames = computed(
    () => new Map(this.companies.value().map(({ companyId, companyName }) => [companyId, textOrEmpty(companyName)])),
  );
  protected readonly getCompanyName = (companyId: string) => this.companyNames().get(companyId) || companyId;
  private readonly managers = fleetManagersResource(() => this.dealer.companyId);
  protected readonly countries = serverResource(() => this.preferences.loadChoices('countries'), []);
  protected readonly countryCodes = serverResource<Record<string, string>>(
    () => this.preferences.loadRecord('countrycode'),
    {},
  );
  protected readonly manufacturers = serverResource(() => this.preferences.loadChoices('manufactures'), []);
  protected readonly models = serverResource(() => this.preferences.loadChoices('dealerModel'), []);

  protected readonly asksForPassword = !usesPhoneLogin();
  protected readonly customer = signal(emptyCustomer);
  private readonly vehicle = signal(emptyVehicle);
  protected readonly photos = {
    vehicle: signal<File | undefined>(undefined),
    certificate: signal<File | undefined>(undefined),
  };

  /** Id of the entered company. Differs from the text in the field while the user types the name of a customer. */
  private readonly enteredCompanyId = computed(() =>
    findCompanyId(this.customer().companyName, this.companyIds.value(), this.companyNames()),
  );
  /**
   * Whether enough data has loaded to recognize the entered company. The list of ids is enough for an existing id. Any
   * other text may be a name, so the names must have loaded too. If they fail to load, the text counts as a new id.
   */
  protected readonly canRecognizeCompany = computed(() => {
    const isExistingId = this.companyIds.value().includes(this.enteredCompanyId());
    return this.companyIds.loaded() && (isExistingId || !this.companies.loading());
  });
  protected readonly isNewCompany = computed(() => {
    const companyId = this.enteredCompanyId();
    return (
      !!companyId && this.canRecognizeCompany() && this.vehicleSetup.isNewCompany(companyId, this.companyIds.value())
    );
  });
  /** Explains why “Submit” is disabled while lists are loading. Otherwise empty. */
  protected readonly loadingMessage = computed(() => {
    const isLoadingCompanies = this.companyIds.loading() || this.companies.loading();
    if (!this.canRecognizeCompany()) return isLoadingCompanies ? 'Loading companies …' : '';
    const needsCountryCodes = this.isNewCompany() && !this.countryCodes.loaded();
    return needsCountryCodes && this.countryCodes.loading() ? 'Loading countries …' : '';
  });
  /** Whether the field contains a name in place of an id, because several companies have this name. */
  private readonly isNameOfSeveralCompanies = computed(() => {
    const names = this.companyNames();
    const enteredText = this.enteredCompanyId();
    const isId = names.has(enteredText);
    const hasEnteredName = (name: string) => name.toLowerCase() === enteredText.toLowerCase();
    return !!enteredText && !isId && [...names.values()].filter(hasEnteredName).length > 1;
  });
  /** Names an existing company, so that the user notices if a new customer has the same name. */
  protected readonly companyHint = computed(() => {
    const companyId = this.enteredCompanyId();
    if (!companyId || !this.canRecognizeCompany()) return '';
    if (this.isNewCompany()) {
      if (!this.isNameOfSeveralCompanies()) return 'A new company';
      const canBeNewId = this.customerForm.companyName().valid();
      return canBeNewId
        ? `${severalCompaniesText} With any other number, this is a new company.`
        : severalCompaniesText;
    }
    const companyName = this.getCompanyName(companyId);
    return companyName === companyId ? 'One of your companies' : `One of your companies: ${companyName}`;
  });
  /** IMEI of the device whose data was filled in from the inventory. Empty if there is none. */
  private readonly stockedImei = signal('');
  protected readonly isInStock = computed(() => !!this.stockedImei() && this.stockedImei() === this.customer().imeiNo);
  /**
   * IMEI for which the inventory has not responded yet, so that it is unknown whether the device is in stock. Otherwise
   * empty.
   */
  private readonly uncheckedImei = signal('');
  /** Identifies the company and device for which the first step is complete. */
  private readonly registeredCustomerKey = signal('');
  protected readonly isRegistered = computed(
    () => !!this.registeredCustomerKey() && this.registeredCustomerKey() === buildCustomerKey(this.customer()),
  );
  /** The company's contact number in the dealer's records. `undefined` if the records don't contain the company. */
  protected readonly recordedContact = signal<string | undefined>(undefined);
  private lastTypedAt = -Infinity;
  private companySelectedByContact = '';

  /** The common providers, and those of the current device, which may be others. */
  protected readonly providers = computed(() => {
    const { provider, provider2 } = this.customer();
    return [...new Set([...commonProviders, provider, provider2].filter(Boolean))];
  });

  protected readonly customerForm = form(
    this.customer,
    customer => {
      this.addCompanyRules(customer);
      this.addDeviceRules(customer);
    },
    { submission: { onInvalid: () => this.showCompanyError(), action: () => this.submit() } },
  );

  protected readonly vehicleForm = form(
    this.vehicle,
    vehicle => {
      required(vehicle.plateNo);
      required(vehicle.assetCategory);
      required(vehicle.odometer, { when: () => this.pageOptions().asksForOdometer });
      pattern(vehicle.odometer, /^\d+(\.\d+)?$/, { message: 'Please enter a number' });
    },
    { submission: { action: () => this.addVehicle() } },
  );

  private addCompanyRules(customer: SchemaPathTree<CustomerDevice>) {
    const { companyName, password, contact, email, address1, address2, city, country } = customer;
    const isNew = () => this.isNewCompany();
    // The server has already accepted the id of an unfinished company, so its format doesn't matter.
    const isNewId = () => isNew() && !this.companyCreation.isUnfinished(this.enteredCompanyId());
    const hasStrictFormats = () => this.pageOptions().hasStrictFormats && isNewId();

    required(companyName);
    mustNotContainCommas(companyName, isNew);
    pattern(companyName, () => (hasStrictFormats() ? /^[a-zA-Z0-9!@#$%^&*()]+$/ : undefined), {
      message: () =>
        this.isNameOfSeveralCompanies() ? severalCompaniesText : 'Please use only letters, digits and !@#$%^&*()',
    });
    // With `maxLength`, browsers would cut off the longer name of a customer.
    pattern(companyName, () => (hasStrictFormats() ? /^.{0,15}$/ : undefined), {
      message: 'Please enter at most 15 characters',
    });
    for (const path of [contact, email, address1, city]) required(path, { when: isNew });
    required(country, { when: () => isNew() && !isKnownToBeEmpty(this.countries) });
    required(password, { when: () => this.asksForPassword && isNew() });
    for (const path of [email, address1, address2, city, country]) readonly(path, () => !isNew());
  }

  private addDeviceRules(customer: SchemaPathTree<CustomerDevice>) {
    const { imeiNo, manufacture, model, simNo, provider, simNo2, provider2 } = customer;
    const imeiPattern = () => (this.pageOptions().hasStrictFormats ? /^\d{15}$/ : /^\d+$/);
    // As long as the IMEI is unchecked, the SIM number is optional, because the inventory may contain it.
    const isUnchecked = () => this.customer().imeiNo === this.uncheckedImei();

    required(imeiNo);
    required(simNo, { when: () => !this.isInStock() && !isUnchecked() });
    pattern(imeiNo, imeiPattern, { message: 'Please enter 15 digits' });
    for (const path of [manufacture, model, simNo, provider, simNo2, provider2]) readonly(path, () => this.isInStock());
  }

  private showCompanyError() {
    if (!this.isNewCompany()) return;
    const companyError = findCompanyError(this.customer(), this.customerForm.country().valid());
    if (companyError) void this.dialogs.presentToast(companyError, 'error');
  }

  protected rememberTyping() {
    this.lastTypedAt = performance.now();
  }

  /** Replaces the name of an existing company with its id, then checks the company. */
  protected async enterCompany() {
    const { companyName } = this.customer();
    if (!this.canRecognizeCompany()) {
      const loadingLists = [this.companyIds, this.companies].filter(({ loading }) => loading());
      await this.progress.track(Promise.all(loadingLists.map(list => list.ensureFresh())));
      if (!this.isCurrentCompany(companyName)) return;
    }
    const companyId = this.enteredCompanyId();
    this.updateCustomer({ companyName: companyId });
    // The user may have entered the contact number first. If it selects a company, that one is checked at once.
    if (this.isNameOfSeveralCompanies()) this.validContact();
    if (this.isCurrentCompany(companyId)) this.checkCompany();
  }

  private checkCompany() {
    this.refreshCompletionStatus();
    if (this.pageOptions().showsKnownAddresses) void this.loadAddress();
  }

  /**
   * Checks whether an unfinished company was given its users elsewhere. Until it has users, the company counts as new.
   */
  private refreshCompletionStatus() {
    void this.companyCreation.findCompletionStatus(this.customer().companyName, { mayAsk: false });
  }

  /** Fills in the address of the company from the dealer's records, and clears the one of the previous company. */
  private async loadAddress() {
    const { companyName } = this.customer();
    // `recordedContact` is set whenever an address is filled in.
    const hasAddressOfPreviousCompany = this.recordedContact() !== undefined;
    this.recordedContact.set(undefined);
    if (hasAddressOfPreviousCompany) this.updateCustomer(emptyAddress);
    if (!companyName || this.isNameOfSeveralCompanies()) return;

    const query = { companyid: companyName, suffix: this.dealer.companySuffix };
    const request = get('/global/getDealerAddressInfo', query);
    const address = await this.progress.track(this.server.loadRecord<CompanyAddress>(request));
    if (!address || !this.isCurrentCompany(companyName)) return;
    const isUnknownCompany = !Object.keys(address).length;
    if (isUnknownCompany) await this.showCompanyNotFound(companyName);
    else this.fillInAddress(address);
  }

  private fillInAddress(address: CompanyAddress) {
    this.recordedContact.set(address.contactno ?? '');
    this.updateCustomer({
      email: address.addressemail ?? '',
      address1: address.addressline1 ?? '',
      address2: address.addressline2 ?? '',
      city: address.addresscity ?? '',
      country: countryName(address.countrycode ?? '', this.countryCodes.value()),
    });
  }

  /**
   * Tells the user that the company does not exist. Waits for a pause in typing, because the message takes the focus.
   */
  private async showCompanyNotFound(companyName: string) {
    const isTyping = () => performance.now() - this.lastTypedAt < typingPause;
    while (isTyping()) await new Promise(resolve => setTimeout(resolve, typingPause));
    if (this.isCurrentCompany(companyName)) await this.dialogs.presentAlert('Messsage', 'Company Does Not Exits');
  }

  /** Whether the page is still open with this company. */
  private isCurrentCompany(companyName: string) {
    return !this.destroyRef.destroyed && this.customer().companyName === companyName;
  }

  /**
   * Selects a company that has the entered contact number. Keeps the entered company if it has this number, too. If no
   * company has the number, clears a company that was selected by the previous number.
   */
  protected validContact() {
    const { contact, companyName } = this.customer();
    const companiesWithNumber = this.companies.value().filter(company => contact && company.contact === contact);
    const idsWithNumber = companiesWithNumber.map(({ companyId }) => companyId);
    // While the ids are loading, the field may contain a company's name instead of its id.
    const names = this.companyNames();
    const enteredId = findCompanyId(companyName, [...names.keys()], names);
    const isNumberOfEnteredCompany = idsWithNumber.includes(enteredId);
    if (isNumberOfEnteredCompany) return;

    const matchingCompany = companiesWithNumber.at(-1);
    const isCompanyOfPreviousNumber = !!companyName && companyName === this.companySelectedByContact;
    if (matchingCompany) this.selectCompanyByContact(matchingCompany.companyId);
    else if (isCompanyOfPreviousNumber) this.selectCompanyByContact('');
  }

  /** Replaces the entered company. An empty id clears the field. */
  private selectCompanyByContact(companyId: string) {
    this.companySelectedByContact = companyId;
    this.updateCustomer({ companyName: companyId, password: '' });
    this.checkCompany();
  }

  /** Fills in the device's data from the inventory, and clears the data of the previous device. */
  protected async checkImei() {
    const hasDataOfPreviousDevice = !!this.stockedImei();
    this.stockedImei.set('');
    if (hasDataOfPreviousDevice) this.updateCustomer(emptyDevice);

    const { imeiNo } = this.customer();
    if (imeiNo.length === 15) await this.loadAndFillInDevice(imeiNo);
  }

  private async loadAndFillInDevice(imeiNo: string) {
    this.uncheckedImei.set(imeiNo);
    let stockedDevice: Partial<CustomerDevice> | undefined;
    try {
      stockedDevice = await this.progress.track(this.vehicleSetup.loadStockedDevice(imeiNo));
    } catch {
      // Without a response, the IMEI stays unchecked. The first step loads the inventory again.
      return;
    }
    const hasImeiChanged = this.customer().imeiNo !== imeiNo;
    if (hasImeiChanged) return;
    if (stockedDevice) this.fillInDevice(stockedDevice);
    this.uncheckedImei.set('');
  }

  /** First step: registers the company and its device. */
  private async submit() {
    // After "Try again", the names may have loaded only after the user had left the field.
    if (this.enteredCompanyId() !== this.customer().companyName) await this.enterCompany();
    const notice = await this.dialogs.presentNotice('please wait until the process is finished');
    const customer = this.customer();
    const countryCode = this.countryCodes.value()[customer.country];
    const registration = await this.vehicleSetup
      .registerCompanyAndDevice(customer, this.pageOptions(), this.companyIds.value(), countryCode)
      .finally(() => void notice.dismiss());
    this.companyIds.reload();

    const registeredKey = buildCustomerKey(customer);
    const hasCustomerChanged = buildCustomerKey(this.customer()) !== registeredKey;
    if (!registration || hasCustomerChanged) return;
    if (registration.stockedDevice) this.fillInDevice(registration.stockedDevice);
    this.startSecondStep(registeredKey);
  }

  private startSecondStep(registeredKey: string) {
    this.registeredCustomerKey.set(registeredKey);
    // Without a new value, `reset` keeps the entries and only marks them as saved.
    this.customerForm().reset();
    if (!this.vehicle().plateNo) this.vehicleForm.plateNo().focusBoundControl();
  }

  /** Second step: assigns the device and adds the vehicle. */
  private async addVehicle() {
    const customer = this.customer();
    const isAdded = await this.saving.runExclusively(customer.imeiNo, () =>
      this.vehicleSetup.assignDeviceAndAddVehicle(customer, this.vehicle(), this.pageOptions(), this.managers.value()),
    );
    if (isAdded && !this.destroyRef.destroyed) await this.router.navigateByUrl('/dashboard');
  }

  private fillInDevice(device: Partial<CustomerDevice>) {
    this.updateCustomer(device);
    this.stockedImei.set(this.customer().imeiNo);
  }

  private updateCustomer(fields: Partial<CustomerDevice>) {
    this.customer.update(customer => ({ ...customer, ...fields }));
  }
}

const buildCustomerKey = ({ companyName, imeiNo }: CustomerDevice) => [companyName, imeiNo].filter(Boolean).join(' ');
