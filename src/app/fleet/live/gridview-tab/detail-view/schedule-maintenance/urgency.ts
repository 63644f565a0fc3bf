import { parseNumber } from '@app/services/numbers';

/** The colour of what is left until a maintenance, which comes as a text; two dashes stand for nothing planned. */
export function getColor(left: string | number) {
  const number = parseNumber(left);
  if (Number.isNaN(number)) return 'black';
  return number < 0 ? 'red' : number < 300 ? 'orange' : 'green';
}
