import { FieldColumn, fieldsIn } from '@app/blocks/data-grid/column';

/** Two numbers of each provider, under its name followed by "renewal" and by "active". */
export type RenewalYear = Record<string, string | number | null>;

export interface YearlyRenewals {
  /** The providers as people read them; some lack a name. */
  serviceprovider?: (string | null)[] | null;
  data?: RenewalYear[];
}

const plain = (name: string) => name.replace(/\s/g, '').toLowerCase();

/** The providers are those of all years, in the order in which they first come. */
export function yearColumns({ serviceprovider, data = [] }: YearlyRenewals): FieldColumn<RenewalYear>[] {
  const keys = fieldsIn(data).filter(key => key !== 'year');
  const columns = keys.map((field): FieldColumn<RenewalYear> => {
    const key = plain(field);
    const title = key.includes('renewal') ? 'Renewal' : 'Active';
    const [provider] = key.split(title.toLowerCase());
    const group = serviceprovider?.find(name => name && plain(name) === provider) ?? provider;
    return { field, title, group, kind: 'number', centred: true };
  });
  // A year may lack one of a provider's two numbers.
  const providers = [...new Set(columns.map(({ group }) => group))];
  return [
    { field: 'year', title: 'Year', centred: true },
    ...providers.flatMap(provider => columns.filter(({ group }) => group === provider)),
  ];
}

/** The file has the providers' plain names. */
export const fileColumns = (columns: readonly FieldColumn<RenewalYear>[]) =>
  columns.map(column => ({ ...column, group: column.group && plain(column.group) }));

/** Neither the grid nor the file shows a zero. */
export const withoutZeros = (years: readonly RenewalYear[]) =>
  years.map(year => Object.fromEntries(Object.entries(year).map(([key, value]) => [key, value || null])));
