import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Questions } from '@app/blocks/questions';
import { dayText } from '@app/services/dates';
import { Dialogs } from '@app/services/dialogs';
import { latest } from '@app/services/latest';
import { Preferences } from '@app/services/server/preferences';
import { post, put } from '@app/services/server/request';
import { Rights } from '@app/services/session/rights';
import { Session } from '@app/services/session/session';
import { Operator, OperatorDeletion } from './operator';

const exists = 'Operator Mobile No Already Exists';

/** Adds a driver to the company, or edits one. */
@Component({
  selector: 'app-operatorform',
  imports: [ChoiceFieldComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup [heading]="edited() ? 'Edit operator' : 'Add operator'">
      <form id="operator" [formRoot]="operator">
        <app-input label="Operator name" [formField]="operator.name" />
        <app-input label="Contact number" type="tel" [formField]="operator.contact" />
        <app-input label="Address" [formField]="operator.address" />
        <app-input label="City" [formField]="operator.city" />
        <app-choice-field
          label="Country"
          [placeholder]="edited()?.nationality || 'Country'"
          [choices]="countries"
          [formField]="operator.country"
        />
        <app-input label="E-mail" type="email" [formField]="operator.email" />
        <app-input label="Licence number" [formField]="operator.licence" />
        <app-field label="Licence expiry">
          <input type="date" [min]="today" [formField]="operator.licenceExpiry" />
        </app-field>
        <app-input label="Emergency contact" type="tel" [formField]="operator.emergencyContact" />
      </form>
      @if (edited() && rights.may('Delete')) {
        <ion-button foot fill="outline" color="danger" (click)="delete(edited()!)">Delete</ion-button>
      }
      <ion-button foot type="submit" form="operator" [disabled]="operator().submitting()">Save</ion-button>
    </app-popup>
  `,
  styles: `
    form {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(240px, 1fr));
      gap: 16px;
    }
  `,
})
export class OperatorformComponent {
  private readonly answers = inject(Answers);
  private readonly deletion = inject(OperatorDeletion);
  private readonly dialogs = inject(Dialogs);
  readonly popup = inject<Popup<'added' | 'updated' | 'deleted'>>(Popup);
  private readonly preferences = inject(Preferences);
  private readonly questions = inject(Questions);
  private readonly session = inject(Session);
  protected readonly rights = inject(Rights);

  /** The operator to edit carries the mark `submit`; without it the form adds one. */
  readonly value = input<Operator & { submit?: string }>();
  protected readonly edited = computed(() => (this.value()?.submit === 'available' ? this.value() : undefined));

  protected readonly countries = latest(() => this.preferences.words('countries'), []);
  protected readonly today = dayText();

  private readonly draft = linkedSignal(() => {
    const operator = this.edited();
    const text = (field: keyof Operator) => String(operator?.[field] ?? '');
    return {
      name: text('name'),
      contact: text('telNo'),
      address: text('address'),
      city: text('address2'),
      country: text('nationality'),
      email: text('eMailAddress'),
      licence: text('licenseNo'),
      licenceExpiry: text('licenseExpiry'),
      emergencyContact: text('emergencyContactNo'),
    };
  });

  protected readonly operator = form(
    this.draft,
    entry => {
      required(entry.name);
      required(entry.contact);
      required(entry.address);
      required(entry.city);
      required(entry.country);
      required(entry.licence);
      required(entry.licenceExpiry);
    },
    { submission: { action: () => (this.edited() ? this.update(this.edited()!) : this.add()) } },
  );

  private async add() {
    const request = put('/operator/addOperatorInfo', { ...this.entries(), optId: false, operatorId: '' });
    const isAdded = await this.answers.tell(request, {
      accepted: {
        // Any text but the shortest is a yes; what comes as a record explains a no.
        when: answer => typeof answer !== 'object' && answer !== exists && String(answer).length > 2,
        say: 'Operator added succesfully',
      },
      by: 'toast',
      refusedBy: 'alert',
    });
    if (isAdded) await this.popup.close('added');
  }

  /** The server knows the former contact number as the fax number. */
  private async update({ operatorID, telNo }: Operator) {
    const request = post('/operator/updateOperatorInfo', {
      ...this.entries(),
      optId: true,
      operatorId: operatorID,
      faxNo: String(telNo ?? '') || undefined,
    });
    const { accepted, text } = await this.answers.send(request, {
      accepted: { 'Updated Successfully': 'Updated succesfully' },
      refused: { [exists]: '', else: 'Operator is already associated' },
      by: 'toast',
    });
    if (accepted) await this.popup.close('updated');
    else if (text === exists) await this.dialogs.showConfirm(exists);
  }

  protected async delete(operator: Operator) {
    const isSure = await this.questions.ask({ header: 'Delete', message: 'Are you sure you want to delete!' });
    if (isSure && (await this.deletion.delete(operator)).isDeleted) await this.popup.close('deleted');
  }

  /** Empty ones stay away. */
  private entries() {
    const entry = this.draft();
    const corpId = this.session.text('corpId');
    return {
      operatorStatus: true,
      compnyID: corpId,
      branchID: corpId,
      username: this.session.text('userName'),
      optName: entry.name,
      cntctNo: entry.contact,
      addressLine1: entry.address,
      addressLine2: entry.city,
      country: entry.country,
      emailId: entry.email || undefined,
      emergencyContactNumber: entry.emergencyContact || undefined,
      licenceNumber: entry.licence,
      licenceExpiry: entry.licenceExpiry,
    };
  }
}
