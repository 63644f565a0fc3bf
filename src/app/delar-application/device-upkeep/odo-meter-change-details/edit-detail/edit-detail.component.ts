import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, pattern, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { Popup } from '@app/blocks/popup/popup';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { DealerSession } from '@app/services/session/dealer-session';

/** What a vehicle's odometer shows, and who last corrected it. Both readings are in kilometres. */
export interface OdometerDetail {
  imeino: string;
  plateno: string;
  odometer: number;
  formerodometer: number | string;
  changeddate: string;
  changedby: string;
}

/** Corrects what a vehicle's odometer shows. */
@Component({
  selector: 'app-edit-detail',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup size="small" [heading]="'Odometer ' + (value().plateno ?? '')">
      <form id="odometer" [formRoot]="reading">
        <app-input label="Odometer (km)" inputmode="numeric" [formField]="reading.odometer" />
      </form>
      <ion-button
        foot
        type="submit"
        form="odometer"
        [disabled]="!value().imeino || !reading().valid() || reading().submitting()"
      >
        Save
      </ion-button>
    </app-popup>
  `,
})
export class EditDetailComponent {
  private readonly answers = inject(Answers);
  private readonly changedby = inject(DealerSession).dealer.userId;
  readonly popup = inject<Popup<'saved'>>(Popup);

  /** Without one there is nothing to correct. */
  readonly value = input.required<Partial<OdometerDetail>>();

  protected readonly reading = form(
    linkedSignal(() => ({ odometer: String(this.value().odometer ?? '') })),
    ({ odometer }) => {
      required(odometer);
      pattern(odometer, /^\d{1,7}$/, { message: 'Whole kilometres' });
    },
    { submission: { action: () => this.save() } },
  );

  private async save() {
    const change = {
      imeino: this.value().imeino,
      odometer: this.reading.odometer().value(),
      changedby: this.changedby,
    };
    const isSaved = await this.answers.tell(post(openPaths.odometerChange, change), {
      accepted: 'Odometer Changed Successfully',
    });
    if (isSaved) await this.popup.close('saved');
  }
}
