import { FieldColumn, getFieldNames } from '@app/blocks/data-grid/column';

/** The figures for one year. Each provider can have two fields, e.g. `airtelm2mrenewal` and `airtelm2mactive`. */
export type RenewalYear = Record<string, string | number | null>;

export interface YearlyRenewals {
  /** Display names of the providers. The list may be incomplete. */
  serviceprovider?: (string | null)[] | null;
  data?: RenewalYear[];
}

/** Lowercases a name and strips the spaces: "Airtel M2M" becomes "airtelm2m", as in the fields of `RenewalYear`. */
const normalizeName = (name: string) => name.replace(/\s/g, '').toLowerCase();

/** Splits a field such as "airtelm2mrenewal" into the provider and the kind of figure. */
function parseProviderField(field: string) {
  const normalizedField = normalizeName(field);
  const isRenewal = normalizedField.includes('renewal');
  const [provider] = normalizedField.split(isRenewal ? 'renewal' : 'active');
  return { provider, isRenewal };
}

/** Builds the table columns: the year, followed by the renewal and active counts of each provider in the data. */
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

  // Keep each provider's columns together. Their fields can end up apart if a year lacks one of the two figures.
  const providers = [...new Set(providerColumns.map(({ group }) => group))];
  const columnsByProvider = providers.map(provider => providerColumns.filter(({ group }) => group === provider));
  return [{ field: 'year', title: 'Year', centred: true }, ...columnsByProvider.flat()];
}

/** Adapts the columns for the exported file, where provider names are lowercase and have no spaces. */
export const toFileColumns = (columns: readonly FieldColumn<RenewalYear>[]) =>
  columns.map(column => ({ ...column, group: column.group && normalizeName(column.group) }));

/** Replaces zeros with `null`, so they count as empty cells in the table and in the exported file. */
export const clearZeros = (years: readonly RenewalYear[]) =>
  years.map(year => Object.fromEntries(Object.entries(year).map(([key, value]) => [key, value || null])));
