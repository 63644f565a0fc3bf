import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { Answers } from '@app/blocks/answers';
import { formParts } from '@app/blocks/form/form-parts';
import { PopupComponent } from '@app/blocks/popup/popup.component';
import { Popup } from '@app/blocks/popup/popup';
import { openPaths } from '@app/services/server/open-paths';
import { post } from '@app/services/server/request';
import { IccidDetail } from '../stock';

const fields = {
  Slot: { key: 'SlotNumber', type: 'text' },
  'Esim Provider': { key: 'EsimProvider', type: 'text' },
  'Expiry Date': { key: 'ExpiryDate', type: 'date' },
  Comments: { key: 'Comments', type: 'text' },
} as const;

export type InventoryField = keyof typeof fields;

/** Edits one field of a device. */
@Component({
  selector: 'app-inventory-popup',
  imports: [formParts, IonButton, PopupComponent],
  template: `
    <app-popup size="small" [heading]="'Device ' + value().imeino">
      <form id="inventory" [formRoot]="change">
        <app-input [label]="mode()" [type]="field().type" [formField]="change.entry" />
      </form>
      <ion-button foot type="submit" form="inventory" [disabled]="!change().valid() || change().submitting()">
        Save
      </ion-button>
    </app-popup>
  `,
})
export class InventoryPopupComponent {
  private readonly answers = inject(Answers);
  private readonly popup = inject(Popup);

  readonly value = input.required<IccidDetail>();
  readonly mode = input.required<InventoryField>();

  protected readonly field = computed(() => fields[this.mode()]);
  private readonly draft = linkedSignal(() => ({ entry: this.value()[this.field().key] ?? '' }));

  protected readonly change = form(this.draft, draft => required(draft.entry), {
    submission: { action: () => this.save() },
  });

  private async save() {
    const { imeino, companyid } = this.value();
    const changed = { imeino, companyid, [this.field().key]: this.draft().entry };
    const isSaved = await this.answers.tell(post(openPaths.iccidEdit, changed), {
      accepted: { updated: 'Updated Successfully' },
      by: 'toast',
    });
    if (isSaved) await this.popup.close();
  }
}
