import { hasValue } from '../missing-values';
import { isObject, isRefusal } from './response-meaning';

/** Picks the value that represents a record in a list of choices. Returns `undefined` if it can't find one. */
type FindChoice = (record: object) => unknown;

/** Returns a record's non-empty strings, or else its numbers. */
function findTexts(record: object) {
  const values: unknown[] = Object.values(record);
  const texts = values.filter(value => typeof value === 'string' && value !== '');
  return texts.length ? texts : values.filter(value => typeof value === 'number');
}

/**
 * Returns the first non-empty value whose key ends in "name", or an empty string if they are all empty. If there's no
 * such key, returns the first value from `findTexts`, preferably one that isn't just digits.
 */
export const findChoiceText: FindChoice = record => {
  const nameKeys = Object.keys(record).filter(key => /name$/i.test(key));
  if (nameKeys.length) {
    const names = nameKeys.map(key => (record as Record<string, unknown>)[key]);
    return names.find(Boolean) ?? '';
  }
  const texts = findTexts(record);
  const isId = (text: unknown) => /^\d+$/.test(String(text));
  return texts.find(text => !isId(text)) ?? texts[0];
};

/**
 * Creates a function that looks up a record's value by key, ignoring case. If the record lacks that key but `findTexts`
 * finds exactly one value, the function returns that value.
 */
export const byKey =
  (field: string): FindChoice =>
  record => {
    const matchingKey = Object.keys(record).find(key => key.toLowerCase() === field.toLowerCase());
    if (matchingKey) return (record as Record<string, unknown>)[matchingKey];
    const texts = findTexts(record);
    return texts.length === 1 ? texts[0] : undefined;
  };

/**
 * Parses a list of names or ids, which servers send as an array or as a comma-separated string. Array items aren't
 * split, because names may contain commas.
 */
export const splitList = (list: unknown) =>
  (Array.isArray(list) ? (list as unknown[]) : String(list ?? '').split(','))
    .map(item => String(item ?? '').trim())
    .filter(Boolean);

/**
 * Returns the choices in a response, without duplicates or empty values. Returns `undefined` if the response isn't a
 * list, contains an error, or consists entirely of records for which `findChoice` returns `undefined`.
 */
export function readChoices(response: unknown, findChoice = findChoiceText) {
  if (!Array.isArray(response)) return undefined;
  const containsError = response.some(item => isObject(item) && isRefusal(item));
  if (containsError) return undefined;
  const choices = response.map((item: unknown) => (isObject(item) ? findChoice(item) : item));
  const hasUnknownKeys = choices.length > 0 && choices.every(choice => choice === undefined);
  if (hasUnknownKeys) return undefined;
  return [...new Set(choices.filter(hasValue).map(String))];
}
