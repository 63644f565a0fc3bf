import { FieldColumn, fieldsIn } from '@app/blocks/data-grid/column';

/** The figures of one year. Each provider has two keys: its name followed by "renewal" and by "active". */
export type RenewalYear = Record<string, string | number | null>;

export interface YearlyRenewals {
  /** Display names of the providers. Some may be missing. */
  serviceprovider?: (string | null)[] | null;
  data?: RenewalYear[];
}

/** Returns a name in lower case and without spaces, as it occurs in the keys of `RenewalYear`. */
const plain = (name: string) => name.replace(/\s/g, '').toLowerCase();

/** Returns the columns of the table: the year, then two columns for each provider that occurs in any of the years. */
export function yearColumns({ serviceprovider, data = [] }: YearlyRenewals): FieldColumn<RenewalYear>[] {
  const keys = fieldsIn(data).filter(key => key !== 'year');
  const columns = keys.map((field): FieldColumn<RenewalYear> => {
    const key = plain(field);
    const title = key.includes('renewal') ? 'Renewal' : 'Active';
    const [provider] = key.split(title.toLowerCase());
    const group = serviceprovider?.find(name => name && plain(name) === provider) ?? provider;
    return { field, title, group, kind: 'number', centred: true };
  });
  // Keep the two columns of a provider together. Their keys may be apart if a year lacks one of the two figures.
  const providers = [...new Set(columns.map(({ group }) => group))];
  return [
    { field: 'year', title: 'Year', centred: true },
    ...providers.flatMap(provider => columns.filter(({ group }) => group === provider)),
  ];
}

/** Returns the columns for the exported file, where the names of the providers are in lower case and without spaces. */
export const fileColumns = (columns: readonly FieldColumn<RenewalYear>[]) =>
  columns.map(column => ({ ...column, group: column.group && plain(column.group) }));

/** Replaces zeros with `null`, so that their cells are empty in the table and in the exported file. */
export const withoutZeros = (years: readonly RenewalYear[]) =>
  years.map(year => Object.fromEntries(Object.entries(year).map(([key, value]) => [key, value || null])));
