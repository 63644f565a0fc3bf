import { Component, input } from '@angular/core';
import { recordParts } from '@app/blocks/record-form/record-parts';
import { SheetRowsComponent } from '@app/blocks/sheet/sheet-rows.component';
import { SimSetForm } from './sim-sets';

/** Form for importing a purchase order's SIM cards from a spreadsheet. */
@Component({
  selector: 'app-sim-set-form',
  imports: [recordParts, SheetRowsComponent],
  template: `
    @let form = simSetForm();
    @let entries = form.purchaseForm.entries;
    <app-record-form noun="SIM cards" [record]="form.purchaseForm">
      <app-choice-field label="Purchase order" [choices]="form.purchaseOrders" [formField]="entries.orderno" />
      <app-input label="Order quantity" inputmode="numeric" [formField]="entries.orderquantity" />
      <app-sheet-rows [upload]="form.sheet" />
    </app-record-form>
  `,
  styles: ':host { display: contents }',
})
export class SimSetFormComponent {
  readonly simSetForm = input.required<SimSetForm>();
}
