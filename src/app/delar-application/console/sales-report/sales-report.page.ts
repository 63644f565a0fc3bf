import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { dayText } from '@app/services/dates';
import { DealerSession } from '@app/services/session/dealer-session';
import { web } from '@app/services/server/web';
import { Installation } from './installation';
import { SalesCardComponent } from './sales-card.component';

/** The devices that were installed at the dealer's customers in a range of days. */
@Component({
  selector: 'app-sales-report',
  imports: [formParts, IonButton, IonInput, PageComponent, SalesCardComponent],
  template: `
    <app-page back heading="Sales report" (left)="closeModal()">
      <form [formRoot]="subscription">
        <ion-input label="From" type="date" [formField]="subscription.fromDate" />
        <ion-input label="To" type="date" [formField]="subscription.toDate" />
        <ion-button type="submit" [disabled]="subscription().submitting()">Show</ion-button>
      </form>
      @if (reportData(); as report) {
        <app-sales-card [reportData]="report" />
      }
    </app-page>
  `,
  styles: `
    form {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      gap: 8px;
      margin-bottom: 8px;
    }

    ion-input {
      flex: 1 1 132px;
      max-width: 160px;
    }

    ion-button {
      min-height: 40px;
    }
  `,
})
export class SalesReportPage {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly common = inject(CommonService);
  private readonly dealer = inject(DealerSession).dealer;
  private readonly router = inject(Router);

  private readonly range = signal(currentMonth());

  protected readonly subscription = form(
    this.range,
    range => {
      required(range.fromDate);
      required(range.toDate);
    },
    { submission: { action: () => this.submit() } },
  );

  protected readonly reportData = signal<Installation[] | undefined>(undefined);

  /** Without an answer, or with an empty one, the report before stays. */
  private async submit() {
    const report = await this.answers.behindLoader(
      this.ajax.ajaxPostWithBody<Installation[]>(web('/device/installationreport'), {
        ...this.range(),
        suffix: this.dealer.companySuffix,
      }),
    );
    if (report?.length) this.reportData.set(report);
    else await this.common.presentToast(report ? 'Nodata found!' : 'The server did not answer. Please try again.');
  }

  protected closeModal() {
    void this.router.navigateByUrl('/dashboard');
  }
}

function currentMonth() {
  const today = new Date();
  const [year, month] = [today.getFullYear(), today.getMonth()];
  return { fromDate: dayText(new Date(year, month, 1)), toDate: dayText(new Date(year, month + 1, 0)) };
}
