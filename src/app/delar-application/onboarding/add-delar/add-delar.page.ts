import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { email, form, maxLength, minLength, pattern, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ServerActions, anySuccess } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { CountriesService } from '@app/services/countries.service';
import { DealerSession } from '@app/services/session/dealer-session';
import { serverResource, mapResource } from '@app/services/server-resource';
import { readChoices } from '@app/services/server/choices';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { Preferences } from '@app/services/server/preferences';
import { get, post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { timeZonesByCountry } from '../../shared/companies/company-records';

const emptyDealer = {
  dealerName: '',
  password: '',
  city: '',
  country: '',
  address: '',
  delaarID: '',
  rtoArea: '',
  dtcZone: '',
  taluk: '',
  pin: '',
  gstIn: '',
  mobile: '',
  panNo: '',
  e_Mail: '',
  adhaarNo: '',
  whatApp: '',
  state: '',
};

/** Registers a new dealer below the one who is logged in. */
@Component({
  selector: 'app-add-delar',
  imports: [ChoiceFieldComponent, ResourceStatusComponent, formParts, IonButton, PageComponent],
  templateUrl: './add-delar.page.html',
  styleUrl: './add-delar.page.css',
})
export class AddDelarPage {
  private readonly serverActions = inject(ServerActions);
  private readonly creator = inject(DealerSession).dealer;
  private readonly destroyRef = inject(DestroyRef);
  private readonly places = inject(CountriesService);
  private readonly preferences = inject(Preferences);
  private readonly router = inject(Router);
  private readonly server = inject(Server);

  private readonly dealer = signal(emptyDealer);
  private readonly country = computed(() => this.dealer().country);
  private readonly state = computed(() => this.dealer().state);

  protected readonly countries = serverResource(() => this.preferences.loadChoices('countries'), []);
  protected readonly countryCodes = serverResource<Record<string, string>>(
    () => this.preferences.loadRecord('countrycode'),
    {},
  );
  protected readonly states = computed(() => this.places.region[this.country()] || []);
  protected readonly cities = computed(() => this.places.states[this.state()] ?? []);
  private readonly rtoZones = serverResource(
    () => (this.state() ? this.server.loadParsed(get('/global/getrtozones'), zonesIn) : undefined),
    {},
  );
  protected readonly rtos = mapResource(this.rtoZones, zones => zones[this.state()] ?? []);

  protected readonly details = form(
    this.dealer,
    dealer => {
      required(dealer.dealerName);
      maxLength(dealer.dealerName, 15, { message: 'Please enter at most 15 characters' });
      required(dealer.delaarID);
      required(dealer.password);
      minLength(dealer.password, 6, { message: 'Please enter at least 6 characters' });

      required(dealer.whatApp);
      minLength(dealer.whatApp, 10, { message: 'Please enter 10 characters' });
      maxLength(dealer.whatApp, 10, { message: 'Please enter 10 characters' });
      pattern(dealer.mobile, /^(\+91-?|0)?\d{10}$/, { message: 'Please enter 10 digits' });
      email(dealer.e_Mail);

      required(dealer.country);
      required(dealer.state, { message: () => this.missing('country', this.states(), 'states') });
      required(dealer.taluk);
      required(dealer.pin);
      pattern(dealer.pin, /^(\+91-?|0)?\d{6}$/, { message: 'Please enter 6 digits' });
      required(dealer.address);

      required(dealer.rtoArea, { message: () => this.missing('state', this.rtos.value(), 'RTO areas') });
      required(dealer.dtcZone);
      required(dealer.adhaarNo);
      pattern(dealer.adhaarNo, /^\d{12}$/, { message: 'Please enter 12 digits' });
    },
    { submission: { action: () => this.create() } },
  );

  /** Returns the error message for an empty choice, which depends on whether there is anything to choose from. */
  private missing(parent: 'country' | 'state', choices: readonly string[], name: string) {
    const chosen = this.dealer()[parent];
    if (!chosen) return `Please choose the ${parent} first`;
    const mayCome = this.rtoZones.loading() || this.rtoZones.failed();
    return choices.length || mayCome ? 'Please fill this in' : `No ${name} are known for ${chosen}`;
  }

  private async create() {
    const { companyId: companyID, userId } = this.creator;
    const { country } = this.dealer();
    const isCreated = await this.serverActions.submit(
      post(provisionalPaths.dealerCreation, {
        ...this.dealer(),
        companyID,
        userId,
        countryCode: this.countryCodes.value()[country] ?? '',
        timeZone: timeZonesByCountry[country] ?? '',
      }),
      {
        successResponse: anySuccess('Dealer created successfully'),
        showMessageAs: 'toast',
        showRefusalAs: 'alert',
        howToCheck: 'Please check Dealer hierarchy to see whether the dealer was created.',
      },
    );
    if (isCreated && !this.destroyRef.destroyed) await this.router.navigateByUrl('/dashboard');
  }
}

/** Returns the RTO zones by state. */
function zonesIn(answer: unknown) {
  if (typeof answer !== 'object') return undefined;
  const zones = Object.entries(answer ?? {}).map(([state, list]) => [state, readChoices(list ?? [])] as const);
  return zones.every(([, names]) => names) ? (Object.fromEntries(zones) as Record<string, string[]>) : undefined;
}
