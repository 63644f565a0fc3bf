import { isObject } from './response-meaning';

const maxKeys = 10;

/**
 * Describes a response for the log: its type, and the keys of a record. Leaves out all values, because they may be
 * personal data or passwords. For a list, describes the first entry for which `isExpected` returns `false`.
 */
export function describeResponse(response: unknown, isExpected: (entry: unknown) => boolean = () => false): string {
  if (Array.isArray(response)) {
    if (!response.length) return 'an empty list';
    const unexpectedIndex = response.findIndex(entry => !isExpected(entry));
    return `a list that contains ${describeResponse(response[Math.max(unexpectedIndex, 0)])}`;
  }
  if (response === '') return 'an empty text';
  if (!isObject(response)) return response === null ? 'null' : `a ${typeof response}`;
  const keys = Object.keys(response);
  if (!keys.length) return 'an empty object';
  const omittedKeys = keys.length > maxKeys ? ` and ${keys.length - maxKeys} more` : '';
  return `an object with the ${keys.length > 1 ? 'keys' : 'key'} ${keys.slice(0, maxKeys).join(', ')}${omittedKeys}`;
}
