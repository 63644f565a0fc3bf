import { Component, computed, inject, input } from '@angular/core';
import { ServerActions } from '@app/blocks/server-actions';
import { RecordFormComponent } from '@app/blocks/record-form/record-form.component';
import { Dialogs } from '@app/services/dialogs';
import { post } from '@app/services/server/request';
import { ListedCompany } from '../../shared/dealers/dealer-lists';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { CompanyFieldsComponent } from '../company-fields.component';
import { createCompanyForm } from '../company-form';
import type { buildCompanyRecords } from '../../shared/companies/company-records';

/** Popup for creating or editing a customer. */
@Component({
  selector: 'app-create-company',
  imports: [CompanyFieldsComponent, RecordFormComponent],
  template: `
    <app-record-form
      popup
      noun="company"
      [subject]="editedCompany()?.companyName"
      [submitLabel]="submitLabel()"
      [record]="companyForm.record"
    >
      <app-company-fields [companyForm]="companyForm" />
    </app-record-form>
  `,
})
export class CreateCompanyComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly companyCreation = inject(CompanyCreation);
  private readonly dialogs = inject(Dialogs);

  readonly value = input<ListedCompany>();
  protected readonly editedCompany = this.value;
  /** Whether the form creates a company or edits an existing one. */
  readonly value2 = input<'add' | 'edit'>('add');
  private readonly mode = this.value2;

  protected readonly companyForm = createCompanyForm(
    records => (this.mode() === 'edit' ? this.updateCompany(records) : this.createCompany(records)),
    this.editedCompany,
  );

  protected readonly submitLabel = computed(() => {
    if (this.mode() === 'edit') return 'Save';
    return this.companyForm.record.entries().submitting() ? 'Creating …' : 'Create company';
  });

  private async createCompany(records: ReturnType<typeof buildCompanyRecords>) {
    const isCreated = await this.companyCreation.createWithUniqueContactNumber(records);
    if (isCreated) void this.dialogs.showAlert('Successfully Presisted', 'success');
    return isCreated;
  }

  private updateCompany({ query, company }: ReturnType<typeof buildCompanyRecords>) {
    return this.serverActions.submit(post('/user/provider/editcompany', company, query), {
      successResponse: { 'updated successfully': 'Updated Successfully' },
      skipRetryConfirmation: true,
    });
  }
}
