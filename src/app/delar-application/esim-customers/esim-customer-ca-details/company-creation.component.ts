import { Component, inject, input, signal } from '@angular/core';
import { form, readonly, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { firstValueFrom } from 'rxjs';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { ModeSwitchComponent } from '@app/blocks/mode-switch/mode-switch.component';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { DealerSession } from '@app/services/session/dealer-session';
import { edition } from '@env/editions';
import { titledCategories } from '../../shared/vehicles/asset-categories';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { companyRecords } from '../../shared/companies/company-records';
import { customerProblem, tenDigits } from '../../shared/companies/contact-number';
import { DealerLists } from '../../shared/dealers/dealer-lists';
import { EsimDevice } from '../../shared/cards/esim-device';
import { noVehicle, savingVehicles, vehicleRules } from './new-vehicle';

const missing = 'Please Select the Company';
const modes = ['Vehicle', 'New company'] as const;

/** Fits a device into a vehicle of a company, which may be created on the way. */
@Component({
  selector: 'app-company-creation',
  imports: [AnswerComponent, IonButton, ModeSwitchComponent, PopupComponent, recordParts],
  template: `
    <app-popup heading="New vehicle of a company">
      @if (!created()) {
        <app-mode-switch label="What to create" [modes]="modes" [(mode)]="mode" />
      }
      @if (mode() === 'New company') {
        <form id="company" [formRoot]="company">
          <app-input label="Company name" [formField]="company.companyName" />
          <app-input label="E-mail" type="email" [formField]="company.email" />
          <app-input label="Contact number" type="tel" [formField]="company.contactNo" />
          <app-input label="Address" [formField]="company.address" />
          <app-input label="City" [formField]="company.city" />
          <app-choice-field label="Country" [choices]="countries" [formField]="company.country" />
          @if (codes.failed()) {
            <app-answer [of]="codes" failure="The countries could not be loaded." />
          }
        </form>
      } @else {
        <form id="vehicle" [formRoot]="vehicle">
          <app-choice-field
            label="Company"
            [choices]="companies"
            [formField]="vehicle.companyId"
            (valueChange)="check($event)"
          />
          <app-input label="Plate number" [formField]="vehicle.plateNo" />
          <app-choice-field label="Asset category" [choices]="categories" [formField]="vehicle.assetCategory" />
          <app-input label="Engine number" [formField]="vehicle.engineno" />
          <app-input label="Chassis number" [formField]="vehicle.chassisno" />
        </form>
      }
      @if (mode() === 'New company') {
        <ion-button foot type="submit" form="company" [disabled]="company().submitting()">Add</ion-button>
      } @else {
        <ion-button foot type="submit" form="vehicle" [disabled]="vehicle().submitting()">Submit</ion-button>
      }
      <span foot="start">IMEI {{ value().imei }}</span>
    </app-popup>
  `,
})
export class CompanyCreationComponent {
  private readonly creation = inject(CompanyCreation);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly dialogs = inject(Dialogs);
  private readonly lists = inject(DealerLists);
  readonly popup = inject<Popup<'Successfully Presisted'>>(Popup);
  private readonly preferences = inject(Preferences);
  private readonly save = savingVehicles();
  private readonly server = inject(Server);

  readonly value = input.required<EsimDevice>();

  protected readonly modes = modes;
  protected readonly mode = signal<(typeof modes)[number]>('Vehicle');
  /** Whether the company of the vehicle has just been made here. */
  protected readonly created = signal(false);
  /** Once the server has named a company for the new one, the vehicle goes to no other. */
  private readonly isNamed = signal(false);
  protected readonly categories = titledCategories;
  protected readonly companies = latest(() => this.lists.companyIds(), []);
  protected readonly countries = latest(() => this.preferences.words('countries', this.dealer.companyId), []);
  protected readonly codes = latest<Record<string, string>>(
    () => this.preferences.record('countrycode', this.dealer.companyId),
    {},
  );

  private readonly companyDraft = signal({
    companyName: '',
    email: '',
    contactNo: '',
    address: '',
    city: '',
    country: '',
  });
  protected readonly company = form(
    this.companyDraft,
    ({ companyName, email, contactNo, address, city, country }) => {
      for (const path of [companyName, email, address, city, country]) required(path);
      tenDigits(contactNo);
    },
    {
      submission: {
        onInvalid: () => void this.dialogs.presentToast(customerProblem(this.companyDraft().contactNo), 'refusal'),
        action: () => this.create(),
      },
    },
  );

  private readonly vehicleDraft = signal({ companyId: '', ...noVehicle });
  protected readonly vehicle = form(
    this.vehicleDraft,
    vehicle => {
      required(vehicle.companyId, { message: missing });
      readonly(vehicle.companyId, this.isNamed);
      vehicleRules(vehicle);
    },
    {
      submission: {
        onInvalid: () => void (this.vehicleDraft().companyId || this.dialogs.showConfirm(missing, 'refusal')),
        action: () => this.fit(),
      },
    },
  );

  /** The list may name companies that the dealer has no more. */
  protected async check(companyid = '') {
    if (!companyid) return;
    const query = { companyid, suffix: this.dealer.companySuffix };
    const found = await firstValueFrom(this.server.record(get('/global/getDealerAddressInfo', query)));
    if (!found || Object.keys(found).length || this.vehicleDraft().companyId !== companyid) return;
    this.take('');
    await this.dialogs.showConfirm('Company Does Not Exits', 'refusal');
  }

  private async create() {
    const entry = this.companyDraft();
    if (!this.codes.known()) {
      return this.dialogs.presentToast('The countries are not there yet. Please try again.', 'refusal');
    }
    const { companyName, contactNo, country } = entry;
    const records = companyRecords(
      { ...entry, loginId: companyName, firstName: companyName, password: contactNo },
      edition().login === 'phoneCode',
      this.codes.value()[country],
      this.dealer,
    );
    let companyId = records.company.companyID;
    const isCreated = await this.creation.createReachable({
      ...records,
      query: { ...records.query, companyid: companyName },
      known: id => this.name((companyId = id)),
    });
    if (!isCreated) return;
    this.name(companyId);
    this.created.set(true);
    this.companies.reload();
    this.mode.set('Vehicle');
    await this.dialogs.showConfirm('Successfully Presisted', 'success');
  }

  private async fit() {
    const { companyId, ...vehicle } = this.vehicleDraft();
    if (await this.save(vehicle, { companyId, imeiNo: this.value().imei })) {
      await this.popup.close('Successfully Presisted');
    }
  }

  private name(companyId: string) {
    this.isNamed.set(true);
    this.take(companyId);
  }

  private take(companyId: string) {
    this.vehicleDraft.update(vehicle => ({ ...vehicle, companyId }));
  }
}
