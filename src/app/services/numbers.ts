/**
 * Removes thousands separators, for example from "12,500" or "1,25,000.50". If the commas are in other places, the text
 * stays as it is, because they may not be separators.
 */
export const removeThousandsSeparators = (text: string) =>
  /^[+-]?\d{1,3}(,\d{2,3})*,\d{3}(\.\d*)?$/.test(text) ? text.replaceAll(',', '') : text;

/** Parses a number, which may be a string with thousands separators. Returns `NaN` if the value isn't a number. */
export function parseNumber(value: unknown) {
  if (typeof value === 'number') return value;
  const text = String(value ?? '').trim();
  return text ? Number(removeThousandsSeparators(text)) : NaN;
}

/** Returns the number at the start of a string such as "85 km" or "0-40", or 0 if there is none. */
export function parseLeadingNumber(value: unknown) {
  const [leadingNumber] = /^[+-]?[\d.,]*/.exec(String(value).trim())!;
  return parseFloat(removeThousandsSeparators(leadingNumber)) || 0;
}

/** Formats a count together with its noun, e.g. "1 vehicle" or "1,200 vehicles". Pass the noun in the singular. */
export const formatCount = (count: number, noun: string) =>
  `${count.toLocaleString('en')} ${noun}${count === 1 ? '' : 's'}`;

/** Like `parseLeadingNumber`, but truncates any decimals, so "12.9 km" becomes 12. */
export const parseWholeNumber = (value: unknown) => Math.trunc(parseLeadingNumber(value));
