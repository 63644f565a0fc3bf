import { booleanAttribute, Component, effect, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

const animationDuration = 500;

/**
 * Two buttons that scroll a list to its top and its end. They appear when the user has scrolled down. Space is reserved
 * for them as soon as the list can scroll, so that nothing moves when they appear.
 */
@Component({
  selector: 'app-scroll-arrows',
  imports: [IonIcon],
  template: `
    <button type="button" aria-label="Scroll all the way up" (click)="scrollTo('top')">
      <ion-icon name="arrow-up-outline" aria-hidden="true" />
    </button>
    <button type="button" aria-label="Scroll all the way down" (click)="scrollTo('end')">
      <ion-icon name="arrow-down-outline" aria-hidden="true" />
    </button>
  `,
  host: {
    '[class.has-space]': 'reservesSpace() || canScroll()',
    '[class.scrolled]': 'isScrolled()',
    // Keeps the focus where it is, for example on a cell of the list.
    '(mousedown)': '$event.preventDefault()',
    '(wheel)': 'scrollByWheel($event)',
  },
  styleUrl: './scroll-arrows.component.css',
})
export class ScrollArrowsComponent {
  /** The element that scrolls. The list is in its children. */
  readonly scroller = input.required<HTMLElement>();
  /**
   * Whether space for the arrows is reserved even if the list is too short to scroll. Pages need this, because their
   * content can consist of inline elements, whose size a `ResizeObserver` doesn't report.
   */
  readonly reservesSpace = input(false, { transform: booleanAttribute });

  protected readonly canScroll = signal(false);
  protected readonly isScrolled = signal(false);

  /** Aborts the scrolling that an arrow has started. */
  private scrollController?: AbortController;

  constructor() {
    effect(onCleanup => {
      const scroller = this.scroller();
      const updateIsScrolled = () => this.isScrolled.set(scroller.scrollTop > 2);
      const resizeObserver = new ResizeObserver(() => {
        this.canScroll.set(scroller.scrollHeight - scroller.clientHeight > 2);
        updateIsScrolled();
      });
      for (const element of [scroller, ...scroller.children]) resizeObserver.observe(element);
      // Capture phase: runs before the grid draws more rows, because reading the position after that is slow.
      scroller.addEventListener('scroll', updateIsScrolled, { capture: true, passive: true });
      onCleanup(() => {
        this.scrollController?.abort();
        resizeObserver.disconnect();
        scroller.removeEventListener('scroll', updateIsScrolled, { capture: true });
      });
    });
  }

  /** Lets the mouse wheel scroll the list, because the mouse is still over the arrows after a click. */
  protected scrollByWheel(event: WheelEvent) {
    const isZooming = event.ctrlKey;
    if (isZooming) return;
    const scroller = this.scroller();
    const { scrollTop } = scroller;
    scroller.scrollTop += event.deltaY;
    // At its ends, the list leaves the event to the page.
    if (scroller.scrollTop !== scrollTop) event.preventDefault();
  }

  /**
   * Scrolls to one end of the list in half a second, or at once if the user prefers reduced motion. The browser's own
   * smooth scrolling would take up to three times as long in long lists.
   */
  protected scrollTo(edge: 'top' | 'end') {
    this.scrollController?.abort();
    const controller = new AbortController();
    this.scrollController = controller;
    // The user's own scrolling has priority.
    const stop = (event: Event) => {
      const isOtherKey = event instanceof KeyboardEvent && !/^(Arrow|Page|Home|End| )/.test(event.key);
      if (!isOtherKey) controller.abort();
    };
    for (const type of ['wheel', 'pointerdown', 'keydown'])
      addEventListener(type, stop, { passive: true, signal: controller.signal });

    const scroller = this.scroller();
    // Lists that can draw all entries at once do so now. Others grow while they scroll, which takes longer.
    if (edge === 'end')
      for (const listEnd of scroller.querySelectorAll('app-scroll-end')) listEnd.dispatchEvent(new Event('drawAll'));
    const focusedElement = document.activeElement as HTMLElement;
    const startTop = scroller.scrollTop;
    const startTime = performance.now();
    const duration = matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : animationDuration;
    // Lists draw or measure some of their rows only when the user gets near them. So follow the end until the list has
    // stopped growing.
    const followDuration = 500;
    let listHeight = scroller.scrollHeight;
    let endTime = startTime + duration + followDuration;

    const drawFrame = () => {
      if (controller.signal.aborted) return;
      // The grid keeps the focused cell, but moves it within the document, which removes the focus.
      if (document.activeElement === document.body) focusedElement.focus({ preventScroll: true });

      const now = performance.now();
      const elapsedTime = now - startTime;
      const remainingShare = elapsedTime < duration ? (1 - elapsedTime / duration) ** 3 : 0;
      const targetTop = edge === 'top' ? 0 : scroller.scrollHeight - scroller.clientHeight;
      scroller.scrollTop = targetTop + (startTop - targetTop) * remainingShare;
      if (scroller.scrollHeight !== listHeight) {
        listHeight = scroller.scrollHeight;
        endTime = Math.max(endTime, now + followDuration);
      }
      if (now < endTime) requestAnimationFrame(drawFrame);
      else controller.abort();
    };
    drawFrame();
  }
}
