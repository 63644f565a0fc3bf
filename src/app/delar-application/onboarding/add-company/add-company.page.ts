import { Location } from '@angular/common';
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Dialogs } from '@app/services/dialogs';
import { get } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { CompanyCreation } from '../../shared/companies/company-creation';
import { CompanyFieldsComponent } from '../company-fields.component';
import { createCompanyForm } from '../company-form';
import type { buildCompanyRecords } from '../../shared/companies/company-records';

/**
 * Page where dealers create a company for a customer, and where new users sign up by phone. The contact number must not
 * belong to another company.
 */
@Component({
  selector: 'app-add-company',
  imports: [CompanyFieldsComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Company creation">
      <form class="panel" [formRoot]="companyForm.record.entries">
        <app-company-fields class="panel" [companyForm]="companyForm" />
        <footer>
          <ion-button type="submit">
            {{ companyForm.record.entries().submitting() ? 'Creating …' : isDealer ? 'Create company' : 'Sign up' }}
          </ion-button>
        </footer>
      </form>
      @if (isDealer) {
        <form class="panel" ignoreUnsaved [formRoot]="checkno">
          <app-input label="Does a company have this number?" type="tel" [formField]="checkno.phoneno">
            <ion-button class="tool" fill="outline" type="submit">Check</ion-button>
          </app-input>
        </form>
      }
    </app-page>
  `,
  styles: `
    app-input {
      max-width: 360px;
    }
  `,
})
export class AddCompanyPage {
  private readonly serverActions = inject(ServerActions);
  private readonly companyCreation = inject(CompanyCreation);
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly location = inject(Location);

  protected readonly isDealer = inject(Session).visitor() === 'dealer';

  protected readonly companyForm = createCompanyForm(records => this.createCompany(records));

  private readonly checkedNumber = signal({ phoneno: '' });
  protected readonly checkno = form(this.checkedNumber, ({ phoneno }) => required(phoneno), {
    // Run `checkNumber` even if the field is invalid, because it has its own message for incomplete numbers.
    submission: { onInvalid: () => this.checkNumber(), action: () => this.checkNumber() },
  });

  private async createCompany(records: ReturnType<typeof buildCompanyRecords>) {
    if (!(await this.companyCreation.createWithUniqueContactNumber(records))) return false;
    if (!this.destroyRef.destroyed) this.location.back();
    void this.dialogs.presentToast('Successfully Presisted', 'success');
    return true;
  }

  /** Asks the server whether a company already has this number, and shows the response to the user. */
  private async checkNumber() {
    const contactNo = this.checkedNumber().phoneno;
    if (contactNo.length !== 10) return this.dialogs.showAlert('Enter the 10 Digit Contact Number', 'error');
    const { text } = await this.serverActions.send(get('/global/validate/contact', { contactNo }), {
      successResponse: { isSuccess: () => true },
      loader: false,
      isIdempotent: true,
    });
    const hasResponse = text !== undefined;
    if (hasResponse) this.checkedNumber.set({ phoneno: '' });
  }
}
