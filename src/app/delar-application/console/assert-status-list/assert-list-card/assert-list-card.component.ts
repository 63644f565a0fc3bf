import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { firstValueFrom } from 'rxjs';
import { Answers, readReply } from '@app/blocks/answers';
import { CardComponent, Fact, isFilled } from '@app/blocks/card/card.component';
import { Questions } from '@app/blocks/questions';
import { AjaxService } from '@app/services/server/ajax.service';
import { CommonService } from '@app/services/common.service';
import { dayText } from '@app/services/dates';
import { DealerSession } from '@app/services/session/dealer-session';
import { web } from '@app/services/server/web';

export interface AssetDetail {
  imei: string;
  /** The customer that holds the device. */
  companyId: string;
  plateNo?: string;
  sim?: string;
  additionalSim?: string;
  warrantyExpiryDate?: string;
  lastReport?: string;
}

/** A tracking device of a dealer. Deleting it takes the passwords of the dealer and of the customer. */
@Component({
  selector: 'app-assert-list-card',
  imports: [CardComponent, IonIcon],
  template: `
    <app-card [heading]="title()" [facts]="facts()">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'Delete ' + cardDetail().imei"
        (click)="deleteVehicle()"
      >
        <ion-icon name="trash-outline" aria-hidden="true" />
      </button>
    </app-card>
  `,
  styleUrl: './assert-list-card.component.css',
})
export class AssertListCardComponent {
  private readonly ajax = inject(AjaxService);
  private readonly answers = inject(Answers);
  private readonly common = inject(CommonService);
  private readonly dealerSession = inject(DealerSession);
  private readonly questions = inject(Questions);
  private readonly router = inject(Router);

  readonly cardDetail = input.required<AssetDetail>();

  protected readonly title = computed(() => {
    const { plateNo, companyId } = this.cardDetail();
    return isFilled(plateNo) ? plateNo : isFilled(companyId) ? 'No plate' : 'In stock';
  });

  protected readonly facts = computed((): Fact[] => {
    const { imei, companyId, sim, additionalSim, warrantyExpiryDate, lastReport } = this.cardDetail();
    return [
      { name: 'IMEI', text: imei },
      { name: 'Company', text: companyId },
      { name: 'SIM', text: sim },
      { name: 'SIM 2', text: additionalSim },
      { name: 'Warranty', text: warrantyExpiryDate, isOver: warrantyExpiryDate! < dayText(new Date()) },
      { name: 'Last data', text: lastReport },
    ];
  });

  protected async deleteVehicle() {
    const { imei, companyId } = this.cardDetail();
    const typed = await this.questions.ask({
      header: 'Are you sure?',
      message: `You want to Delete ${imei}`,
      inputs: [
        { name: 'Password', type: 'password', placeholder: 'Enter dealer password' },
        { name: 'userPassword', type: 'password', placeholder: 'Enter user pasword' },
      ],
    });
    if (typed) await this.common.presentToast(await this.delete(imei, companyId, typed));
  }

  /** Tells what came of it. */
  private async delete(imei: string, companyId: string, typed: Record<string, string>) {
    if (!this.dealerSession.isPassword(typed['Password'])) return 'Please check dealer password';

    const query = { companyId, pass: typed['userPassword'] };
    const check = this.ajax.ajaxGetWithString(web('/global/validate/pass', query));
    if (!says('Available', await this.answers.behindLoader(check))) return 'Please check user password';

    const request = this.ajax.ajaxDeleteWithString(web('/global/delete/imei', { imeiNo: imei }));
    if (!says('success', await firstValueFrom(request))) return 'contact support team';

    this.dealerSession.forget(imei);
    void this.router.navigateByUrl('/dashboard');
    return 'Successfully deleted';
  }
}

function says(word: string, delivered: unknown) {
  const reply = readReply(delivered);
  return reply.answered && reply.text === word;
}
