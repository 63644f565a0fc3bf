import { booleanAttribute, Component, effect, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

const animationDuration = 500;

/**
 * Two buttons that scroll to the top and the end of a list. They appear once the user has scrolled down. Their space is
 * reserved as soon as the list is long enough to scroll, so nothing moves when they appear.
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
    // Clicking an arrow must not take the focus away from another element, such as a cell in the list.
    '(mousedown)': '$event.preventDefault()',
    '(wheel)': 'scrollByWheel($event)',
  },
  styleUrl: './scroll-arrows.component.css',
})
export class ScrollArrowsComponent {
  /**
   * The scroll container. We watch the size of its children to find out whether it can scroll, so the list entries
   * should be inside one of them.
   */
  readonly scroller = input.required<HTMLElement>();
  /**
   * Whether to reserve space for the arrows even if the list is too short to scroll. Pages need this because they may
   * contain inline elements, and a `ResizeObserver` doesn't report the size of those.
   */
  readonly reservesSpace = input(false, { transform: booleanAttribute });

  protected readonly canScroll = signal(false);
  protected readonly isScrolled = signal(false);

  /** Stops the scroll animation that an arrow has started. */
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
      // Listen in the capture phase, so that we read the scroll position before the grid draws more rows. Reading it
      // afterwards is slow.
      scroller.addEventListener('scroll', updateIsScrolled, { capture: true, passive: true });
      onCleanup(() => {
        this.scrollController?.abort();
        resizeObserver.disconnect();
        scroller.removeEventListener('scroll', updateIsScrolled, { capture: true });
      });
    });
  }

  /** Scrolls the list when the user turns the mouse wheel over the arrows, where the pointer still is after a click. */
  protected scrollByWheel(event: WheelEvent) {
    const isZooming = event.ctrlKey;
    if (isZooming) return;
    const scroller = this.scroller();
    const { scrollTop } = scroller;
    scroller.scrollTop += event.deltaY;
    // If the list can't scroll any further, let the page handle the event.
    if (scroller.scrollTop !== scrollTop) event.preventDefault();
  }

  /**
   * Scrolls to the top or the end of the list with a half-second animation, or jumps there if the user prefers reduced
   * motion. The browser's own smooth scrolling would take up to three times as long in long lists.
   */
  protected scrollTo(edge: 'top' | 'end') {
    this.scrollController?.abort();
    const controller = new AbortController();
    this.scrollController = controller;
    // Let the user interrupt the animation by scrolling or clicking.
    const stop = (event: Event) => {
      const isOtherKey = event instanceof KeyboardEvent && !/^(Arrow|Page|Home|End| )/.test(event.key);
      if (!isOtherKey) controller.abort();
    };
    for (const type of ['wheel', 'pointerdown', 'keydown'])
      addEventListener(type, stop, { passive: true, signal: controller.signal });

    const scroller = this.scroller();
    // Ask lists that render their entries in steps to render all of them right away. Those that can't will grow during
    // the animation, which takes longer.
    if (edge === 'end')
      for (const listEnd of scroller.querySelectorAll('app-scroll-end')) listEnd.dispatchEvent(new Event('drawAll'));
    const focusedElement = document.activeElement as HTMLElement;
    const startTop = scroller.scrollTop;
    const startTime = performance.now();
    const duration = matchMedia('(prefers-reduced-motion: reduce)').matches ? 0 : animationDuration;
    // Some rows are only rendered or measured when they are about to scroll into view, so the list may grow while we
    // scroll. Keep adjusting the scroll position until the height has been stable for this many milliseconds.
    const followDuration = 500;
    let listHeight = scroller.scrollHeight;
    let endTime = startTime + duration + followDuration;

    const drawFrame = () => {
      if (controller.signal.aborted) return;
      // The grid keeps the focused cell but moves its element within the DOM, which makes the cell lose the focus.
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
