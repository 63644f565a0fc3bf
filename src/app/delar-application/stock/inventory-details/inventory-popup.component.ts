import { Component, computed, input } from '@angular/core';
import { ownWords } from '@app/blocks/answers';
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
  readonly value = input.required<IccidDetail>();
  readonly mode = input.required<InventoryField>();

  protected readonly field = computed(() => fields[this.mode()]);

  protected readonly change = recordForm({
    proposed: this.value,
    fresh: () => ({ entry: '' }),
    taken: device => ({ entry: device[this.field().key] ?? '' }),
    request: ({ entry }) => {
      const { imeino, companyid } = this.value();
      return post(openPaths.iccidEdit, { imeino, companyid, [this.field().key]: entry });
    },
    accepted: ownWords('Updated Successfully'),
    by: 'toast',
  });
}
