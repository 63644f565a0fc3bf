import { Component, computed, DestroyRef, effect, ElementRef, inject, input, viewChildren } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Dialogs } from '@app/services/dialogs';
import { Column } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { FieldComponent } from '../form/field.component';
import { guardUnsavedChanges } from '../unsaved-page-changes';
import { RecordFormComponent } from '../record-form/record-form.component';
import { Collection } from './collect';

/**
 * Takes lines that are typed or scanned one after the other, and lists them. The Enter key, with which a scanner ends
 * a number, goes on to the next field, and adds the line after the last. The fields are free at once, while the server
 * checks the line; one that it refuses comes back, for the next scan to replace. The record form around it is sent by
 * its button alone, and not before all typed lines have been added or refused.
 */
@Component({
  selector: 'app-collection',
  imports: [DataGridComponent, FieldComponent, IonButton],
  template: `
    <div class="entry">
      @for (name of names(); track name) {
        <app-field [label]="of().fields[name]!">
          <input
            #entry
            autocomplete="off"
            [name]="name"
            (input)="isNew = true; noteTyping()"
            (keydown.enter)="$event.preventDefault(); goOn(entry)"
          />
        </app-field>
      }
      <!-- The second click of a double click would find the fields empty. -->
      <ion-button fill="outline" (click)="$event.detail < 2 && add()">Add</ion-button>
    </div>
    @if (of().hasBegun() || of().waiting()) {
      <p role="status">
        {{ of().lines().length }} added{{ of().waiting() ? ', ' + of().waiting() + ' being checked' : '' }}
      </p>
    }
    @if (of().hasBegun()) {
      <app-data-grid [rows]="of().lines()" [columns]="columns()" />
    }
  `,
  styleUrl: './collection.component.css',
})
export class CollectionComponent<T extends Record<keyof T, string>> {
  readonly of = input.required<Collection<T>>();

  private readonly entries = viewChildren<ElementRef<HTMLInputElement>>('entry');
  private readonly dialogs = inject(Dialogs);
  private readonly left = inject(DestroyRef);
  /** Whether anything was typed since the last line was added or refused. */
  protected isNew = false;

  protected readonly names = computed(() => Object.keys(this.of().fields) as (keyof T & string)[]);
  protected readonly columns = computed((): Column<T>[] => [
    ...this.names().map(field => ({ field, title: this.of().fields[field]! })),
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
    guardUnsavedChanges({
      hasUnsavedChanges: () => this.of().isTyping() || this.of().lines().length + this.of().waiting() > 0,
    });
  }

  protected noteTyping() {
    this.of().isTyping.set(this.fields().some(({ value }) => value));
  }

  protected goOn(field: HTMLInputElement) {
    const fields = this.fields();
    const next = field.value && (fields[fields.indexOf(field) + 1] ?? fields.find(({ value }) => !value));
    if (!this.isNew && this.dialogs.openMessage) this.dialogs.closeMessage();
    else if (next) {
      next.focus();
      next.select();
    } else void this.add();
  }

  protected async add() {
    const fields = this.fields();
    const missing = fields.find(({ value }) => !value);
    if (missing) {
      this.isNew = false;
      missing.focus();
      return this.dialogs.showWhileTyping(this.of().missingMessage);
    }
    const line = Object.fromEntries(fields.map(({ name, value }) => [name, value])) as T;
    this.fill(fields.map(() => ''));
    fields[0].focus();
    const refusal = await this.of().add(line);
    if (!refusal || this.left.destroyed) return;
    if (!fields.some(({ value }) => value)) {
      this.fill(Object.values(line));
      if (!refusal.mayBeGood) this.of().isTyping.set(false);
      // Marked, but without taking the keyboard from another field.
      fields[0].setSelectionRange(0, -1);
    }
    await this.dialogs.showWhileTyping(refusal.text);
  }

  private fill(values: string[]) {
    this.fields().forEach((field, i) => (field.value = values[i]));
    this.isNew = false;
    this.noteTyping();
  }

  private fields() {
    return this.entries().map(({ nativeElement }) => nativeElement);
  }
}
