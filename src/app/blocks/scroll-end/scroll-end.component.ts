import { Component, DestroyRef, ElementRef, inject, output } from '@angular/core';

/**
 * Stands at the end of a long list while there is more to show, and says when it comes into view. It goes on saying
 * so until the list has grown past the screen.
 */
@Component({ selector: 'app-scroll-end', template: '', styles: ':host { display: block; height: 1px; }' })
export class ScrollEndComponent {
  readonly reached = output();

  constructor() {
    const end = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const watcher = new IntersectionObserver(
      sights => {
        // A busy page hears of several at once, and the last one holds.
        if (!sights.at(-1)!.isIntersecting) return;
        this.reached.emit();
        watcher.unobserve(end);
        watcher.observe(end);
      },
      { scrollMargin: '400px' },
    );
    watcher.observe(end);
    inject(DestroyRef).onDestroy(() => watcher.disconnect());
  }
}
