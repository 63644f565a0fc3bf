import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { AnswerComponent } from '@app/blocks/answer/answer.component';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { dayText } from '@app/services/dates';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerLists } from '../dealers/dealer-lists';

/** What is known of the device: its IMEI, or the company's vehicle that it is in. */
export interface RenewedDevice {
  imeiNo?: string;
  CompanyId?: string;
  Vin?: string;
}

/** Renews the subscription of one device. */
@Component({
  selector: 'app-renewal',
  imports: [AnswerComponent, formParts, IonButton, PopupComponent],
  template: `
    <app-popup size="small" heading="Subscription renewal">
      <form id="renewal" [formRoot]="renewal">
        <app-field label="IMEI No" [of]="renewal.imeiNo()">
          <input readonly placeholder="IMEI No" [value]="entry().imeiNo" />
        </app-field>
        <app-input label="Renewal date" type="date" [formField]="renewal.todayDate" />
      </form>
      @if (vehicles.failed()) {
        <app-answer [of]="vehicles" />
      }
      <ion-button foot type="submit" form="renewal" [disabled]="vehicles.loading() || renewal().submitting()">
        Submit
      </ion-button>
    </app-popup>
  `,
})
export class RenewalPage {
  private readonly answers = inject(Answers);
  private readonly lists = inject(DealerLists);
  private readonly popup = inject(Popup);

  readonly value = input<RenewedDevice>({});

  protected readonly vehicles = latest(() => this.getVehicles(), []);
  private readonly imeiNo = computed(() => {
    const { imeiNo, Vin } = this.value();
    return imeiNo ?? this.vehicles.value().find(({ vin }) => vin === Vin)?.imei ?? '';
  });

  protected readonly entry = linkedSignal<string, { imeiNo: string; todayDate: string }>({
    source: this.imeiNo,
    computation: (imeiNo, before) => ({ imeiNo, todayDate: before?.value.todayDate ?? dayText() }),
  });

  protected readonly renewal = form(
    this.entry,
    entry => {
      required(entry.imeiNo, {
        message: () =>
          this.vehicles.failed()
            ? 'The device of this vehicle could not be loaded'
            : 'The device of this vehicle could not be found',
      });
      required(entry.todayDate);
    },
    { submission: { action: () => this.renew() } },
  );

  /** Some lists name the vehicle only. */
  private getVehicles() {
    const { imeiNo, CompanyId } = this.value();
    return imeiNo || !CompanyId ? undefined : this.lists.vehiclesOf(CompanyId);
  }

  private async renew() {
    const isRenewed = await this.answers.tell(post(openPaths.subscriptionRenewal, this.entry()), {
      accepted: 'Subscription renewed successfully',
      by: 'toast',
    });
    if (isRenewed) await this.popup.close();
  }
}
