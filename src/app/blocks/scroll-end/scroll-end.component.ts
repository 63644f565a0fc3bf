import { booleanAttribute, Component, effect, ElementRef, inject, input, model } from '@angular/core';

/**
 * Lets you render a long list in steps. Put this component after the rendered entries: when the user scrolls near it,
 * `count` increases until the entries fill the screen again.
 */
@Component({
  selector: 'app-scroll-end',
  template: '',
  styles: ':host(:not([hidden])) { display: block; height: 1px; }',
  host: {
    '[hidden]': 'count() >= total()',
    // Dispatched by the arrow button that scrolls to the end of the list.
    '(drawAll)': 'drawAll()',
  },
})
export class ScrollEndComponent {
  /** Number of entries to render. */
  readonly count = model.required<number>();
  readonly total = input.required<number>();
  /** Number of entries to add at a time. */
  readonly step = input(30);
  /**
   * Whether to render all entries at once when the user clicks the arrow that scrolls to the end. Only set this if the
   * browser can skip off-screen entries thanks to `content-visibility: auto`. Otherwise, a long list would freeze the
   * app for seconds.
   */
  readonly canDrawAll = input(false, { transform: booleanAttribute });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(onCleanup => {
      const count = this.count();
      if (count >= this.total()) return;
      // An `IntersectionObserver` calls back once as soon as it starts observing. Creating a new one after each step
      // therefore tells us whether we need even more entries.
      const observer = new IntersectionObserver(
        entries => {
          // If the browser is busy, several changes may arrive at once. Only the last one is up to date.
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
