/** Takes the commas out of "12,500" and "1,25,000.50". In any other place a comma may mean something else. */
export const removeThousandsSeparators = (text: string) =>
  /^[+-]?\d{1,3}(,\d{2,3})*,\d{3}(\.\d*)?$/.test(text) ? text.replaceAll(',', '') : text;

/** What a server means by a number, which it may write as a text, with commas too. NaN where there is none. */
export function parseNumber(value: unknown) {
  if (typeof value === 'number') return value;
  const text = String(value ?? '').trim();
  return text ? Number(removeThousandsSeparators(text)) : NaN;
}

/** The number that a text begins with, such as "85 km" or "0-40", or 0. */
export const parseLeadingNumber = (value: unknown) =>
  parseFloat(removeThousandsSeparators(/^[+-]?[\d.,]*/.exec(String(value).trim())![0])) || 0;

/** "1 vehicle", "1,200 vehicles". */
export const formatCount = (count: number, one: string) =>
  `${count.toLocaleString('en')} ${one}${count === 1 ? '' : 's'}`;

/** How many there are. */
export const parseCount = (value: unknown) => Math.trunc(parseLeadingNumber(value));
