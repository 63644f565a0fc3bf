import { parseNumber } from '@app/services/numbers';

/** Returns a colour that shows how soon the next maintenance is due. `hoursLeft` is "--" if none is scheduled. */
export function getColor(hoursLeft: string | number) {
  const hours = parseNumber(hoursLeft);
  if (Number.isNaN(hours)) return 'black';
  if (hours < 0) return 'red';
  return hours < 300 ? 'orange' : 'green';
}
