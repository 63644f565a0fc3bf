import { hasValue } from '../missing-values';

/** How texts are compared: words with their spaces, codes such as plate and phone numbers without. */
type TextKind = 'words' | 'code';

/**
 * Creates a search over the given fields, in order of priority. Only the first field of a record that has a value is
 * compared: a vehicle with a plate number isn't found by its operator.
 */
export function createFirstFieldFilter<Name extends string>(fields: Record<Name, TextKind>) {
  const fieldNames = Object.keys(fields) as Name[];

  return <T extends Partial<Record<Name, unknown>>>(
    items: T[] | null | undefined,
    searchText: string | null | undefined,
  ) => {
    if (!items || !searchText) return items ?? [];
    return items.filter(item => {
      const firstFilledField = fieldNames.find(name => hasValue(item?.[name]));
      if (!firstFilledField) return false;
      const normalize = fields[firstFilledField] === 'code' ? normalizeCode : normalizeWords;
      return normalize(item[firstFilledField]).includes(normalize(searchText));
    });
  };
}

const normalizeWords = (text: unknown) => String(text).toLowerCase();

/** Removes the spaces from a code and converts it to lower case. Some servers send codes as numbers. */
export const normalizeCode = (code: unknown) =>
  String(code ?? '')
    .replace(/\s/g, '')
    .toLowerCase();
