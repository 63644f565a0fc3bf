import { CellPart } from './column';

/** Whatever a server has written stays text. */
export function drawParts(parts: readonly CellPart[]) {
  const cell = document.createElement('div');
  cell.className = 'cell-parts';
  cell.append(...parts.map(drawPart));
  return cell;
}

function drawPart({ text, picture, count, whole }: CellPart) {
  const part = document.createElement('span');
  part.classList.toggle('whole', !!whole);
  if (picture) part.append(Object.assign(new Image(15, 15), { src: picture, alt: '' }));
  part.append(text ?? '');
  if (count === undefined) return part;
  const badge = document.createElement('b');
  badge.textContent = String(count);
  part.append(badge);
  return part;
}
