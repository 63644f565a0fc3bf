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
 * Returns a function that finds an id or a number in a record by its key, ignoring case. If the record lacks the key
 * but contains only one text, the function returns that text.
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
 * Returns the names or ids that the server sent as an array or as a comma-separated string. Names in an array may
 * contain commas.
 */
export const splitList = (list: unknown) =>
  (Array.isArray(list) ? (list as unknown[]) : String(list ?? '').split(','))
    .map(item => String(item ?? '').trim())
    .filter(Boolean);

/**
 * Returns the choices in a response, without duplicates and empty values. Returns `undefined` if the response isn't a
 * list of choices: it is no list, contains an error, or none of its records has a key for the choice.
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
