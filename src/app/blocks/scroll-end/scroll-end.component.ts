import { booleanAttribute, Component, effect, ElementRef, inject, input, model } from '@angular/core';

/**
 * Put this at the end of a long list of which only the first entries are drawn. When the user scrolls near it, `count`
 * grows until the entries fill the screen again.
 */
@Component({
  selector: 'app-scroll-end',
  template: '',
  styles: ':host(:not([hidden])) { display: block; height: 1px; }',
  host: {
    '[hidden]': 'count() >= total()',
    // Sent by the arrow that scrolls to the end of the list.
    '(drawAll)': 'drawAll()',
  },
})
export class ScrollEndComponent {
  /** Number of entries that are drawn. */
  readonly count = model.required<number>();
  /** Number of all entries. */
  readonly total = input.required<number>();
  /** Number of entries that are added at a time. */
  readonly step = input(30);
  /**
   * Whether the arrow to the end of the list draws all entries at once. Set this only if hidden entries have the style
   * `content-visibility: auto`. Otherwise, a long list would freeze the app for seconds.
   */
  readonly canDrawAll = input(false, { transform: booleanAttribute });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(onCleanup => {
      const count = this.count();
      if (count >= this.total()) return;
      // An observer reports the position when it starts, so a new one after each step tells whether more entries are
      // needed.
      const observer = new IntersectionObserver(
        entries => {
          // A busy browser reports several changes at once. Only the last one is up to date.
          const isNear = entries.at(-1)!.isIntersecting;
          if (isNear) this.count.set(count + this.step());
        },
        { scrollMargin: '400px' },
      );
      observer.observe(host);
      onCleanup(() => observer.disconnect());
    });
  }

  protected drawAll() {
    if (this.canDrawAll()) this.count.set(this.total());
  }
}
