import { isObject } from './response-meaning';

const maxKeys = 10;

/**
 * Describes a response for the log by its type and, for an object, its keys. Values are left out, because they may be
 * personal data or passwords. For a list, describes the first entry that `isExpected` rejects, or simply the first one
 * if it accepts them all.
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
