import { Component, computed, inject, input } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { noMessage, ServerActions } from '@app/blocks/server-actions';
import { CardComponent, CardDetail } from '@app/blocks/card/card.component';
import { Questions } from '@app/blocks/questions';
import { textOrEmpty } from '@app/services/missing-values';
import { DealerSession } from '@app/services/session/dealer-session';
import { get } from '@app/services/server/request';
import { isPast } from '@app/services/today';
import { createDeviceDeletion } from '../../../shared/vehicles/deleting-devices';

export interface AssetDetail {
  imei: string;
  /** ID of the customer's company, or "---" if the device is in stock. */
  companyId: string;
  plateNo?: string;
  sim?: string;
  additionalSim?: string;
  warrantyExpiryDate?: string;
  lastReport?: string;
}

/**
 * Card for one of the dealer's devices. To delete the device, the dealer has to enter both their own password and the
 * customer's.
 */
@Component({
  selector: 'app-assert-list-card',
  imports: [CardComponent, IonIcon, RouterLink],
  template: `
    <app-card [heading]="heading()" [details]="details()">
      <a routerLink="/tabs-login/imei-full-details" [queryParams]="{ imeiNo: cardDetail().imei }">Details</a>
      @if (hasCustomer()) {
        <button
          type="button"
          class="icon-button"
          attr.aria-label="Delete {{ cardDetail().imei }}"
          (click)="deleteVehicle()"
        >
          <ion-icon name="trash-outline" aria-hidden="true" />
        </button>
      }
    </app-card>
  `,
  styleUrl: './assert-list-card.component.css',
})
export class AssertListCardComponent {
  private readonly serverActions = inject(ServerActions);
  private readonly dealerSession = inject(DealerSession);
  private readonly deleteDevice = createDeviceDeletion();
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);

  readonly cardDetail = input.required<AssetDetail>();

  /** Devices without a customer can't be deleted here, because deleting requires the customer's password. */
  protected readonly hasCustomer = computed(() => !!textOrEmpty(this.cardDetail().companyId));
  protected readonly heading = computed(() => {
    const headingWithoutPlate = this.hasCustomer() ? 'No plate' : 'In stock';
    return textOrEmpty(this.cardDetail().plateNo) || headingWithoutPlate;
  });

  protected readonly details = computed((): CardDetail[] => {
    const { imei, companyId, sim, additionalSim, warrantyExpiryDate, lastReport } = this.cardDetail();
    return [
      { label: 'IMEI', text: imei },
      { label: 'Company', text: companyId },
      { label: 'SIM', text: sim },
      { label: 'SIM 2', text: additionalSim },
      { label: 'Warranty', text: warrantyExpiryDate, isOverdue: isPast(warrantyExpiryDate) },
      { label: 'Last data', text: lastReport, showIfEmpty: this.hasCustomer() },
    ];
  });

  protected async deleteVehicle() {
    const { imei, companyId } = this.cardDetail();
    const answers = await this.questions.ask({
      header: 'Are you sure?',
      message: `You want to Delete ${imei}`,
      isDestructive: true,
      password: {
        placeholder: 'Enter dealer password',
        isCorrect: password => this.dealerSession.isPassword(password),
        wrongPasswordMessage: 'Please check dealer password',
      },
      inputs: [{ name: 'userPassword', type: 'password', placeholder: 'Enter user pasword' }],
    });
    if (!answers) return;
    const { userPassword: customerPassword } = answers;
    const isCustomerPassword = await this.checkCustomerPassword(companyId, customerPassword);
    if (!isCustomerPassword) return;
    if (await this.deleteDevice(imei)) void this.router.navigateByUrl('/dashboard');
  }

  /** Checks the customer's password with the server. If the check fails, the user sees a message. */
  private checkCustomerPassword(companyId: string, password: string) {
    return this.serverActions.submit(get('/global/validate/pass', { companyId, pass: password }), {
      successResponse: { Available: noMessage },
      refusalMessages: 'Please check user password',
      showMessageAs: 'toast',
      isIdempotent: true,
    });
  }
}
