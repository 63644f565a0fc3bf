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

/** A customer's address from the dealer's records. The server sends an empty record if it doesn't know the company. */
export interface CompanyAddress {
  contactno?: string;
  addressemail?: string;
  addressline1?: string;
  addressline2?: string;
  addresscity?: string;
  countrycode?: string;
}

const emptyAddress = { email: '', address1: '', address2: '', city: '', country: '' };
/** How long the user has to pause before we treat them as done typing, in milliseconds. */
const typingPause = 1000;
const commonProviders = ['Idea', 'Airtel', 'Vodafone', 'Bsnl'];

const severalCompaniesText = 'Several companies have this name. The contact number selects one.';

/**
 * Form for setting up a customer's vehicle in two steps. The first step registers the company and its device, the
 * second assigns the device and adds the vehicle.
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

  /** ID of the entered company. The field itself may still contain the company's name. */
  private readonly enteredCompanyId = computed(() =>
    findCompanyId(this.customer().companyName, this.companyIds.value(), this.companyNames()),
  );
  /**
   * Whether enough data has loaded to tell if the entered company is new. An existing ID only needs the list of IDs.
   * Any other text could be a company name, so we wait for the names as well. If they fail to load, we treat the text
   * as a new ID.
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
  /** Explains that "Submit" is disabled because companies or countries are still loading. Empty otherwise. */
  protected readonly loadingMessage = computed(() => {
    const isLoadingCompanies = this.companyIds.loading() || this.companies.loading();
    if (!this.canRecognizeCompany()) return isLoadingCompanies ? 'Loading companies …' : '';
    const needsCountryCodes = this.isNewCompany() && !this.countryCodes.loaded();
    return needsCountryCodes && this.countryCodes.loading() ? 'Loading countries …' : '';
  });
  /**
   * Whether the user entered a name that several companies share, rather than an ID. The name alone doesn't tell us
   * which company they mean.
   */
  private readonly isNameOfSeveralCompanies = computed(() => {
    const names = this.companyNames();
    const enteredText = this.enteredCompanyId();
    const isId = names.has(enteredText);
    const hasEnteredName = (name: string) => name.toLowerCase() === enteredText.toLowerCase();
    return !!enteredText && !isId && [...names.values()].filter(hasEnteredName).length > 1;
  });
  /**
   * Tells the user whether the entered company is new or already exists. Without this hint, they might not notice that
   * a new customer has the same name as an existing one.
   */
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
  /** IMEI of the device whose details we filled in from the inventory. Empty if there isn't one. */
  private readonly stockedImei = signal('');
  protected readonly isInStock = computed(() => !!this.stockedImei() && this.stockedImei() === this.customer().imeiNo);
  /**
   * IMEI whose inventory lookup is still pending or has failed, so we don't know whether the device is in stock. Empty
   * if there isn't one.
   */
  private readonly uncheckedImei = signal('');
  /** Identifies the company and device that were registered in the first step. Empty until then. */
  private readonly registeredCustomerKey = signal('');
  protected readonly isRegistered = computed(
    () => !!this.registeredCustomerKey() && this.registeredCustomerKey() === buildCustomerKey(this.customer()),
  );
  /**
   * The company's contact number from the dealer's records. `undefined` if we haven't loaded the company's record or it
   * doesn't exist.
   */
  protected readonly recordedContact = signal<string | undefined>(undefined);
  private lastTypedAt = -Infinity;
  private companySelectedByContact = '';

  /** The common providers, plus the current device's providers in case they aren't among them. */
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
    // Skip the format check for an unfinished company, because the server may already have accepted its ID.
    const isNewId = () => isNew() && !this.companyCreation.isUnfinished(this.enteredCompanyId());
    const hasStrictFormats = () => this.pageOptions().hasStrictFormats && isNewId();

    required(companyName);
    mustNotContainCommas(companyName, isNew);
    pattern(companyName, () => (hasStrictFormats() ? /^[a-zA-Z0-9!@#$%^&*()]+$/ : undefined), {
      message: () =>
        this.isNameOfSeveralCompanies() ? severalCompaniesText : 'Please use only letters, digits and !@#$%^&*()',
    });
    // Don't use `maxLength` here, or browsers could cut off an existing customer's name after 15 characters.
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
    // Don't require a SIM number while the IMEI is unchecked, because the inventory may already have it.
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

  /**
   * Replaces an existing company's name with its ID. Then updates what depends on the company: whether we treat it as
   * new and, on pages that show it, the address.
   */
  protected async enterCompany() {
    const { companyName } = this.customer();
    if (!this.canRecognizeCompany()) {
      const loadingLists = [this.companyIds, this.companies].filter(({ loading }) => loading());
      await this.progress.track(Promise.all(loadingLists.map(list => list.ensureFresh())));
      if (!this.isCurrentCompany(companyName)) return;
    }
    const companyId = this.enteredCompanyId();
    this.updateCustomer({ companyName: companyId });
    // If several companies share this name, the contact number may tell us which one is meant. In that case,
    // `validContact` selects and checks that company itself.
    if (this.isNameOfSeveralCompanies()) this.validContact();
    if (this.isCurrentCompany(companyId)) this.checkCompany();
  }

  private checkCompany() {
    this.refreshCompletionStatus();
    if (this.pageOptions().showsKnownAddresses) void this.loadAddress();
  }

  /**
   * Checks whether an unfinished company has been completed elsewhere. Unless we find that it has, we keep treating it
   * as new.
   */
  private refreshCompletionStatus() {
    void this.companyCreation.findCompletionStatus(this.customer().companyName, { mayAsk: false });
  }

  /** Clears the previous company's address, then fills in the new one from the dealer's records. */
  private async loadAddress() {
    const { companyName } = this.customer();
    // Only clear an address that we filled in ourselves, which is the case if `recordedContact` is set.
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

  /** Tells the user that the company doesn't exist. Waits until they stop typing, because the alert takes the focus. */
  private async showCompanyNotFound(companyName: string) {
    const isTyping = () => performance.now() - this.lastTypedAt < typingPause;
    while (isTyping()) await new Promise(resolve => setTimeout(resolve, typingPause));
    if (this.isCurrentCompany(companyName)) await this.dialogs.presentAlert('Messsage', 'Company Does Not Exits');
  }

  /** Whether the page is still open and the company hasn't changed in the meantime. */
  private isCurrentCompany(companyName: string) {
    return !this.destroyRef.destroyed && this.customer().companyName === companyName;
  }

  /**
   * Selects a company with the entered contact number, unless the entered company already has that number. If no
   * company has it, clears the company field, but only if an earlier contact number had filled it in.
   */
  protected validContact() {
    const { contact, companyName } = this.customer();
    const companiesWithNumber = this.companies.value().filter(company => contact && company.contact === contact);
    const idsWithNumber = companiesWithNumber.map(({ companyId }) => companyId);
    // While the list of IDs is loading, the field may contain a company's name instead of its ID.
    const names = this.companyNames();
    const enteredId = findCompanyId(companyName, [...names.keys()], names);
    const isNumberOfEnteredCompany = idsWithNumber.includes(enteredId);
    if (isNumberOfEnteredCompany) return;

    const matchingCompany = companiesWithNumber.at(-1);
    const isCompanyOfPreviousNumber = !!companyName && companyName === this.companySelectedByContact;
    if (matchingCompany) this.selectCompanyByContact(matchingCompany.companyId);
    else if (isCompanyOfPreviousNumber) this.selectCompanyByContact('');
  }

  /** Replaces the entered company. An empty ID clears the field. */
  private selectCompanyByContact(companyId: string) {
    this.companySelectedByContact = companyId;
    this.updateCustomer({ companyName: companyId, password: '' });
    this.checkCompany();
  }

  /**
   * Clears the previous device's details if they came from the inventory. Then looks up the new IMEI there if it has 15
   * digits.
   */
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
      // If the lookup fails, leave the IMEI unchecked. We look it up again when the user submits the form.
      return;
    }
    const hasImeiChanged = this.customer().imeiNo !== imeiNo;
    if (hasImeiChanged) return;
    if (stockedDevice) this.fillInDevice(stockedDevice);
    this.uncheckedImei.set('');
  }

  /** First step: registers the company and its device. */
  private async submit() {
    // If the company names only loaded after the user pressed "Try again", the field may still contain a name instead
    // of an ID.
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
    // Without a value, `reset` keeps the entries and only marks them as untouched and pristine.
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
