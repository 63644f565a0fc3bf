import { Component, computed, effect, ElementRef, inject, input, signal, viewChildren } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Column } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { FieldComponent } from '../form/field.component';
import { Popup } from '../popup/popup';
import { RecordFormComponent } from '../record-form/record-form.component';
import { Collection } from './collect';

/**
 * Takes lines that are typed or scanned one after the other, and lists them. The Enter key, with which a scanner ends
 * a number, goes on to what is still missing, and then adds the line. The record form around it is sent by its button
 * alone, and not before a typed line has been added.
 */
@Component({
  selector: 'app-collection',
  imports: [DataGridComponent, FieldComponent, IonButton],
  template: `
    <div class="entry">
      @for (name of names(); track name) {
        <app-field [label]="of().typed[name]!">
          <input
            #entry
            autocomplete="off"
            [name]="name"
            [readOnly]="isAdding()"
            (input)="noteTyping()"
            (keydown.enter)="$event.preventDefault(); goOn()"
          />
        </app-field>
      }
      <ion-button fill="outline" [disabled]="isAdding()" (click)="add()">Add</ion-button>
    </div>
    @if (hasBegun()) {
      <p role="status">{{ of().lines().length }} added</p>
      <app-data-grid [rows]="of().lines()" [columns]="columns()" />
    }
  `,
  styleUrl: './collection.component.css',
})
export class CollectionComponent<T extends Record<keyof T, string>> {
  readonly of = input.required<Collection<T>>();

  private readonly entries = viewChildren<ElementRef<HTMLInputElement>>('entry');
  protected readonly isAdding = signal(false);
  protected readonly hasBegun = signal(false);

  protected readonly names = computed(() => Object.keys(this.of().typed) as (keyof T & string)[]);
  protected readonly columns = computed((): Column<T>[] => [
    ...this.names().map(field => ({ field, title: this.of().typed[field]! })),
    { button: 'Delete', title: 'Delete', press: line => this.of().remove(line) },
  ]);

  constructor() {
    const record = inject(RecordFormComponent, { optional: true })?.record;
    effect(onCleanup => {
      const [collections, collection] = [record?.().collections, this.of()];
      collections?.add(collection);
      onCleanup(() => {
        collections?.delete(collection);
        collection.isTyping.set(false);
      });
    });
    const popup = inject(Popup, { optional: true });
    if (!popup) return;
    const { holdsEntries } = popup;
    popup.holdsEntries = () => holdsEntries() || this.of().lines().length > 0;
  }

  protected noteTyping() {
    this.of().isTyping.set(this.fields().some(({ value }) => value));
  }

  protected goOn() {
    const fields = this.fields();
    const missing = fields.find(({ value }) => !value);
    if (missing && fields.some(({ value }) => value)) missing.focus();
    else void this.add();
  }

  protected async add() {
    if (this.isAdding()) return;
    const fields = this.fields();
    this.isAdding.set(true);
    const line = Object.fromEntries(fields.map(({ name, value }) => [name, value])) as T;
    const isTaken = await this.of().add(line);
    this.isAdding.set(false);
    if (!isTaken) return;
    this.hasBegun.set(true);
    for (const field of fields) field.value = '';
    this.noteTyping();
    fields[0].focus();
  }

  private fields() {
    return this.entries().map(({ nativeElement }) => nativeElement);
  }
}
