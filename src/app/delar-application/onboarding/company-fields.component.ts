import { Component, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import type { CompanyForm } from './company-form';

/** The input fields for a company, shared by the "Company creation" page and the popup on the "Companies" page. */
@Component({
  selector: 'app-company-fields',
  imports: [ResourceStatusComponent, ChoiceFieldComponent, formParts],
  template: `
    @let form = companyForm();
    @let entries = form.record.entries;
    @if (form.isPhoneLogin) {
      <app-input label="First name" autocomplete="given-name" [formField]="entries.firstName" />
      @if (form.isNew()) {
        <app-input label="Last name" autocomplete="family-name" [formField]="entries.lastname" />
        <app-input label="Date" type="date" [formField]="entries.date" />
        <app-field label="Gender">
          <select [formField]="entries.gender">
            <option value="male">Male</option>
            <option value="female">Female</option>
          </select>
        </app-field>
      }
    } @else {
      <app-input label="Company name" [formField]="entries.companyName" />
      <app-input label="Login id" autocapitalize="none" autocomplete="off" [formField]="entries.loginId" />
      @if (form.isNew()) {
        <app-input label="Password" type="password" autocomplete="new-password" [formField]="entries.password" />
      }
    }
    <app-input label="Contact number" type="tel" autocomplete="tel-national" [formField]="entries.contactNo" />
    <app-input label="E-mail" type="email" autocomplete="email" [formField]="entries.email" />
    <app-input label="Address" autocomplete="street-address" [formField]="entries.address" />
    <app-input label="City" [formField]="entries.city" />
    <app-choice-field label="Country" [choices]="form.countries" [formField]="entries.country" />
    @if (form.countryCodes.failed() && !form.countries.failed()) {
      <app-resource-status [resource]="form.countryCodes" failureMessage="The countries could not be loaded." />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(240px, 100%), 1fr));
      align-items: start;
      gap: 16px;
    }
  `,
})
export class CompanyFieldsComponent {
  readonly companyForm = input.required<CompanyForm>();
}
