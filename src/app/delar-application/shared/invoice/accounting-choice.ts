import { computed } from '@angular/core';
import { ServerResource, mapResource } from '@app/services/server-resource';
import { DealerProduct, InvoiceLine, parseWholeNumber } from './invoice-kinds';

/** Identifies a record of the accounting system. The id may be out of date. */
interface AccountingReference {
  id: string;
  name: string;
}

/** Returns the id of the record that a mapping refers to, or the record's name if the mapping contains no id. */
export const getIdOrName = (id: string, name: string) => String(id || name || '');

/**
 * Creates the choices of a field that selects a record of the accounting system. Records that share a name are shown
 * with their ids. The current selection is found by its name if no record has its id any more.
 */
export function createAccountingChoice<T extends object>(
  records: ServerResource<readonly T[]>,
  [idKey, nameKey]: readonly [id: keyof T, name: keyof T],
  currentReference: () => AccountingReference | undefined,
) {
  const getId = (record: T) => String(record[idKey] ?? '');
  const getName = (record: T) => String(record[nameKey] || getId(record));

  const recordsById = computed(() => new Map(records.value().map(record => [getId(record), record])));
  const recordsByName = computed(() => {
    const groups = new Map<string, T[]>();
    for (const record of recordsById().values()) {
      const name = getName(record);
      groups.set(name, [...(groups.get(name) ?? []), record]);
    }
    return groups;
  });

  const findCurrentRecord = () => {
    const reference = currentReference();
    if (!reference) return undefined;
    const recordWithId = recordsById().get(reference.id);
    if (recordWithId) return recordWithId;
    const recordsWithName = recordsByName().get(reference.name) ?? [];
    return recordsWithName.length === 1 ? recordsWithName[0] : undefined;
  };
  const isCurrentId = (id: string) => !!id && currentReference()?.id === id;

  const findRecord = (id: string) => (isCurrentId(id) ? findCurrentRecord() : recordsById().get(id));
  const textOf = (id: string) => {
    const record = findRecord(id);
    // Servers may leave out the name.
    const storedName = isCurrentId(id) ? currentReference()?.name : undefined;
    if (!record) return storedName ?? id;
    const name = getName(record);
    const isNameUnique = recordsByName().get(name)!.length === 1;
    return isNameUnique ? name : `${name} (${getId(record)})`;
  };

  return {
    ids: mapResource(records, () => [...recordsById().keys()]),
    textOf,
    findRecord,
    /** Whether the records are loading or failed to load, so that `findRecord` returns nothing. */
    isUnavailable: computed(() => records.loading() || records.failed()),
    /** Id of the selected record, which may differ from the id in the reference; empty if there is no such record. */
    currentId: computed(() => {
      const record = findCurrentRecord();
      return record ? getId(record) : '';
    }),
  };
}

/**
 * Returns an id for a product at one price. The product's own id is not enough, because a product has a price for each
 * validity period. Only the whole part of the rate is used, because saved lines lack the decimals.
 */
const buildProductAndPriceId = (
  itemid: string,
  { validityperiod, rate }: Pick<InvoiceLine, 'validityperiod' | 'rate'>,
) => [itemid, validityperiod, parseWholeNumber(rate)].join(', ');

/** Creates the choice of products for a line of an invoice. */
export function createProductChoice(
  products: ServerResource<readonly DealerProduct[]>,
  invoiceLine: () => InvoiceLine | undefined,
) {
  const productsWithId = mapResource(products, list =>
    list.map(product => ({ ...product, productAndPriceId: buildProductAndPriceId(product.itemid, product) })),
  );
  const getCurrentProduct = () => {
    const line = invoiceLine();
    return line && { id: buildProductAndPriceId(line.productid, line), name: line.productname };
  };
  return createAccountingChoice(productsWithId, ['productAndPriceId', 'itemname'], getCurrentProduct);
}
