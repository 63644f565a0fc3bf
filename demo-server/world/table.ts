/** A list whose records are found at once by any of its keys. */
export type Table<T, Key extends string> = readonly T[] & {
  /** The records with this value, in the order in which they got it. */
  of(key: Key, value?: string): T[];
  first(key: Key, value?: string): T | undefined;
  add(record: T): T;
  remove(record: T): void;
  /** Changes a record, its keys too. Keys are read-only in the records, so that they change here only. */
  change(record: T, change: Partial<T>): void;
};

export function createTable<T extends object, Key extends string>(
  keys: Record<Key, (record: T) => string | undefined>,
): Table<T, Key> {
  const list: T[] = [];
  const index = new Map((Object.keys(keys) as Key[]).map(key => [key, new Map<string, Set<T>>()]));
  const find = (key: Key, value = '') => index.get(key)!.get(value);
  const enter = (record: T) =>
    index.forEach((places, key) => {
      const value = keys[key](record);
      if (value) places.set(value, (places.get(value) ?? new Set()).add(record));
    });
  const leave = (record: T) => index.forEach((_, key) => find(key, keys[key](record))?.delete(record));

  return Object.assign(list, {
    of: (key: Key, value?: string) => [...(find(key, value) ?? [])],
    first: (key: Key, value?: string) => find(key, value)?.values().next().value,
    add(record: T) {
      list.push(record);
      enter(record);
      return record;
    },
    remove(record: T) {
      const at = list.indexOf(record);
      if (at >= 0) list.splice(at, 1);
      leave(record);
    },
    change(record: T, change: Partial<T>) {
      leave(record);
      Object.assign(record, change);
      enter(record);
    },
  });
}
