import { computed } from '@angular/core';
import { ServerResource, mapResource } from '@app/services/server-resource';
import { DealerProduct, InvoiceLine, wholeNumber } from './invoice-kinds';

interface AccountReference {
  id: string;
  name: string;
}

/** Some mappings lack the id, and go by the name. */
export const mappedAs = (id: string, name: string): AccountReference => ({ id: String(id || name || ''), name });

/**
 * Offers records of the accounts by their ids. Several may share a name, which then stands with the id. What is `held`
 * already is found by its name where no record has its id any more.
 */
export function accountChoice<T extends object>(
  records: ServerResource<readonly T[]>,
  [idKey, nameKey]: readonly [id: keyof T, name: keyof T],
  held: () => AccountReference | undefined,
) {
  const idOf = (record: T) => String(record[idKey] ?? '');
  const nameOf = (record: T) => String(record[nameKey] || idOf(record));
  const known = computed(() => {
    const ids = new Map(records.value().map(record => [idOf(record), record]));
    const names = new Map<string, T[]>();
    for (const record of ids.values()) names.set(nameOf(record), [...(names.get(nameOf(record)) ?? []), record]);
    return { ids, names };
  });
  const match = ({ id, name }: AccountReference) => {
    const { ids, names } = known();
    const [namesake, another] = names.get(name) ?? [];
    return ids.get(id) ?? (another ? undefined : namesake);
  };
  const heldAs = (id: string) => (id && held()?.id === id ? held() : undefined);

  const find = (id: string) => {
    const former = heldAs(id);
    return former ? match(former) : known().ids.get(id);
  };
  const textOf = (id: string) => {
    const record = find(id);
    if (!record) return heldAs(id)?.name ?? id;
    const name = nameOf(record);
    return known().names.get(name)!.length > 1 ? `${name} (${idOf(record)})` : name;
  };
  return {
    ids: mapResource(records, () => [...known().ids.keys()]),
    textOf,
    find,
    /** Whether the records are on their way, or did not come. Until then nothing can be found. */
    isWaiting: computed(() => records.loading() || records.failed()),
    /** The id of what is held, as the accounts have it now. */
    present: computed(() => {
      const former = held();
      const record = former && match(former);
      return record ? idOf(record) : '';
    }),
  };
}

/** One item may have a price for each validity. A saved line has lost the fraction of its rate. */
const buildPriceId = (itemid: string, { validityperiod, rate }: Pick<InvoiceLine, 'validityperiod' | 'rate'>) =>
  [itemid, validityperiod, wholeNumber(rate)].join(', ');

/** Offers what a line of an invoice can be billed as. */
export const createProductChoice = (
  products: ServerResource<readonly DealerProduct[]>,
  billed: () => InvoiceLine | undefined,
) =>
  accountChoice(
    mapResource(products, list => list.map(product => ({ ...product, price: buildPriceId(product.itemid, product) }))),
    ['price', 'itemname'],
    () => {
      const line = billed();
      return line && { id: buildPriceId(line.productid, line), name: line.productname };
    },
  );
