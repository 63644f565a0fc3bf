import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { FORM_FIELD, FormValueControl } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldComponent } from '../form/field.component';
import { guardUnsavedChanges } from '../unsaved-page-changes';

/** A file picker for forms. With `multiple`, newly chosen files are added to the existing ones. */
@Component({
  selector: 'app-document-field',
  imports: [FieldComponent, IonIcon],
  template: `
    <app-field [label]="label()" [hint]="fileNames() || hint()" [fieldState]="field?.state()">
      <input
        #chooser
        type="file"
        [accept]="accept()"
        [multiple]="multiple()"
        [disabled]="disabled()"
        (click)="chooser.value = ''"
        (cancel)="restoreFiles()"
        (change)="addFiles(chooser.files!)"
        (blur)="touch.emit()"
      />
      @if (files().length) {
        <button type="button" class="icon-button" [attr.aria-label]="'Remove ' + label()" (click)="setFiles([])">
          <ion-icon name="close-outline" aria-hidden="true" />
        </button>
      }
    </app-field>
  `,
  styles: ':host { display: block; min-width: 0 }',
})
export class DocumentFieldComponent<V extends File | readonly File[]> implements FormValueControl<V | undefined> {
  protected readonly field = inject(FORM_FIELD, { self: true, optional: true });

  readonly label = input.required<string>();
  readonly hint = input('');
  /** File types, as in the `accept` attribute of an `<input>`. */
  readonly accept = input('');
  readonly multiple = input(false, { transform: booleanAttribute });
  readonly value = model<V>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly touch = output();

  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  protected readonly files = computed(() => [this.value() ?? []].flat() as File[]);
  /** Only set if there are several files, because the browser itself shows the name of a single one. */
  protected readonly fileNames = computed(() => {
    const names = this.files().map(({ name }) => name);
    return names.length > 1 ? names.join(', ') : '';
  });

  constructor() {
    afterRenderEffect(() => this.restoreFiles());
    guardUnsavedChanges({ hasUnsavedChanges: () => this.files().length > 0 });
  }

  focus() {
    this.chooser().nativeElement.focus();
  }

  /**
   * Puts the files back into the native file input. We clear it when the user opens the file dialog. Otherwise, the
   * browser wouldn't report a change if they chose a corrected file with the same name.
   */
  protected restoreFiles() {
    const dataTransfer = new DataTransfer();
    this.files().forEach(file => dataTransfer.items.add(file));
    this.chooser().nativeElement.files = dataTransfer.files;
  }

  protected addFiles(chosenFiles: FileList) {
    this.setFiles(this.multiple() ? [...this.files(), ...chosenFiles] : [...chosenFiles]);
  }

  protected setFiles(files: File[]) {
    this.value.set((this.multiple() ? files : files.at(-1)) as V | undefined);
  }
}
