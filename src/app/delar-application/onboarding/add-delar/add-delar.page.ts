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
import { serverPaths } from '@app/services/server/server-paths';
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

/** Page for registering a new dealer under the one who is logged in. */
@Component({
  selector: 'app-add-delar',
  imports: [ChoiceFieldComponent, ResourceStatusComponent, formParts, IonButton, PageComponent],
  templateUrl: './add-delar.page.html',
  styleUrl: './add-delar.page.css',
})
export class AddDelarPage {
  private readonly serverActions = inject(ServerActions);
  private readonly loggedInDealer = inject(DealerSession).dealer;
  private readonly destroyRef = inject(DestroyRef);
  private readonly countriesService = inject(CountriesService);
  private readonly preferences = inject(Preferences);
  private readonly router = inject(Router);
  private readonly server = inject(Server);

  private readonly newDealer = signal(emptyDealer);
  private readonly country = computed(() => this.newDealer().country);
  private readonly state = computed(() => this.newDealer().state);

  protected readonly countries = serverResource(() => this.preferences.loadChoices('countries'), []);
  protected readonly countryCodes = serverResource<Record<string, string>>(
    () => this.preferences.loadRecord('countrycode'),
    {},
  );
  protected readonly states = computed(() => this.countriesService.region[this.country()] || []);
  protected readonly cities = computed(() => this.countriesService.states[this.state()] ?? []);
  private readonly rtoZones = serverResource(
    () => (this.state() ? this.server.loadParsed(get('/global/getrtozones'), parseRtoZones) : undefined),
    {},
  );
  protected readonly rtos = mapResource(this.rtoZones, zones => zones[this.state()] ?? []);

  protected readonly dealerForm = form(
    this.newDealer,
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
      required(dealer.state, { message: () => this.findEmptyChoiceError('country', this.states(), 'states') });
      required(dealer.taluk);
      required(dealer.pin);
      pattern(dealer.pin, /^(\+91-?|0)?\d{6}$/, { message: 'Please enter 6 digits' });
      required(dealer.address);

      required(dealer.rtoArea, { message: () => this.findEmptyChoiceError('state', this.rtos.value(), 'RTO areas') });
      required(dealer.dtcZone);
      required(dealer.adhaarNo);
      pattern(dealer.adhaarNo, /^\d{12}$/, { message: 'Please enter 12 digits' });
    },
    { submission: { action: () => this.createDealer() } },
  );

  /**
   * Returns the error message for a required choice field that is still empty. Tells users if they have to fill in the
   * parent field first, or if we know that there are no options.
   */
  private findEmptyChoiceError(parentField: 'country' | 'state', choices: readonly string[], choicesName: string) {
    const parentValue = this.newDealer()[parentField];
    if (!parentValue) return `Please choose the ${parentField} first`;
    // The list may still fill up if the RTO zones are loading, or if they failed to load and the user retries.
    const mayChoicesFollow = this.rtoZones.loading() || this.rtoZones.failed();
    const isKnownToBeEmpty = !choices.length && !mayChoicesFollow;
    return isKnownToBeEmpty ? `No ${choicesName} are known for ${parentValue}` : 'Please fill this in';
  }

  private async createDealer() {
    // Without the country codes, the dealer would be saved without one.
    if (!this.countryCodes.loaded() && !(await this.serverActions.ensureFresh(this.countryCodes))) return;
    const { companyId, userId } = this.loggedInDealer;
    const { country } = this.newDealer();
    const request = post(serverPaths.dealerCreation, {
      ...this.newDealer(),
      companyID: companyId,
      userId,
      countryCode: this.countryCodes.value()[country] ?? '',
      timeZone: timeZonesByCountry[country] ?? '',
    });
    const isCreated = await this.serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Dealer created successfully' }),
      showMessageAs: 'toast',
      showRefusalAs: 'alert',
      noResponseHint: 'Please check Dealer hierarchy to see whether the dealer was created.',
    });
    if (isCreated && !this.destroyRef.destroyed) await this.router.navigateByUrl('/dashboard');
  }
}

/** Parses the RTO zones, grouped by state. Returns `undefined` if the response has an unexpected format. */
function parseRtoZones(response: unknown) {
  if (typeof response !== 'object') return undefined;
  const zonesByState: Record<string, string[]> = {};
  for (const [state, zones] of Object.entries(response ?? {})) {
    const zoneNames = readChoices(zones ?? []);
    if (!zoneNames) return undefined;
    zonesByState[state] = zoneNames;
  }
  return zonesByState;
}
