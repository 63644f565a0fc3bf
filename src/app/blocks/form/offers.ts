import { DestroyRef, Directive, effect, ElementRef, inject, input } from '@angular/core';

let count = 0;

/** Entries that can be taken instead of typed. */
@Directive({ selector: 'input[appOffers]', host: { '[attr.list]': 'appOffers().length ? list.id : null' } })
export class Offers {
  readonly appOffers = input.required<readonly string[]>();
  /** What people know an entry by, where that is not the entry itself. */
  readonly textOf = input((_entry: string): string => '');

  protected readonly list = document.createElement('datalist');

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    this.list.id = `offers-${++count}`;
    effect(() => {
      this.list.replaceChildren(...this.appOffers().map(entry => new Option(this.textOf()(entry), entry)));
      if (this.appOffers().length) nativeElement.after(this.list);
    });
    inject(DestroyRef).onDestroy(() => this.list.remove());
  }
}
