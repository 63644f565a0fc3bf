/** Removes the commas from "12,500" and "1,25,000.50". Other commas stay, because they may not separate thousands. */
export const removeThousandsSeparators = (text: string) =>
  /^[+-]?\d{1,3}(,\d{2,3})*,\d{3}(\.\d*)?$/.test(text) ? text.replaceAll(',', '') : text;

/**
 * Parses a number that a server may send as a string, also with thousands separators. Returns `NaN` if there is none.
 */
export function parseNumber(value: unknown) {
  if (typeof value === 'number') return value;
  const text = String(value ?? '').trim();
  return text ? Number(removeThousandsSeparators(text)) : NaN;
}

/** Returns the number at the start of a text such as "85 km" or "0-40", or 0 if there is none. */
export function parseLeadingNumber(value: unknown) {
  const [leadingNumber] = /^[+-]?[\d.,]*/.exec(String(value).trim())!;
  return parseFloat(removeThousandsSeparators(leadingNumber)) || 0;
}

/** Formats a count with its noun, which is passed in the singular: "1 vehicle", "1,200 vehicles". */
export const formatCount = (count: number, noun: string) =>
  `${count.toLocaleString('en')} ${noun}${count === 1 ? '' : 's'}`;

/** Like `parseLeadingNumber`, but truncates any decimals, so "12.9 km" becomes 12. */
export const parseWholeNumber = (value: unknown) => Math.trunc(parseLeadingNumber(value));
