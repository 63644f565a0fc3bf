import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { toIsoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { onNewDay } from '@app/services/today';

const createDefaultEntries = () => ({ companyid: '', plateno: '', startdate: toIsoDate() });

/** Asks the server to add missing days to a vehicle's summary report. */
@Component({
  selector: 'app-missing-summary-report',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Missing summary report">
      <form class="panel" [formRoot]="missingDaysForm">
        <app-field-group heading="Vehicle">
          <app-input label="Company id" autocapitalize="none" [formField]="missingDaysForm.companyid" />
          <app-input label="Plate number" autocapitalize="characters" [formField]="missingDaysForm.plateno" />
          <app-input label="Missing from" type="date" [formField]="missingDaysForm.startdate" />
        </app-field-group>
        <footer>
          <ion-button type="submit">Update</ion-button>
        </footer>
      </form>
    </app-page>
  `,
})
export class MissingSummaryReportPage {
  private readonly serverActions = inject(ServerActions);

  private readonly entries = signal(createDefaultEntries());
  protected readonly missingDaysForm = form(
    this.entries,
    ({ companyid, plateno, startdate }) => {
      required(companyid);
      required(plateno);
      required(startdate);
    },
    { submission: { action: () => this.requestMissingDays() } },
  );

  constructor() {
    onNewDay(() => {
      const hasUserEntries = this.missingDaysForm().dirty();
      if (!hasUserEntries) this.entries.set(createDefaultEntries());
    });
  }

  private async requestMissingDays() {
    const { companyid, plateno, startdate } = this.entries();
    const request = post('/global/MissingSummaryReport', { companyid, plateNo: plateno, startdate });
    const isUpdated = await this.serverActions.submit(request, {
      successResponse: 'Record Updated Successfully',
      loader: false,
      isIdempotent: true,
    });
    if (isUpdated) this.missingDaysForm().reset(createDefaultEntries());
  }
}
