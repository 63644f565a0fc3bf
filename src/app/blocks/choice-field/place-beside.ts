/**
 * Shows a list beneath its field, or above it where there is more room, as over a phone's keyboard. It follows the
 * field until `leave` says so.
 */
export function placeBeside(list: HTMLElement, field: HTMLElement, leave: AbortSignal) {
  const view = window.visualViewport!;
  const place = () => {
    const { left, top, bottom, width } = field.getBoundingClientRect();
    const above = top - view.offsetTop;
    const below = view.offsetTop + view.height - bottom;
    const isAbove = below < 200 && above > below;
    list.style.left = `${Math.min(left, view.width - Math.max(width, list.offsetWidth))}px`;
    list.style.minWidth = `${width}px`;
    list.style.maxHeight = `${Math.min((isAbove ? above : below) - 8, 320)}px`;
    list.style.top = isAbove ? 'auto' : `${bottom + 4}px`;
    list.style.bottom = isAbove ? `${document.documentElement.clientHeight - top + 4}px` : 'auto';
  };
  list.showPopover();
  place();
  window.addEventListener('scroll', place, { capture: true, passive: true, signal: leave });
  view.addEventListener('resize', place, { signal: leave });
  view.addEventListener('scroll', place, { signal: leave });
}
