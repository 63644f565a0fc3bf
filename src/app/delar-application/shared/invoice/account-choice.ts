import { computed } from '@angular/core';
import { ServerResource, mapResource } from '@app/services/server-resource';
import { DealerProduct, InvoiceLine, wholeNumber } from './invoice-kinds';

/** Identifies a record of the accounting system. The id may be out of date. */
interface AccountReference {
  id: string;
  name: string;
}

/** Builds the reference of a mapping. Some mappings lack the id, so the name replaces it. */
export const toAccountReference = (id: string, name: string): AccountReference => ({
  id: String(id || name || ''),
  name,
});

/**
 * Builds the choices of a field that selects a record of the accounting system. Records that share a name are shown
 * with their ids. The current selection is found by its name if no record has its id any more.
 */
export function createAccountChoice<T extends object>(
  records: ServerResource<readonly T[]>,
  [idKey, nameKey]: readonly [id: keyof T, name: keyof T],
  currentReference: () => AccountReference | undefined,
) {
  const idOf = (record: T) => String(record[idKey] ?? '');
  const nameOf = (record: T) => String(record[nameKey] || idOf(record));
  const recordsByKey = computed(() => {
    const ids = new Map(records.value().map(record => [idOf(record), record]));
    const names = new Map<string, T[]>();
    for (const record of ids.values()) names.set(nameOf(record), [...(names.get(nameOf(record)) ?? []), record]);
    return { ids, names };
  });
  const findRecord = ({ id, name }: AccountReference) => {
    const { ids, names } = recordsByKey();
    const [namesake, another] = names.get(name) ?? [];
    return ids.get(id) ?? (another ? undefined : namesake);
  };
  const findCurrentById = (id: string) => (id && currentReference()?.id === id ? currentReference() : undefined);

  const find = (id: string) => {
    const reference = findCurrentById(id);
    return reference ? findRecord(reference) : recordsByKey().ids.get(id);
  };
  const textOf = (id: string) => {
    const record = find(id);
    if (!record) return findCurrentById(id)?.name ?? id;
    const name = nameOf(record);
    return recordsByKey().names.get(name)!.length > 1 ? `${name} (${idOf(record)})` : name;
  };
  return {
    ids: mapResource(records, () => [...recordsByKey().ids.keys()]),
    textOf,
    find,
    /** Whether the records are loading or failed to load, so that `find` returns nothing. */
    isWaiting: computed(() => records.loading() || records.failed()),
    /** The current id of the selected record; empty if there is none. */
    present: computed(() => {
      const reference = currentReference();
      const record = reference && findRecord(reference);
      return record ? idOf(record) : '';
    }),
  };
}

/**
 * Identifies a price, because an item may have one for each validity. Ignores fractions, which saved lines have lost.
 */
const buildPriceId = (itemid: string, { validityperiod, rate }: Pick<InvoiceLine, 'validityperiod' | 'rate'>) =>
  [itemid, validityperiod, wholeNumber(rate)].join(', ');

/** Builds the choice of products for a line of an invoice. */
export const createProductChoice = (
  products: ServerResource<readonly DealerProduct[]>,
  billed: () => InvoiceLine | undefined,
) =>
  createAccountChoice(
    mapResource(products, list => list.map(product => ({ ...product, price: buildPriceId(product.itemid, product) }))),
    ['price', 'itemname'],
    () => {
      const line = billed();
      return line && { id: buildPriceId(line.productid, line), name: line.productname };
    },
  );
