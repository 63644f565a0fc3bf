import { afterEveryRender, Component, computed, effect, ElementRef, inject, input } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import { toDateFieldValue, toTimeFieldValue } from '@app/services/dates';
import { removeThousandsSeparators } from '@app/services/numbers';
import { FieldComponent } from './field.component';
import { Suggestions } from './suggestions';

/**
 * A field to write in, of any of the browser's types; with `lines` a longer text. Buttons inside stand beside it. Blanks
 * around an entry go when it is done, those in a number at once, and so do the commas of thousands from an amount.
 */
@Component({
  selector: 'app-input',
  imports: [FieldComponent, FormField, Suggestions],
  template: `
    <app-field [label]="label()" [hint]="hint()">
      @if (lines()) {
        <textarea [rows]="lines()" [placeholder]="placeholder()" [formField]="formField()"></textarea>
      } @else if (type() === 'date') {
        <input type="date" [formField]="formField()" />
      } @else {
        <input
          [type]="type()"
          [placeholder]="placeholder()"
          [appSuggestions]="suggestions()"
          [textOf]="textOf()"
          [attr.autocomplete]="autocomplete()"
          [attr.inputmode]="inputmode()"
          [attr.autocapitalize]="capitals()"
          [attr.autocorrect]="capitals() ? 'off' : null"
          [formField]="formField()"
        />
      }
      <ng-content />
    </app-field>
  `,
  styles: ':host { display: block; min-width: 0 }',
})
export class InputComponent {
  readonly label = input.required<string>();
  readonly hint = input('');
  readonly type = input('text');
  readonly lines = input(0);
  readonly placeholder = input('');
  readonly autocomplete = input<string>();
  readonly inputmode = input<string>();
  /** What phones write in capitals: nothing of an id, all of a plate number. Such entries are not corrected either. */
  readonly autocapitalize = input<string>();
  /** Entries that can be taken instead of typed. */
  readonly suggestions = input<readonly string[]>([]);
  /** What people know an offered entry by, where that is not the entry itself. */
  readonly textOf = input((_entry: string): string => '');
  readonly formField = input.required<FieldTree<string>>();

  /** A password that is shown is a text to phones. */
  protected readonly capitals = computed(() => (this.type() === 'password' ? 'none' : this.autocapitalize()));

  constructor() {
    // Servers write some days with a time, or with the year last, and the browser would show none of it.
    effect(() => {
      const { value } = this.formField()();
      if (this.type() === 'date') value.set(toDateFieldValue(value()));
    });
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Nor would it show a time like "06:50 AM", which each reset writes anew. It goes back as it came, unless somebody
    // changes it. While one is half typed, the browser has no value either; the form hears a moment later when nothing is
    // left of it.
    afterEveryRender(() => {
      const control = this.type() === 'time' ? host.querySelector('input') : null;
      if (!control || control.value || control.validity.badInput) return;
      const state = this.formField()();
      const isHalfTyped = state.errors().some(({ kind }) => kind === 'parse');
      if (state.value() && !isHalfTyped) control.value = toTimeFieldValue(state.value());
    });
    // On the way down, before the form reads the text.
    host.addEventListener(
      'input',
      ({ target }) => {
        const control = target as HTMLInputElement;
        const isNumber = this.type() === 'tel' || this.inputmode() === 'numeric';
        const text = control.value.replace(/\s/g, '');
        if (isNumber && control.value !== text) control.value = text;
      },
      { capture: true },
    );
    host.addEventListener(
      'change',
      ({ target }) => {
        const control = target as HTMLInputElement;
        const text = control.value.trim();
        const entry = this.inputmode() === 'decimal' ? removeThousandsSeparators(text) : text;
        if (this.type() === 'password' || this.lines() || control.value === entry) return;
        control.value = entry;
        control.dispatchEvent(new Event('input', { bubbles: true }));
      },
      { capture: true },
    );
  }
}
