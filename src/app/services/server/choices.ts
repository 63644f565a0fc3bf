import { hasValue } from '../missing-values';
import { isObject, isRefusal } from './response-meaning';

/** What a record offers to choose. Without any key for it, nothing is known of the record. */
type NameOf = (record: object) => unknown;

/** What a record says in words, or in numbers where it has no words. */
function textsOf(record: object) {
  const values: unknown[] = Object.values(record);
  const texts = values.filter(value => typeof value === 'string' && value !== '');
  return texts.length ? texts : values.filter(value => typeof value === 'number');
}

/** Where a word is sent: the one whose key ends in "name", or else the first text, which is no id if there is another. */
export const findChoiceText: NameOf = record => {
  const names = Object.entries(record).flatMap(([key, value]) => (/name$/i.test(key) ? [value as unknown] : []));
  if (names.length) return names.find(name => name) ?? '';
  const texts = textsOf(record);
  return texts.find(text => !/^\d+$/.test(String(text))) ?? texts[0];
};

/** Where an id or a number is sent: what stands under its key, whose capitals differ, or else the only text. */
export const byKey =
  (field: string): NameOf =>
  record => {
    const named = Object.entries(record).find(([key]) => key.toLowerCase() === field.toLowerCase());
    if (named) return named[1] as unknown;
    const texts = textsOf(record);
    return texts.length === 1 ? texts[0] : undefined;
  };

/** Names that some servers list, and others join with commas. A listed one may have a comma in it. */
export const splitNames = (names: unknown) =>
  (Array.isArray(names) ? (names as unknown[]) : String(names ?? '').split(','))
    .map(name => String(name ?? '').trim())
    .filter(Boolean);

/**
 * The names in a list, each once. Records without one are left out; where none of them has a key for it, the list is
 * another one than asked for.
 */
export function readChoices(answer: unknown, nameOf = findChoiceText) {
  if (!Array.isArray(answer) || answer.some(item => isObject(item) && isRefusal(item))) return undefined;
  const names = answer.map((item: unknown) => (isObject(item) ? nameOf(item) : item));
  if (names.length && names.every(name => name === undefined)) return undefined;
  return [...new Set(names.filter(hasValue).map(String))];
}
