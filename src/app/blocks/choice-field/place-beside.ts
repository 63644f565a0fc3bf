/**
 * Shows a list beneath its field, or above the field if there is more space, for example over a phone's keyboard. The list
 * follows the field until `closed` is aborted.
 */
export function showListBeside(list: HTMLElement, field: HTMLElement, closed: AbortSignal) {
  // Unlike the window, the visual viewport excludes the phone's keyboard.
  const viewport = window.visualViewport!;
  const updatePosition = () => {
    const { left, top, bottom, width } = field.getBoundingClientRect();
    const spaceAbove = top - viewport.offsetTop;
    const spaceBelow = viewport.offsetTop + viewport.height - bottom;
    const isAbove = spaceBelow < 200 && spaceAbove > spaceBelow;
    list.style.left = `${Math.min(left, viewport.width - Math.max(width, list.offsetWidth))}px`;
    list.style.minWidth = `${width}px`;
    list.style.maxHeight = `${Math.min((isAbove ? spaceAbove : spaceBelow) - 8, 320)}px`;
    list.style.top = isAbove ? 'auto' : `${bottom + 4}px`;
    list.style.bottom = isAbove ? `${document.documentElement.clientHeight - top + 4}px` : 'auto';
  };
  list.showPopover();
  updatePosition();
  window.addEventListener('scroll', updatePosition, { capture: true, passive: true, signal: closed });
  viewport.addEventListener('resize', updatePosition, { signal: closed });
  viewport.addEventListener('scroll', updatePosition, { signal: closed });
}
