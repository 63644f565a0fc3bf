import { CellPart } from './column';

/** Renders a cell that consists of several parts. Text from the server is never interpreted as HTML. */
export function createPartsElement(parts: readonly CellPart[]) {
  const cell = document.createElement('div');
  cell.className = 'cell-parts';
  cell.append(...parts.map(createPartElement));
  return cell;
}

function createPartElement({ text, picture, badge, isFullWidth }: CellPart) {
  const element = document.createElement('span');
  element.classList.toggle('whole', !!isFullWidth);
  if (picture) element.append(Object.assign(new Image(15, 15), { src: picture, alt: '' }));
  element.append(text ?? '');
  if (badge !== undefined) {
    const badgeElement = document.createElement('b');
    badgeElement.textContent = String(badge);
    element.append(badgeElement);
  }
  return element;
}
