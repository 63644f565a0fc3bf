import { hasValue } from '../missing-values';
import { isObject, isRefusal } from './response-meaning';

/** Returns the value of a record that the user can choose, or `undefined` if the record has no key for it. */
type FindChoice = (record: object) => unknown;

/** Returns the strings in a record, or its numbers if it has no strings. */
function findTexts(record: object) {
  const values: unknown[] = Object.values(record);
  const texts = values.filter(value => typeof value === 'string' && value !== '');
  return texts.length ? texts : values.filter(value => typeof value === 'number');
}

/** Returns the value whose key ends with "name". Without one, returns the first text that isn't an id, or any text. */
export const findChoiceText: FindChoice = record => {
  const names = Object.entries(record).flatMap(([key, value]) => (/name$/i.test(key) ? [value as unknown] : []));
  if (names.length) return names.find(name => name) ?? '';
  const texts = findTexts(record);
  return texts.find(text => !/^\d+$/.test(String(text))) ?? texts[0];
};

/**
 * Finds an id or a number by its key, ignoring case. Without that key, returns the record's text if it has only one.
 */
export const byKey =
  (field: string): FindChoice =>
  record => {
    const entry = Object.entries(record).find(([key]) => key.toLowerCase() === field.toLowerCase());
    if (entry) return entry[1] as unknown;
    const texts = findTexts(record);
    return texts.length === 1 ? texts[0] : undefined;
  };

/**
 * Returns names that the server sent as an array or as a comma-separated string. Names in an array may contain commas.
 */
export const splitNames = (names: unknown) =>
  (Array.isArray(names) ? (names as unknown[]) : String(names ?? '').split(','))
    .map(name => String(name ?? '').trim())
    .filter(Boolean);

/**
 * Returns the choices in a response, without duplicates and empty values. Returns `undefined` if the response isn't a
 * list of choices: it is no list, contains an error, or none of its records has a key for the choice.
 */
export function readChoices(response: unknown, findChoice = findChoiceText) {
  if (!Array.isArray(response) || response.some(item => isObject(item) && isRefusal(item))) return undefined;
  const choices = response.map((item: unknown) => (isObject(item) ? findChoice(item) : item));
  if (choices.length && choices.every(choice => choice === undefined)) return undefined;
  return [...new Set(choices.filter(hasValue).map(String))];
}
