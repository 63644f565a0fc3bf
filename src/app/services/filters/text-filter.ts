import { hasValue } from '../missing-values';

/**
 * How to compare a field with the search text. `'code'` ignores spaces, which suits plate numbers, phone numbers and
 * the like.
 */
type TextKind = 'words' | 'code';

/**
 * Creates a filter that compares the search text with a single field of each record: the first of `fields` that has a
 * value. If `plateNo` comes before `operator`, for example, a vehicle with a plate number can't be found by its
 * operator.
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

/** Removes spaces and converts to lower case, so that codes can be compared. Some servers send codes as numbers. */
export const normalizeCode = (code: unknown) =>
  String(code ?? '')
    .replace(/\s/g, '')
    .toLowerCase();
