import { Component, inject, input } from '@angular/core';
import { required } from '@angular/forms/signals';
import { knownResponses } from '@app/blocks/server-actions';
import { Editable, ifExisting, recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { toDateFieldValue } from '@app/services/dates';
import { withoutEmptyValues } from '@app/services/missing-values';
import { serverResource, isKnownToBeEmpty } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { post, put } from '@app/services/server/request';
import { looksLikeError } from '@app/services/server/response-meaning';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { today } from '@app/services/today';
import { Operator, operatorDeletion } from './operator';
import { OperatorConfig } from './operator-config';

const operatorExistsText = 'Operator Mobile No Already Exists';

/** When we add an operator, a response of up to this many characters, such as "{}", means that the server refused. */
const maxRefusalLength = 2;

/** Form for adding, editing or deleting an operator. */
@Component({
  selector: 'app-operatorform',
  imports: [recordParts],
  template: `
    @let entries = operator.entries;
    <app-record-form popup noun="operator" [subject]="operator.editedRecord()?.name" [record]="operator">
      <app-input label="Operator name" [formField]="entries.name" />
      <app-input label="Contact number" type="tel" [formField]="entries.contact" />
      <app-input label="Address" [formField]="entries.address" />
      <app-input label="City" [formField]="entries.city" />
      <app-choice-field label="Country" placeholder="Country" [choices]="countries" [formField]="entries.country" />
      <app-input label="E-mail" type="email" [formField]="entries.email" />
      <app-input label="Licence number" [formField]="entries.licence" />
      <app-field label="Licence expiry">
        <input type="date" [min]="today()" [formField]="entries.licenceExpiry" />
      </app-field>
      <app-input label="Emergency contact" type="tel" [formField]="entries.emergencyContact" />
    </app-record-form>
  `,
})
export class OperatorformComponent {
  private readonly preferences = inject(Preferences);
  private readonly rights = inject(Rights);
  private readonly session = inject(Session);
  private readonly config = inject(OperatorConfig);

  /** The operator to edit, with `submit` set to "available". Otherwise, the form adds a new one. */
  readonly value = input<Editable<Operator>>();

  protected readonly countries = serverResource(() => this.preferences.loadChoices('countries'), []);
  protected readonly today = today;

  protected readonly operator = recordForm({
    editedRecord: () => ifExisting(this.value()),
    defaults: () => ({
      name: '',
      contact: '',
      address: '',
      city: '',
      country: '',
      email: '',
      licence: '',
      licenceExpiry: this.config.getDefaultLicenceExpiry(),
      emergencyContact: '',
    }),
    fromRecord: (operator: Operator) => ({
      contact: operator.telNo,
      city: operator.address2,
      country: operator.nationality,
      email: operator.eMailAddress,
      licence: operator.licenseNo,
      licenceExpiry: toDateFieldValue(operator.licenseExpiry),
      emergencyContact: operator.emergencyContactNo,
    }),
    optionalFields: ['country', 'email', 'emergencyContact'],
    allowMissingStoredValues: true,
    rules: ({ country }, isGap) =>
      required(country, { when: () => !isKnownToBeEmpty(this.countries) && !isGap('country') }),
    request: (formValue, edited) => {
      const { companyId, userId } = this.session.user();
      const record = withoutEmptyValues({
        operatorStatus: true,
        compnyID: companyId,
        branchID: companyId,
        username: userId,
        optName: formValue.name,
        cntctNo: formValue.contact,
        addressLine1: formValue.address,
        addressLine2: formValue.city,
        country: formValue.country,
        emailId: formValue.email,
        emergencyContactNumber: formValue.emergencyContact,
        licenceNumber: formValue.licence,
        licenceExpiry: formValue.licenceExpiry,
      });
      if (!edited) return put('/operator/addOperatorInfo', { ...record, optId: false, operatorId: '' });
      const previousContact = String(edited.telNo ?? '');
      return post('/operator/updateOperatorInfo', {
        ...record,
        optId: true,
        operatorId: edited.operatorID,
        faxNo: this.config.sendsPreviousContact && previousContact ? previousContact : undefined,
      });
    },
    successResponse: {
      isSuccess: (response, text) => {
        if (looksLikeError(response) || text === operatorExistsText) return false;
        return (text || JSON.stringify(response)).length > maxRefusalLength;
      },
      message: 'Operator added succesfully',
    },
    showMessageAs: 'toast',
    showRefusalAs: 'alert',
    optionsWhenEditing: {
      successResponse: knownResponses({
        success: 'Updated Successfully',
        refusal: operatorExistsText,
        message: 'Updated succesfully',
      }),
      refusalMessages: { [operatorExistsText]: operatorExistsText, else: 'Operator is already associated' },
      showRefusalAs: text => (text === operatorExistsText ? 'alert' : 'toast'),
    },
    removal: {
      when: () => this.rights.can('Delete'),
      confirmation: { header: 'Delete', message: 'Are you sure you want to delete!' },
      deletion: operatorDeletion,
    },
  });
}
