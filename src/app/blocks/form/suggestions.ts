import { DestroyRef, Directive, effect, ElementRef, inject, input, signal } from '@angular/core';

/** Thousands of options would slow the page down. */
const maxSuggestions = 100;

let instanceCount = 0;

/** Suggests entries while the user types. Users can still enter something that isn't in the list. */
@Directive({
  selector: 'input[appSuggestions]',
  host: {
    '[attr.list]': 'appSuggestions().length ? datalist.id : null',
    '(focus)': 'updateTypedText()',
    '(input)': 'updateTypedText()',
  },
})
export class Suggestions {
  readonly appSuggestions = input.required<readonly string[]>();
  /**
   * Returns a description to show with an entry, such as the name that belongs to an ID. Users can search by either.
   */
  readonly textOf = input((_entry: string): string => '');

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly typedText = signal('');
  protected readonly datalist = document.createElement('datalist');

  constructor() {
    this.datalist.id = `offers-${++instanceCount}`;
    effect(() => {
      const textOf = this.textOf();
      // Filter out options that don't match the typed text. The browser would hide them anyway, but they'd still count
      // towards `maxSuggestions`.
      const matchesTypedText = (text: string) => text.toLowerCase().includes(this.typedText());
      const suggestions = this.appSuggestions().filter(
        entry => matchesTypedText(entry) || matchesTypedText(textOf(entry)),
      );
      const options = suggestions.slice(0, maxSuggestions).map(entry => new Option(textOf(entry), entry));
      this.datalist.replaceChildren(...options);
      if (this.appSuggestions().length) this.field.after(this.datalist);
    });
    inject(DestroyRef).onDestroy(() => this.datalist.remove());
  }

  protected updateTypedText() {
    this.typedText.set(this.field.value.toLowerCase());
  }
}
