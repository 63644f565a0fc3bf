import { hasValue } from '../missing-values';

/** How texts are compared: words with their spaces, codes such as plate and phone numbers without. */
type Kind = 'words' | 'code';

/**
 * Creates a search over the given fields. Only the first field of a record that has a value is compared: a vehicle with
 * a plate number isn't found by its operator.
 */
export function textFilter<Name extends string>(fields: Record<Name, Kind>) {
  const names = Object.keys(fields) as Name[];

  return <T extends Partial<Record<Name, unknown>>>(
    items: T[] | null | undefined,
    terms: string | null | undefined,
  ) => {
    if (!items || !terms) return items ?? [];
    const wanted = { words: terms.toLowerCase(), code: normalizeCode(terms) };
    return items.filter(item => {
      const name = names.find(name => hasValue(item?.[name]));
      if (!name) return false;
      const text = String(item[name]);
      return fields[name] === 'code'
        ? normalizeCode(text).includes(wanted.code)
        : text.toLowerCase().includes(wanted.words);
    });
  };
}

/** Some servers write codes as numbers. */
export const normalizeCode = (code: unknown) =>
  String(code ?? '')
    .replace(/\s/g, '')
    .toLowerCase();
