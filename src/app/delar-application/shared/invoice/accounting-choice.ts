import { computed } from '@angular/core';
import { ServerResource, mapResource } from '@app/services/server-resource';
import { DealerProduct, InvoiceLine, parseWholeNumber } from './invoice-kinds';

/**
 * Points to a record in the accounting system. The ID may be out of date, in which case we look up the record by name.
 */
interface AccountingReference {
  id: string;
  name: string;
}

/** Returns the ID of the record that a mapping points to, or the record's name if the mapping has no ID. */
export const getIdOrName = (id: string, name: string) => String(id || name || '');

/**
 * Creates the options for a field that selects a record from the accounting system. Records that share a name are shown
 * with their IDs. If the current record's ID no longer exists, we fall back to the record with the same name, provided
 * there's only one.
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
    // The name can be missing despite its type, because servers may leave it out.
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
    /** Whether the records are still loading or failed to load, in which case `findRecord` may find nothing. */
    isUnavailable: computed(() => records.loading() || records.failed()),
    /**
     * ID of the record that `currentReference` points to, or empty if we can't find it. May differ from the ID in the
     * reference, because we also look up records by name.
     */
    currentId: computed(() => {
      const record = findCurrentRecord();
      return record ? getId(record) : '';
    }),
  };
}

/**
 * Builds an ID for a product at a specific price. The product ID isn't enough, because the price depends on the
 * validity period. We ignore the decimals of the rate because saved lines don't have them.
 */
const buildProductAndPriceId = (
  itemid: string,
  { validityperiod, rate }: Pick<InvoiceLine, 'validityperiod' | 'rate'>,
) => [itemid, validityperiod, parseWholeNumber(rate)].join(', ');

/** Creates the product options for an invoice line. */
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
