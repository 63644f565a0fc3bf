import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ServerActions, anySuccess } from '@app/blocks/server-actions';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Questions } from '@app/blocks/questions';
import { serverResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';

const emptyEntries = { serialno: '', dealer: '' };

/** Moves a box of devices to another dealer. */
@Component({
  selector: 'app-box-dealer-change',
  imports: [ChoiceFieldComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Box dealer change">
      <form class="panel" [formRoot]="dealerChangeForm">
        <app-field-group heading="Box">
          <app-input label="Box serial number" [formField]="dealerChangeForm.serialno" />
          <app-choice-field label="New dealer" [choices]="dealers" [formField]="dealerChangeForm.dealer" />
        </app-field-group>
        <footer>
          <ion-button type="submit">Change</ion-button>
        </footer>
      </form>
    </app-page>
  `,
})
export class BoxDealerChangePage {
  private readonly serverActions = inject(ServerActions);
  private readonly lists = inject(DealerLists);
  private readonly questions = inject(Questions);
  private readonly userId = inject(DealerSession).dealer.userId;

  protected readonly dealers = serverResource(() => this.lists.loadEsimDealers(), []);
  private readonly entries = signal(emptyEntries);
  protected readonly dealerChangeForm = form(
    this.entries,
    ({ serialno, dealer }) => {
      required(serialno);
      required(dealer);
    },
    { submission: { action: () => this.changeDealer() } },
  );

  private async changeDealer() {
    const { serialno, dealer } = this.entries();
    const message = `Are you sure you want to give box ${serialno} to ${dealer}?`;
    if (!(await this.questions.ask({ header: ' Confirm', message }))) return;
    const request = post(serverPaths.boxDealerChange, { serialno, dealer, changedby: this.userId });
    const isChanged = await this.serverActions.submit(request, {
      successResponse: anySuccess({ message: 'Box Dealer Changed Successfully' }),
      isIdempotent: true,
    });
    if (isChanged) this.dealerChangeForm().reset(emptyEntries);
  }
}
