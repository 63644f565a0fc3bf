import { Component, computed, inject, input } from '@angular/core';
import { ownWords } from '@app/blocks/answers';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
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
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" heading="Device" [about]="value().imeino" [record]="change">
      <app-input [label]="mode()" [type]="field().type" [formField]="change.entries.entry" />
    </app-record-form>
  `,
})
export class InventoryPopupComponent {
  private readonly popup = inject<Popup>(Popup);

  readonly value = input.required<IccidDetail>();
  readonly mode = input.required<InventoryField>();

  protected readonly field = computed(() => fields[this.mode()]);

  protected readonly change = recordForm({
    proposed: this.value,
    fresh: () => ({ entry: '' }),
    taken: device => ({ entry: device[this.field().key] ?? '' }),
    // The server adds each comment that it is sent, also one that it has.
    before: async ({ entry }) => {
      const isNew = entry !== String(this.value()[this.field().key]);
      if (!isNew) await this.popup.close();
      return isNew;
    },
    request: ({ entry }) => {
      const { imeino, companyid } = this.value();
      return post(openPaths.iccidEdit, { imeino, companyid, [this.field().key]: entry });
    },
    accepted: ownWords('Updated Successfully'),
    unsure: () => `Please open “${this.mode()}” again to see whether it was saved.`,
    by: 'toast',
  });
}
