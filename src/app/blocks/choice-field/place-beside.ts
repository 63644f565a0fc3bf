/**
 * All sizes are in pixels. If there's less than `minSpaceBelow` under the field, the list opens above it, provided that
 * there's more room there.
 */
const minSpaceBelow = 200;
const maxListHeight = 320;
const distanceFromField = 4;

/**
 * Opens a list below its field, or above it if there's too little space, for example because a phone's keyboard is
 * open. The list then stays next to the field when the page scrolls or the keyboard opens, until `closed` is aborted.
 */
export function showListBeside(list: HTMLElement, field: HTMLElement, closed: AbortSignal) {
  // On some phones, the keyboard covers part of the window. The visual viewport leaves that part out.
  const viewport = window.visualViewport!;
  const updatePosition = () => {
    const { left, top, bottom, width } = field.getBoundingClientRect();
    const spaceAbove = top - viewport.offsetTop;
    const spaceBelow = viewport.offsetTop + viewport.height - bottom;
    const isAbove = spaceBelow < minSpaceBelow && spaceAbove > spaceBelow;
    const availableHeight = (isAbove ? spaceAbove : spaceBelow) - 2 * distanceFromField;
    const maxLeft = viewport.width - Math.max(width, list.offsetWidth);
    list.style.left = `${Math.min(left, maxLeft)}px`;
    list.style.minWidth = `${width}px`;
    list.style.maxHeight = `${Math.min(availableHeight, maxListHeight)}px`;
    if (isAbove) {
      list.style.top = 'auto';
      list.style.bottom = `${document.documentElement.clientHeight - top + distanceFromField}px`;
    } else {
      list.style.top = `${bottom + distanceFromField}px`;
      list.style.bottom = 'auto';
    }
  };
  list.showPopover();
  updatePosition();
  window.addEventListener('scroll', updatePosition, { capture: true, passive: true, signal: closed });
  viewport.addEventListener('resize', updatePosition, { signal: closed });
  viewport.addEventListener('scroll', updatePosition, { signal: closed });
}
