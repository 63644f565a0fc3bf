import { Component, inject, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers, ownWords } from '@app/blocks/answers';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formParts } from '@app/blocks/form/form-parts';
import { PageComponent } from '@app/blocks/page/page.component';
import { Questions } from '@app/blocks/questions';
import { latest } from '@app/services/latest';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';
import { DealerLists } from '../../shared/dealers/dealer-lists';

const nothing = { serialno: '', dealer: '' };

/** Gives a box of devices to another dealer. */
@Component({
  selector: 'app-box-dealer-change',
  imports: [ChoiceFieldComponent, formParts, IonButton, PageComponent],
  template: `
    <app-page width="reading" heading="Box dealer change">
      <form class="panel" [formRoot]="change">
        <app-field-group heading="Box">
          <app-input label="Box serial number" [formField]="change.serialno" />
          <app-choice-field label="New dealer" [choices]="dealers" [formField]="change.dealer" />
        </app-field-group>
        <footer>
          <ion-button type="submit">Change</ion-button>
        </footer>
      </form>
    </app-page>
  `,
})
export class BoxDealerChangePage {
  private readonly answers = inject(Answers);
  private readonly lists = inject(DealerLists);
  private readonly questions = inject(Questions);
  private readonly changedby = inject(DealerSession).dealer.userId;

  protected readonly dealers = latest(() => this.lists.esimDealers(), []);
  private readonly draft = signal(nothing);
  protected readonly change = form(
    this.draft,
    ({ serialno, dealer }) => {
      required(serialno);
      required(dealer);
    },
    { submission: { action: () => this.send() } },
  );

  private async send() {
    const { serialno, dealer } = this.draft();
    const message = `Are you sure you want to give box ${serialno} to ${dealer}?`;
    if (!(await this.questions.ask({ header: ' Confirm', message }))) return;
    const request = post(openPaths.boxDealerChange, { serialno, dealer, changedby: this.changedby });
    if (await this.answers.tell(request, { accepted: ownWords('Box Dealer Changed Successfully'), harmless: true }))
      this.change().reset(nothing);
  }
}
