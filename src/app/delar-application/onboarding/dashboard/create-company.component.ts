import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { ListedCompany } from '../../shared/dealers/dealer-lists';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { CompanyFieldsComponent } from '../company-fields.component';
import { companyForm } from '../company-form';
import type { companyRecords } from '../../shared/companies/company-records';

/** Creates a customer, or edits one. */
@Component({
  selector: 'app-create-company',
  imports: [CompanyFieldsComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup [heading]="value2() === 'edit' ? 'Edit company' : 'New company'">
      <form id="company" [formRoot]="company.details"><app-company-fields [of]="company" /></form>
      <ion-button foot type="submit" form="company" [disabled]="company.details().submitting()">
        {{ value2() === 'edit' ? 'Save' : company.details().submitting() ? 'Creating …' : 'Create company' }}
      </ion-button>
    </app-popup>
  `,
})
export class CreateCompanyComponent {
  private readonly answers = inject(Answers);
  private readonly creation = inject(CompanyCreation);
  private readonly dialogs = inject(Dialogs);
  readonly popup = inject<Popup<'Successfully Presisted' | 'updated successfully'>>(Popup);

  /** The company to edit. */
  readonly value = input<ListedCompany>();
  readonly value2 = input<'add' | 'edit'>('add');

  protected readonly company = companyForm(
    records => (this.value2() === 'edit' ? this.edit(records) : this.create(records)),
    this.value,
  );

  private async create(records: ReturnType<typeof companyRecords>) {
    if (!(await this.creation.createReachable(records))) return;
    void this.dialogs.showConfirm('Successfully Presisted', 'success');
    await this.popup.close('Successfully Presisted');
  }

  private async edit({ query, company }: ReturnType<typeof companyRecords>) {
    const isEdited = await this.answers.tell(post('/user/provider/editcompany', company, query), {
      accepted: { 'updated successfully': 'Updated Successfully' },
    });
    if (isEdited) await this.popup.close('updated successfully');
  }
}
