import { hasValue } from '../missing-values';

/** Words are compared with their blanks; codes, such as plates and phone numbers, without. */
type Kind = 'words' | 'code';

/**
 * Makes a search over the named fields, in their order. Of each record the first field that holds a value
 * decides alone: a vehicle with a plate is not found by its operator.
 */
export function textFilter<Name extends string>(fields: Record<Name, Kind>) {
  const names = Object.keys(fields) as Name[];

  return <T extends Partial<Record<Name, unknown>>>(
    items: T[] | null | undefined,
    terms: string | null | undefined,
  ) => {
    if (!items || !terms) return items ?? [];
    const wanted = { words: terms.toLowerCase(), code: compact(terms) };
    return items.filter(item => {
      const name = names.find(name => hasValue(item?.[name]));
      if (!name) return false;
      const text = String(item[name]);
      return fields[name] === 'code' ? compact(text).includes(wanted.code) : text.toLowerCase().includes(wanted.words);
    });
  };
}

/** Some servers write codes as numbers. */
export const compact = (code: unknown) =>
  String(code ?? '')
    .replace(/\s/g, '')
    .toLowerCase();
