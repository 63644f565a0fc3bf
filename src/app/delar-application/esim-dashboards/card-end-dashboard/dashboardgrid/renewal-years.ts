import { FieldColumn, getFieldNames } from '@app/blocks/data-grid/column';

/** The figures of one year. Each provider has two fields: its name followed by "renewal" and by "active". */
export type RenewalYear = Record<string, string | number | null>;

export interface YearlyRenewals {
  /** Display names of the providers. Some may be missing. */
  serviceprovider?: (string | null)[] | null;
  data?: RenewalYear[];
}

/** Returns a name in lower case and without spaces, so that it can be compared with the fields of `RenewalYear`. */
const normalizeName = (name: string) => name.replace(/\s/g, '').toLowerCase();

/** Splits a field such as "airtelm2mrenewal" into the normalized name of the provider and the kind of figure. */
function parseProviderField(field: string) {
  const normalizedField = normalizeName(field);
  const isRenewal = normalizedField.includes('renewal');
  const [provider] = normalizedField.split(isRenewal ? 'renewal' : 'active');
  return { provider, isRenewal };
}

/** Returns the columns of the table: the year, then two columns for each provider that occurs in any of the years. */
export function buildYearColumns({
  serviceprovider: providerNames,
  data = [],
}: YearlyRenewals): FieldColumn<RenewalYear>[] {
  const providerFields = getFieldNames(data).filter(field => field !== 'year');
  const providerColumns = providerFields.map((field): FieldColumn<RenewalYear> => {
    const { provider, isRenewal } = parseProviderField(field);
    const displayName = providerNames?.find(name => name && normalizeName(name) === provider);
    return {
      field,
      title: isRenewal ? 'Renewal' : 'Active',
      group: displayName ?? provider,
      kind: 'number',
      centred: true,
    };
  });

  // Keep the two columns of a provider together. Their fields may be apart if a year lacks one of the two figures.
  const providers = [...new Set(providerColumns.map(({ group }) => group))];
  const columnsByProvider = providers.map(provider => providerColumns.filter(({ group }) => group === provider));
  return [{ field: 'year', title: 'Year', centred: true }, ...columnsByProvider.flat()];
}

/** Returns the columns for the exported file, where the names of the providers are in lower case and without spaces. */
export const toFileColumns = (columns: readonly FieldColumn<RenewalYear>[]) =>
  columns.map(column => ({ ...column, group: column.group && normalizeName(column.group) }));

/** Replaces zeros with `null`, so that their cells are empty in the table and in the exported file. */
export const clearZeros = (years: readonly RenewalYear[]) =>
  years.map(year => Object.fromEntries(Object.entries(year).map(([key, value]) => [key, value || null])));
