import { Component, input } from '@angular/core';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import type { CompanyForm } from './company-form';

/** The fields of a company, for the form of a page or a popup. */
@Component({
  selector: 'app-company-fields',
  imports: [ResourceStatusComponent, ChoiceFieldComponent, formParts],
  template: `
    @let form = companyForm();
    @let entry = form.record.entries;
    @if (form.byPhone) {
      <app-input label="First name" autocomplete="given-name" [formField]="entry.firstName" />
      @if (form.isNew()) {
        <app-input label="Last name" autocomplete="family-name" [formField]="entry.lastname" />
        <app-input label="Date" type="date" [formField]="entry.date" />
        <app-field label="Gender">
          <select [formField]="entry.gender">
            <option value="male">Male</option>
            <option value="female">Female</option>
          </select>
        </app-field>
      }
    } @else {
      <app-input label="Company name" [formField]="entry.companyName" />
      <app-input label="Login id" autocapitalize="none" autocomplete="off" [formField]="entry.loginId" />
      @if (form.isNew()) {
        <app-input label="Password" type="password" autocomplete="new-password" [formField]="entry.password" />
      }
    }
    <app-input label="Contact number" type="tel" autocomplete="tel-national" [formField]="entry.contactNo" />
    <app-input label="E-mail" type="email" autocomplete="email" [formField]="entry.email" />
    <app-input label="Address" autocomplete="street-address" [formField]="entry.address" />
    <app-input label="City" [formField]="entry.city" />
    <app-choice-field label="Country" [choices]="form.countries" [formField]="entry.country" />
    @if (form.codes.failed() && !form.countries.failed()) {
      <app-resource-status [resource]="form.codes" failureMessage="The countries could not be loaded." />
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
