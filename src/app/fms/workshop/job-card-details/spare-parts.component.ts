import { Component, computed, inject, linkedSignal, model, signal } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceFieldComponent } from '@app/blocks/choice-field/choice-field.component';
import { formatAmount, Column } from '@app/blocks/data-grid/column';
import { DataGridComponent } from '@app/blocks/data-grid/data-grid.component';
import { FieldComponent } from '@app/blocks/form/field.component';
import { isNumberText, toNumberText } from '@app/blocks/form/numbers';
import { Dialogs } from '@app/services/dialogs';
import { listResource, mapResource } from '@app/services/server-resource';
import { phoneLayout } from '@app/services/phone/device';
import { get, serverUrl } from '@app/services/server/request';
import { Session } from '@app/services/session/session';
import { InventoryItem } from '../inventory-item';
import { lineTotal, SparePartLine, totalOf } from '../job-card';

/** A spare part in the form of a job card. */
export interface Line {
  spareparts: string;
  rate: string;
  quantity: string;
  totalamount: string;
  /** When the part was added, or for stored parts, when the form was opened. */
  since: string;
  stored?: SparePartLine;
}

const nothing = { part: '', rate: '', quantity: '' };

/**
 * Field for the spare parts of a job. Suggests the price from the inventory. The same part can be added more than once.
 */
@Component({
  selector: 'app-spare-parts',
  imports: [ChoiceFieldComponent, DataGridComponent, FieldComponent, IonButton],
  template: `
    <div class="entry">
      <app-choice-field
        label="Spare part"
        [choices]="names"
        [value]="typed().part"
        (valueChange)="choose($event ?? '')"
      />
      @for (amount of amounts; track amount.name) {
        <app-field [label]="amount.label" [required]="true">
          <input
            #entry
            inputmode="decimal"
            [value]="typed()[amount.name]"
            (input)="enter(amount.name, entry.value.trim())"
            (keydown.enter)="add()"
          />
        </app-field>
      }
      <ion-button fill="outline" (click)="add()">Add</ion-button>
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

    .entry {
      display: flex;
      flex-wrap: wrap;
      align-items: end;
      gap: 8px;
    }

    app-choice-field {
      flex: 3 1 200px;
    }

    app-field {
      flex: 1 1 100px;
    }
  `,
})
export class SparePartsComponent implements FormValueControl<readonly Line[]> {
  private readonly dialogs = inject(Dialogs);
  private readonly session = inject(Session);

  readonly value = model<readonly Line[]>([]);

  private readonly stock = listResource<InventoryItem>(() => {
    const companyid = this.session.user().companyId;
    return get(serverUrl('fmsUrl', '/inventorymaster/getFmsInventory'), { companyid });
  });
  /** Inventory items by the name that the user selects. Items with the same name are distinguished by their numbers. */
  private readonly parts = computed(() => {
    const [names, shared] = [new Set<string>(), new Set<string>()];
    for (const name of this.stock.value().map(nameOf)) (names.has(name) ? shared : names).add(name);
    const parts = new Map<string, InventoryItem>();
    for (const item of this.stock.value()) {
      const name = [nameOf(item), shared.has(nameOf(item)) && item.itemno].filter(Boolean).join(', ');
      if (name && !parts.has(name)) parts.set(name, item);
    }
    return parts;
  });
  protected readonly names = mapResource(this.stock, () => [...this.parts().keys()]);

  protected readonly amounts = [
    { name: 'rate', label: 'Rate' },
    { name: 'quantity', label: 'Quantity' },
  ] as const;
  protected readonly typed = signal(nothing);
  private hasOwnRate = false;
  /** Whether the user has entered a part without adding it. It would be lost if the card were saved now. */
  readonly isTyping = linkedSignal(() => Object.values(this.typed()).some(Boolean));

  protected readonly columns: Column<Line>[] = [
    { field: 'spareparts', title: 'Spare parts' },
    { field: 'rate', title: 'Rate', kind: 'amount' },
    { field: 'quantity', title: 'Quantity', kind: 'number' },
    { field: 'totalamount', title: 'Total cost', kind: 'amount' },
    {
      button: 'Delete',
      title: 'Delete',
      onClick: line => this.value.update(lines => lines.filter(each => each !== line)),
    },
  ];
  protected readonly totals = computed(() => {
    const totalamount = String(totalOf(this.value()));
    // On phones, only the first column is always visible, so it contains the total too.
    return { spareparts: phoneLayout.matches ? `Total ${formatAmount(totalamount)}` : 'Total', totalamount } as Line;
  });

  protected enter(name: 'rate' | 'quantity', amount: string) {
    if (name === 'rate') this.hasOwnRate = !!amount;
    this.typed.update(typed => ({ ...typed, [name]: amount }));
  }

  protected choose(part: string) {
    const price = toNumberText(this.parts().get(part)?.actualamount);
    if (price) this.hasOwnRate = false;
    this.typed.update(({ rate, quantity }) => ({ part, rate: price || (this.hasOwnRate ? rate : ''), quantity }));
  }

  protected add() {
    const { part } = this.typed();
    const [rate, quantity] = this.amounts.map(({ name }) => toNumberText(this.typed()[name]));
    if (!isNumberText(rate) || !isNumberText(quantity))
      return void this.dialogs.presentToast('Please Enter the Fields');
    const line = {
      spareparts: part,
      rate,
      quantity,
      totalamount: String(lineTotal({ rate, quantity })),
      since: new Date().toISOString(),
    };
    this.value.update(lines => [...lines, line]);
    this.typed.set(nothing);
    this.hasOwnRate = false;
  }
}

const nameOf = ({ description, itemno }: InventoryItem) => description || itemno;
