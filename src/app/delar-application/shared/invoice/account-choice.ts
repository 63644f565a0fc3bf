import { computed } from '@angular/core';
import { Latest, partOf } from '@app/services/latest';

/**
 * Offers records of the accounts by their ids. Several may share a name, which then stands with the id. What is `held`
 * already is found by its name where no record has its id any more.
 */
export function accountChoice<T extends object>(
  records: Latest<readonly T[]>,
  [idKey, nameKey]: readonly [id: keyof T, name: keyof T],
  held: () => { id: string; name: string } | undefined,
) {
  const idOf = (record: T) => String(record[idKey]);
  const nameOf = (record: T) => String(record[nameKey]);
  const known = computed(() => {
    const [ids, names] = [new Map<string, T>(), new Map<string, T[]>()];
    for (const record of records.value()) {
      ids.set(idOf(record), record);
      names.set(nameOf(record), [...(names.get(nameOf(record)) ?? []), record]);
    }
    return { ids, names };
  });
  const formerName = (id: string) => (held()?.id === id ? held()!.name : undefined);

  const find = (id: string) => {
    const { ids, names } = known();
    const [namesake, another] = names.get(formerName(id) ?? '') ?? [];
    return ids.get(id) ?? (another ? undefined : namesake);
  };
  const textOf = (id: string) => {
    const record = find(id);
    if (!record) return formerName(id) ?? id;
    const name = nameOf(record);
    return known().names.get(name)!.length > 1 ? `${name} (${idOf(record)})` : name;
  };
  return { ids: partOf(records, list => list.map(idOf)), textOf, find };
}
