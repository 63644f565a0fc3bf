import { Component, inject, input } from '@angular/core';
import { readonly, required } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { post } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { getCompanyIds } from '../../school';
import { Parent } from '../parent';

/** Form to add or edit a parent. */
@Component({
  selector: 'app-parent-additional',
  imports: [recordParts],
  template: `
    @let entries = parentForm.entries;
    <app-record-form popup noun="parent" [record]="parentForm">
      <app-input label="Contact number" type="tel" [formField]="entries.contactNo" />
      <app-input label="First name" [formField]="entries.parentFsName" />
      <app-input label="Last name" [formField]="entries.parentLsName" />
      <app-input label="E-mail" type="email" [formField]="entries.fax" />
      <app-input label="Address" [formField]="entries.address" />
      <app-input label="City" [formField]="entries.city" />
      <app-input label="State" [formField]="entries.state" />
      <app-input label="PIN code" inputmode="numeric" [formField]="entries.pin" />
    </app-record-form>
  `,
})
export class ParentAdditionalComponent {
  private readonly user = inject(Session).user();

  /** The parent to edit, or `undefined` when adding one. */
  readonly value = input<Parent>();

  protected readonly parentForm = recordForm({
    editedRecord: this.value,
    defaults: () => ({
      contactNo: '',
      parentFsName: '',
      parentLsName: '',
      fax: '',
      address: '',
      city: '',
      state: '',
      pin: '',
    }),
    // Parents imported from a spreadsheet may only have a name and a phone number.
    allowMissingStoredValues: true,
    optionalFields: ['fax', 'city', 'state', 'pin'],
    rules: ({ city, state, pin }) => {
      const isExistingParent = () => !!this.value();
      required(pin, { when: () => !isExistingParent() });
      // The server only accepts these fields for new parents.
      for (const field of [city, state, pin]) readonly(field, isExistingParent);
    },
    request: (entries, editedParent) =>
      editedParent
        ? post('/parent/updateparent', {
            emailAddress: String(editedParent.emailAddress),
            companyId: this.user.companyId,
            firstName: entries.parentFsName,
            lastName: entries.parentLsName,
            addressLine1: entries.address,
            fax: entries.fax,
            contactNo: entries.contactNo,
            branchId: this.user.companyId,
          })
        : post('/parent/addparent', {
            parentContactNo: entries.contactNo,
            parentFname: entries.parentFsName,
            parentLname: entries.parentLsName,
            mode: 'New',
            parentEmail: entries.fax,
            parentAddress: entries.address,
            parentCity: entries.city,
            parentState: entries.state,
            pinCode: entries.pin,
            parentAddressId: '',
            role: 'parent',
            ...getCompanyIds(this.user),
            userImage: '',
            oldEmailAddress: '',
          }),
    successResponse: {
      'Added Successfully': 'Parent Details Added Successfully',
      'Updated Successfully': 'Parent Details Updated Successfully',
    },
  });
}
