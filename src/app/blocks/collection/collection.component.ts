import { Component, computed, DestroyRef, effect, ElementRef, inject, input, viewChildren } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Dialogs } from '@app/services/dialogs';
import { Column } from '../data-grid/column';
import { DataGridComponent } from '../data-grid/data-grid.component';
import { FieldComponent } from '../form/field.component';
import { guardUnsavedChanges } from '../unsaved-page-changes';
import { RecordFormComponent } from '../record-form/record-form.component';
import { Collection, LineError } from './collect';

/**
 * Fields for lines that are typed or scanned one after the other, and a list of them. The Enter key, which barcode
 * scanners send after each number, moves to the next field and adds the line after the last one. The fields are cleared
 * at once, while the server checks the line. A refused line returns to the fields, so that the next scan replaces it.
 * The record form that contains the collection can only be submitted with its button, and after all typed lines were
 * added or refused.
 */
@Component({
  selector: 'app-collection',
  imports: [DataGridComponent, FieldComponent, IonButton],
  template: `
    <div class="entry">
      @for (name of fieldNames(); track name) {
        <app-field [label]="collection().fields[name]!">
          <input
            #entry
            autocomplete="off"
            [name]="name"
            (input)="hasTypedSinceLastAttempt = true; updateIsTyping()"
            (keydown.enter)="$event.preventDefault(); focusNextOrAdd(entry)"
          />
        </app-field>
      }
      <!-- Ignores the second click of a double click, because the fields are empty by then. -->
      <ion-button fill="outline" (click)="$event.detail < 2 && add()">Add</ion-button>
    </div>
    @if (collection().hasAddedLine() || collection().pendingCount()) {
      <p role="status">
        {{ collection().lines().length }} added{{
          collection().pendingCount() ? ', ' + collection().pendingCount() + ' being checked' : ''
        }}
      </p>
    }
    @if (collection().hasAddedLine()) {
      <app-data-grid [rows]="collection().lines()" [columns]="columns()" />
    }
  `,
  styleUrl: './collection.component.css',
})
export class CollectionComponent<T extends Record<keyof T, string>> {
  readonly collection = input.required<Collection<T>>();

  private readonly inputs = viewChildren<ElementRef<HTMLInputElement>>('entry');
  private readonly dialogs = inject(Dialogs);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Whether the user has typed anything since the last attempt to add a line. If not, the Enter key only closes the
   * error message that is still open.
   */
  protected hasTypedSinceLastAttempt = false;

  protected readonly fieldNames = computed(() => Object.keys(this.collection().fields) as (keyof T & string)[]);
  protected readonly columns = computed((): Column<T>[] => [
    ...this.fieldNames().map(field => ({ field, title: this.collection().fields[field]! })),
    { button: 'Delete', title: 'Delete', onClick: line => this.collection().remove(line) },
  ]);

  constructor() {
    const record = inject(RecordFormComponent, { optional: true })?.record;
    effect(onCleanup => {
      const collectionsOfForm = record?.().collections;
      const collection = this.collection();
      collectionsOfForm?.add(collection);
      onCleanup(() => {
        collectionsOfForm?.delete(collection);
        collection.isTyping.set(false);
      });
    });
    guardUnsavedChanges({
      hasUnsavedChanges: () =>
        this.collection().isTyping() || this.collection().lines().length + this.collection().pendingCount() > 0,
    });
  }

  protected updateIsTyping() {
    this.collection().isTyping.set(this.fields().some(({ value }) => value));
  }

  /** Handles the Enter key: closes an open error message, moves to the next field, or adds the line. */
  protected focusNextOrAdd(field: HTMLInputElement) {
    const isReadingAlert = !!this.dialogs.currentAlert && !this.hasTypedSinceLastAttempt;
    if (isReadingAlert) return this.dialogs.closeAlert();
    const fields = this.fields();
    const firstEmptyField = fields.find(({ value }) => !value);
    const nextField = fields[fields.indexOf(field) + 1] ?? firstEmptyField;
    if (field.value && nextField) {
      nextField.focus();
      nextField.select();
    } else {
      // Adds the line, or tells the user that a field is empty.
      void this.add();
    }
  }

  protected async add() {
    const fields = this.fields();
    const emptyField = fields.find(({ value }) => !value);
    if (emptyField) {
      this.hasTypedSinceLastAttempt = false;
      emptyField.focus();
      return this.dialogs.showWhileTyping(this.collection().missingMessage);
    }
    const line = Object.fromEntries(fields.map(({ name, value }) => [name, value])) as T;
    this.fillFields(fields.map(() => ''));
    fields[0].focus();
    const error = await this.collection().add(line);
    if (!error || this.destroyRef.destroyed) return;
    const hasTypedNextLine = fields.some(({ value }) => value);
    if (!hasTypedNextLine) this.restoreTypedLine(line, error);
    await this.dialogs.showWhileTyping(error.message);
  }

  private restoreTypedLine(line: T, { isUnchecked }: LineError) {
    this.fillFields(Object.values(line));
    // A line that the server has refused doesn't prevent saving the form. A line without a response does, because it
    // may be correct.
    if (!isUnchecked) this.collection().isTyping.set(false);
    // Select the text, so that the next scan replaces it, but leave the focus where it is.
    this.fields()[0].setSelectionRange(0, -1);
  }

  private fillFields(values: string[]) {
    this.fields().forEach((field, i) => (field.value = values[i]));
    this.hasTypedSinceLastAttempt = false;
    this.updateIsTyping();
  }

  private fields() {
    return this.inputs().map(({ nativeElement }) => nativeElement);
  }
}
