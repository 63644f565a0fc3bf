import { Component, computed, inject, linkedSignal, model, signal, viewChild } from '@angular/core';
import { form, FormField, FormValueControl } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formatAmount, Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { FieldComponent } from '@app/blocks/form/field.component';
import { isNumberText, toNumberText } from '@app/blocks/form/numbers';
import { guardUnsavedChanges } from '@app/blocks/unsaved-page-changes';
import { Dialogs } from '@app/services/dialogs';
import { listResource, mapResource } from '@app/services/server-resource';
import { phoneLayout } from '@app/services/phone/device';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { InventoryItem } from '../inventory-item';
import { calculateLineTotal, SparePartLine, calculateTotal } from '../job-card';

/** A spare part in the job card form. */
export interface FormLine {
  spareparts: string;
  rate: string;
  quantity: string;
  totalamount: string;
  /** When the user added the part or, for a stored part, opened the form. */
  changedAt: string;
  /** The part as stored on the server, or `undefined` if it hasn't been saved yet. */
  storedLine?: SparePartLine;
}

const emptyDraft = { part: '', rate: '', quantity: '' };

/**
 * Form field for a job's spare parts. Fills in the rate if the inventory has a price for the part. The same part can be
 * added more than once.
 */
@Component({
  selector: 'app-spare-parts',
  imports: [ChoiceFieldComponent, DataGridComponent, FieldComponent, FormField, IonButton],
  template: `
    <div class="draft">
      <app-choice-field
        label="Spare part"
        [choices]="partLabels"
        [formField]="partField"
        (valueChange)="selectPart($event ?? '')"
      />
      @for (field of amountFields; track field.name) {
        <app-field [label]="field.label" [required]="true">
          <input
            #amount
            inputmode="decimal"
            [value]="draft()[field.name]"
            (input)="setAmount(field.name, amount.value.trim())"
            (keydown.enter)="addLine()"
          />
        </app-field>
      }
      <ion-button fill="outline" (click)="addLine()">Add</ion-button>
    </div>
    @if (value().length) {
      <app-data-grid [rows]="value()" [columns]="columns" [totals]="totals()" filters="none" />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }

    .draft {
      display: flex;
      flex-wrap: wrap;
      align-items: start;
      gap: 8px;
    }

    /* Align the button with the fields, which have labels above them. */
    ion-button {
      margin-top: 20px;
    }

    app-choice-field {
      flex: 3 1 200px;
    }

    app-field {
      flex: 1 1 100px;
    }
  `,
})
export class SparePartsComponent implements FormValueControl<readonly FormLine[]> {
  private readonly dialogs = inject(Dialogs);
  private readonly session = inject(Session);

  /** The spare parts on the job card, without the one the user is still entering. */
  readonly value = model<readonly FormLine[]>([]);

  private readonly inventory = listResource<InventoryItem>(() =>
    get(serverUrl('fmsUrl', '/inventorymaster/getFmsInventory'), { companyid: this.session.user().companyId }),
  );
  private readonly itemsByLabel = computed(() => indexByLabel(this.inventory.value()));
  protected readonly partLabels = mapResource(this.inventory, () => [...this.itemsByLabel().keys()]);

  /** The part the user is still entering. It isn't in `value` until they add it. */
  protected readonly draft = signal(emptyDraft);
  protected readonly partField = form(this.draft).part;
  private readonly partChoice = viewChild.required<ChoiceFieldComponent<string, string>>(ChoiceFieldComponent);
  protected readonly amountFields = [
    { name: 'rate', label: 'Rate' },
    { name: 'quantity', label: 'Quantity' },
  ] as const;
  /** Whether the user typed the rate. Otherwise, it's empty or was filled in from the inventory. */
  private isRateTyped = false;
  /** Whether the user has started entering a part but not added it. Saving the card now would lose it. */
  readonly isTyping = linkedSignal(
    () => this.partField().invalid() || Object.values(this.draft()).some(text => text !== ''),
  );

  protected readonly columns: Column<FormLine>[] = [
    { field: 'spareparts', title: 'Spare parts' },
    { field: 'rate', title: 'Rate', kind: 'amount' },
    { field: 'quantity', title: 'Quantity', kind: 'number' },
    { field: 'totalamount', title: 'Total cost', kind: 'amount' },
    { button: 'Delete', title: 'Delete', onClick: line => this.deleteLine(line) },
  ];
  protected readonly totals = computed(() => {
    const totalamount = String(calculateTotal(this.value()));
    // On phones, the other columns may be scrolled out of view, so include the total in the first one.
    const label = phoneLayout.matches ? `Total ${formatAmount(totalamount)}` : 'Total';
    return { spareparts: label, totalamount } as FormLine;
  });

  constructor() {
    guardUnsavedChanges({ hasUnsavedChanges: this.isTyping });
  }

  protected selectPart(part: string) {
    const price = toNumberText(this.itemsByLabel().get(part)?.actualamount);
    if (price) this.isRateTyped = false;
    // If the part has no price, keep a rate that the user typed, but not the price of the previously selected part.
    const rateWithoutPrice = this.isRateTyped ? this.draft().rate : '';
    this.draft.update(draft => ({ ...draft, part, rate: price || rateWithoutPrice }));
  }

  protected setAmount(name: 'rate' | 'quantity', amount: string) {
    if (name === 'rate') this.isRateTyped = amount !== '';
    this.draft.update(draft => ({ ...draft, [name]: amount }));
  }

  protected addLine() {
    // A typed text that isn't one of the parts leaves the previous one selected, or none.
    if (this.partField().invalid()) return;
    const rate = toNumberText(this.draft().rate);
    const quantity = toNumberText(this.draft().quantity);
    if (!isNumberText(rate) || !isNumberText(quantity)) {
      void this.dialogs.presentToast('Please Enter the Fields');
      return;
    }
    const line: FormLine = {
      spareparts: this.draft().part,
      rate,
      quantity,
      totalamount: String(calculateLineTotal({ rate, quantity })),
      changedAt: new Date().toISOString(),
    };
    this.value.update(lines => [...lines, line]);
    // On phones, a tap on "Add" selects the typed part and adds the line before the view updates. The form binding then
    // sees no change in `draft` and leaves the part in the field, so clear it here.
    this.partChoice().value.set('');
    this.draft.set(emptyDraft);
    this.isRateTyped = false;
  }

  private deleteLine(deletedLine: FormLine) {
    this.value.update(lines => lines.filter(line => line !== deletedLine));
  }
}

const getItemName = ({ description, itemno }: InventoryItem) => String(description || itemno || '');

/**
 * Maps the labels in the spare part dropdown to inventory items. If several items have the same name, their labels also
 * include the item number, if there is one.
 */
function indexByLabel(items: readonly InventoryItem[]) {
  const itemNames = new Set<string>();
  const duplicateNames = new Set<string>();
  for (const name of items.map(getItemName)) {
    if (itemNames.has(name)) duplicateNames.add(name);
    itemNames.add(name);
  }

  const itemsByLabel = new Map<string, InventoryItem>();
  for (const item of items) {
    const name = getItemName(item);
    const label = duplicateNames.has(name) && item.itemno ? `${name}, ${item.itemno}` : name;
    if (label && !itemsByLabel.has(label)) itemsByLabel.set(label, item);
  }
  return itemsByLabel;
}
