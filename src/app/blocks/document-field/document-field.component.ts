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

/** Chooses a file, which takes the place of the former one; with `many` it joins the others, and the value is a list. */
@Component({
  selector: 'app-document-field',
  imports: [FieldComponent, IonIcon],
  template: `
    <app-field [label]="label()" [hint]="names() || hint()" [of]="field?.state()">
      <input
        #chooser
        type="file"
        [accept]="accept()"
        [multiple]="many()"
        [disabled]="disabled()"
        (click)="chooser.value = ''"
        (cancel)="show()"
        (change)="add(chooser.files!)"
        (blur)="touch.emit()"
      />
      @if (files().length) {
        <button type="button" class="icon-button" [attr.aria-label]="'Remove ' + label()" (click)="take([])">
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
  /** What the browser offers, as in `accept` of its own file field. */
  readonly accept = input('');
  readonly many = input(false, { transform: booleanAttribute });
  readonly value = model<V>();
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly touch = output();

  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  protected readonly files = computed(() => [this.value() ?? []].flat() as File[]);
  /** The browser tells the name of a single file itself. */
  protected readonly names = computed(() =>
    this.files().length > 1
      ? this.files()
          .map(({ name }) => name)
          .join(', ')
      : '',
  );

  constructor() {
    afterRenderEffect(() => this.show());
    guardUnsavedChanges({ hasUnsavedChanges: () => this.files().length > 0 });
  }

  focus() {
    this.chooser().nativeElement.focus();
  }

  /** The browser forgets its files while it offers others, so that one corrected meanwhile can be chosen again. */
  protected show() {
    const held = new DataTransfer();
    this.files().forEach(file => held.items.add(file));
    this.chooser().nativeElement.files = held.files;
  }

  protected add(chosen: FileList) {
    this.take(this.many() ? [...this.files(), ...chosen] : [...chosen]);
  }

  protected take(files: File[]) {
    this.value.set((this.many() ? files : files.at(-1)) as V | undefined);
  }
}
