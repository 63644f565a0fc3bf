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
 * Entry fields for lines that are typed or scanned one at a time, and a list of the lines added so far. Barcode
 * scanners send Enter after each number, so Enter moves to the next field, and adds the line after the last one.
 *
 * The fields are cleared right away, even if the server still has to check the line. If the line is refused, it returns
 * to the fields, where the next scan replaces it. If the user is already typing the next line, we leave the fields
 * alone.
 *
 * The surrounding record form can only be submitted with its button, and only once every typed line has been added or
 * refused.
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
      <!-- Ignore the second click of a double click. The fields are empty by then, so it would only show an error. -->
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
   * Whether the user has typed anything since they last tried to add a line. If not, and an error message is still
   * open, Enter only closes that message.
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
    this.collection().isTyping.set(this.fields().some(({ value }) => value.trim()));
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
      // If a field is empty, `add` tells the user.
      void this.add();
    }
  }

  protected async add() {
    const fields = this.fields();
    const emptyField = fields.find(({ value }) => !value.trim());
    if (emptyField) {
      this.hasTypedSinceLastAttempt = false;
      emptyField.focus();
      return this.dialogs.showWhileTyping(this.collection().missingMessage);
    }
    // Pasted numbers may start or end with a space.
    const line = Object.fromEntries(fields.map(({ name, value }) => [name, value.trim()])) as T;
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
    // A refused line shouldn't stop the user from saving the form. But without a usable response from the server, the
    // line may still be valid, so they have to deal with it first.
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
