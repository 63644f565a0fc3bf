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
      ([{ isIntersecting }]) => {
        if (!isIntersecting) return;
        this.reached.emit();
        watcher.unobserve(end);
        watcher.observe(end);
      },
      { rootMargin: '400px' },
    );
    watcher.observe(end);
    inject(DestroyRef).onDestroy(() => watcher.disconnect());
  }
}
