import { afterEveryRender, Component, computed, effect, ElementRef, inject, input } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import { toDateFieldValue, toTimeFieldValue } from '@app/services/dates';
import { removeThousandsSeparators } from '@app/services/numbers';
import { FieldComponent } from './field.component';
import { Suggestions } from './suggestions';

/**
 * A labelled text field of any input type, or a text area if `lines` is set. Projected buttons appear next to the
 * field.
 *
 * When the user leaves the field, we trim the entry and remove thousands separators from amounts. Passwords and text
 * areas stay as they are. Phone numbers and other numeric fields drop any whitespace as the user types.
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
          [attr.autocapitalize]="capitalization()"
          [attr.autocorrect]="capitalization() ? 'off' : null"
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
  /**
   * How phone keyboards capitalize the entry: 'none' for IDs, 'characters' for plate numbers. Setting this also turns
   * off autocorrect.
   */
  readonly autocapitalize = input<string>();
  readonly suggestions = input<readonly string[]>([]);
  /** Returns a description to show with a suggestion, such as the name that belongs to an ID. */
  readonly textOf = input((_entry: string): string => '');
  readonly formField = input.required<FieldTree<string>>();

  /** A revealed password is an ordinary text field, so phones would capitalize and autocorrect it. */
  protected readonly capitalization = computed(() => (this.type() === 'password' ? 'none' : this.autocapitalize()));

  constructor() {
    // Some servers send dates that include a time or have the parts in a different order. Date inputs would show those
    // as empty.
    effect(() => {
      const { value } = this.formField()();
      if (this.type() === 'date') value.set(toDateFieldValue(value()));
    });
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Time inputs show values like "06:50 AM" as empty, so we convert them. We only change the displayed value, so that
    // an unchanged time goes back to the server in its original format. Resetting the form restores that format in the
    // input, which is why we check after every render.
    afterEveryRender(() => {
      const control = this.type() === 'time' ? host.querySelector('input') : null;
      // The input's value is also empty while the user is halfway through typing a time, but then `badInput` is set.
      const isEmpty = !!control && !control.value && !control.validity.badInput;
      if (!isEmpty) return;
      const state = this.formField()();
      // When the user deletes an incomplete time, the form keeps reporting it as an error for a moment.
      const isIncomplete = state.errors().some(({ kind }) => kind === 'parse');
      if (state.value() && !isIncomplete) control.value = toTimeFieldValue(state.value());
    });
    // Listen in the capture phase, so that this runs before the form reads the new text.
    host.addEventListener('input', ({ target }) => this.removeBlanksFromNumber(target as HTMLInputElement), {
      capture: true,
    });
    host.addEventListener('change', ({ target }) => this.normalizeEntry(target as HTMLInputElement), { capture: true });
  }

  private removeBlanksFromNumber(control: HTMLInputElement) {
    const isNumber = this.type() === 'tel' || this.inputmode() === 'numeric';
    const text = control.value.replace(/\s/g, '');
    if (isNumber && control.value !== text) control.value = text;
  }

  private normalizeEntry(control: HTMLInputElement) {
    if (this.type() === 'password' || this.lines()) return;
    const text = control.value.trim();
    const entry = this.inputmode() === 'decimal' ? removeThousandsSeparators(text) : text;
    if (control.value === entry) return;
    control.value = entry;
    // Tell the form about the new value.
    control.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
