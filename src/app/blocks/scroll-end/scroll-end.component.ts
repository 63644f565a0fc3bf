import { Component, effect, ElementRef, inject, input, model } from '@angular/core';

/**
 * Stands at the end of a long list of which only the beginning is drawn. When it comes into view, more entries count,
 * until they have grown past the screen.
 */
@Component({
  selector: 'app-scroll-end',
  template: '',
  styles: ':host(:not([hidden])) { display: block; height: 1px; }',
  host: { '[hidden]': 'count() >= of()' },
})
export class ScrollEndComponent {
  /** How many entries are drawn. */
  readonly count = model.required<number>();
  /** How many there are. */
  readonly of = input.required<number>();
  readonly step = input(30);

  constructor() {
    const end = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // After each step a new watcher tells whether the end is still in view.
    effect(onCleanup => {
      const count = this.count();
      if (count >= this.of()) return;
      const watcher = new IntersectionObserver(
        // A busy page hears of several at once, and the last one holds.
        sights => sights.at(-1)!.isIntersecting && this.count.set(count + this.step()),
        { scrollMargin: '400px' },
      );
      watcher.observe(end);
      onCleanup(() => watcher.disconnect());
    });
  }
}
