import { afterEveryRender, Component, computed, effect, ElementRef, inject, input } from '@angular/core';
import { FieldTree, FormField } from '@angular/forms/signals';
import { toDateFieldValue, toTimeFieldValue } from '@app/services/dates';
import { removeThousandsSeparators } from '@app/services/numbers';
import { FieldComponent } from './field.component';
import { Suggestions } from './suggestions';

/**
 * A labelled text field of any browser type, or with `lines` a text area. Removes blanks around an entry when the field
 * loses the focus, blanks within a number at once, and thousands separators from an amount. Projected buttons are shown
 * beside the field.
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
   * Which letters a phone's keyboard capitalizes: 'none' for ids, 'characters' for plate numbers. With a value, phones
   * don't autocorrect the entry either.
   */
  readonly autocapitalize = input<string>();
  readonly suggestions = input<readonly string[]>([]);
  /** Returns a description of a suggestion, such as the name that belongs to an id. */
  readonly textOf = input((_entry: string): string => '');
  readonly formField = input.required<FieldTree<string>>();

  /** A revealed password is an ordinary text field, which phones would capitalize and correct. */
  protected readonly capitalization = computed(() => (this.type() === 'password' ? 'none' : this.autocapitalize()));

  constructor() {
    // Some servers send dates with a time or in another order, which date fields would show as empty.
    effect(() => {
      const { value } = this.formField()();
      if (this.type() === 'date') value.set(toDateFieldValue(value()));
    });
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Time fields would show a time like "06:50 AM" as empty. Only the displayed value is converted, so that an
    // unchanged time is sent in the server's format. After every render, because each reset of the form restores that
    // format.
    afterEveryRender(() => {
      const control = this.type() === 'time' ? host.querySelector('input') : null;
      // While the user has typed only a part of the time, the control has no value either.
      const isEmpty = !!control && !control.value && !control.validity.badInput;
      if (!isEmpty) return;
      const state = this.formField()();
      // The form still reports the incomplete time for a moment after the user has deleted it.
      const isIncomplete = state.errors().some(({ kind }) => kind === 'parse');
      if (state.value() && !isIncomplete) control.value = toTimeFieldValue(state.value());
    });
    // Capture phase: runs before the form reads the text.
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
