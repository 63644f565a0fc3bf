import { Component, computed, inject, input } from '@angular/core';
import { anySuccess } from '@app/blocks/server-actions';
import { Popup } from '@app/blocks/popup/popup';
import { recordForm } from '@app/blocks/record-form/record-form';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { serverPaths } from '@app/services/server/server-paths';
import { post } from '@app/services/server/request';
import { IccidDetail } from '../stock';

/** Editable fields, keyed by their label on the screen. `key` is the server's name for the field. */
const fields = {
  Slot: { key: 'SlotNumber', type: 'text' },
  'Esim Provider': { key: 'EsimProvider', type: 'text' },
  'Expiry Date': { key: 'ExpiryDate', type: 'date' },
  Comments: { key: 'Comments', type: 'text' },
} as const;

export type InventoryField = keyof typeof fields;

/** Edits one field of a device in the inventory. */
@Component({
  selector: 'app-inventory-popup',
  imports: [recordParts],
  template: `
    <app-record-form popup size="small" heading="Device" [subject]="device().imeino" [record]="fieldForm">
      <app-input [label]="fieldLabel()" [type]="field().type" [formField]="fieldForm.entries.fieldValue" />
    </app-record-form>
  `,
})
export class InventoryPopupComponent {
  private readonly popup = inject<Popup>(Popup);

  readonly value = input.required<IccidDetail>();
  protected readonly device = this.value;
  readonly mode = input.required<InventoryField>();
  protected readonly fieldLabel = this.mode;

  protected readonly field = computed(() => fields[this.fieldLabel()]);
  private readonly storedValue = computed(() => this.device()[this.field().key] ?? '');

  protected readonly fieldForm = recordForm({
    // Don't use `editedRecord` here. It skips the confirmation prompt before a retry, so a comment could be added
    // twice.
    prefillFrom: this.device,
    defaults: () => ({ fieldValue: '' }),
    fromRecord: () => ({ fieldValue: this.storedValue() }),
    // Close without saving if nothing has changed, because the server would add the same comment again.
    beforeSaving: async ({ fieldValue }) => {
      const hasChanged = fieldValue !== String(this.storedValue());
      if (!hasChanged) await this.popup.close();
      return hasChanged;
    },
    request: ({ fieldValue }) => {
      const { imeino, companyid } = this.device();
      return post(serverPaths.iccidEdit, { imeino, companyid, [this.field().key]: fieldValue });
    },
    successResponse: anySuccess({ message: 'Updated Successfully' }),
    noResponseHint: () => `Please open “${this.fieldLabel()}” again to see whether it was saved.`,
    showMessageAs: 'toast',
  });
}
