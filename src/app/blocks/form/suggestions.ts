import { DestroyRef, Directive, effect, ElementRef, inject, input, signal } from '@angular/core';

/** Nobody reads more, and thousands would slow the page. */
const most = 100;

let count = 0;

/** Entries that can be taken instead of typed. */
@Directive({
  selector: 'input[appSuggestions]',
  host: { '[attr.list]': 'appSuggestions().length ? list.id : null', '(focus)': 'read()', '(input)': 'read()' },
})
export class Suggestions {
  readonly appSuggestions = input.required<readonly string[]>();
  /** What people know an entry by, where that is not the entry itself. */
  readonly textOf = input((_entry: string): string => '');

  private readonly control = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly typed = signal('');
  protected readonly list = document.createElement('datalist');

  constructor() {
    this.list.id = `offers-${++count}`;
    effect(() => {
      const textOf = this.textOf();
      // As browsers find entries, who leave out all others.
      const isLike = (text: string) => text.toLowerCase().includes(this.typed());
      const found = this.appSuggestions().filter(entry => isLike(entry) || isLike(textOf(entry)));
      this.list.replaceChildren(...found.slice(0, most).map(entry => new Option(textOf(entry), entry)));
      if (this.appSuggestions().length) this.control.after(this.list);
    });
    inject(DestroyRef).onDestroy(() => this.list.remove());
  }

  protected read() {
    this.typed.set(this.control.value.toLowerCase());
  }
}
