import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions } from '@app/blocks/server-actions';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { isoDate } from '@app/services/dates';
import { post } from '@app/services/server/request';
import { onNewDay } from '@app/services/today';

const fresh = () => ({ companyid: '', plateno: '', startdate: isoDate() });

/** Makes the server add missing days to a vehicle's summary report. */
@Component({
  selector: 'app-missing-summary-report',
  imports: [formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Missing summary report">
      <form class="panel" [formRoot]="missing">
        <app-field-group heading="Vehicle">
          <app-input label="Company id" autocapitalize="none" [formField]="missing.companyid" />
          <app-input label="Plate number" autocapitalize="characters" [formField]="missing.plateno" />
          <app-input label="Missing from" type="date" [formField]="missing.startdate" />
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

  private readonly draft = signal(fresh());
  protected readonly missing = form(
    this.draft,
    ({ companyid, plateno, startdate }) => {
      required(companyid);
      required(plateno);
      required(startdate);
    },
    { submission: { action: () => this.send() } },
  );

  constructor() {
    onNewDay(() => this.missing().dirty() || this.draft.set(fresh()));
  }

  private async send() {
    const { companyid, plateno: plateNo, startdate } = this.draft();
    const isUpdated = await this.serverActions.submit(
      post('/global/MissingSummaryReport', { companyid, plateNo, startdate }),
      {
        successResponse: 'Record Updated Successfully',
        loader: false,
        safeToRepeat: true,
      },
    );
    if (isUpdated) this.missing().reset(fresh());
  }
}
