import { parseNumber } from '@app/services/numbers';

/** Returns the colour for the hours left until a maintenance. "--" means that none is scheduled. */
export function getColor(hoursLeft: string | number) {
  const hours = parseNumber(hoursLeft);
  if (Number.isNaN(hours)) return 'black';
  if (hours < 0) return 'red';
  return hours < 300 ? 'orange' : 'green';
}
