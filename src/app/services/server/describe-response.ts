import { isObject } from './response-meaning';

const maxKeys = 10;

/**
 * Describes a response for the log: its type, and the keys of a record. Leaves out all values, because they may be
 * personal data or passwords. For a list, describes the first entry for which `isExpected` returns `false`.
 */
export function describeResponse(response: unknown, isExpected: (entry: unknown) => boolean = () => false): string {
  if (Array.isArray(response)) {
    const [entry = response[0]] = response.filter(entry => !isExpected(entry)) as unknown[];
    return response.length ? `a list that contains ${describeResponse(entry)}` : 'an empty list';
  }
  if (!isObject(response)) return response === null ? 'null' : `a ${typeof response}`;
  const keys = Object.keys(response);
  if (!keys.length) return 'an empty object';
  const omittedKeys = keys.length > maxKeys ? ` and ${keys.length - maxKeys} more` : '';
  return `an object with the keys ${keys.slice(0, maxKeys).join(', ')}${omittedKeys}`;
}
