/** A list whose records are found at once by any of its keys. */
type Table<T, Key extends string> = readonly T[] & {
  /** The records with this value, in the order in which they got it. */
  filterBy(key: Key, value?: string): T[];
  findBy(key: Key, value?: string): T | undefined;
  add(record: T): T;
  remove(record: T): void;
  /** A new value of the key: what `write` makes of the first number that no record has, or had before it was removed. */
  nextUnused(key: Key, write?: (number: number) => string, from?: number): string;
  /** Changes a record, its keys too. Keys are read-only in the records, so that they change here only. */
  update(record: T, change: Partial<T>): void;
};

export function createTable<T extends object, Key extends string>(
  keys: Record<Key, (record: T) => string | undefined>,
): Table<T, Key> {
  const list: T[] = [];
  const index = new Map((Object.keys(keys) as Key[]).map(key => [key, new Map<string, Set<T>>()]));
  const find = (key: Key, value = '') => index.get(key)!.get(value);
  const enter = (record: T, key: Key, value = keys[key](record)) => {
    if (value) index.get(key)!.set(value, (find(key, value) ?? new Set()).add(record));
  };

  return Object.assign(list, {
    of: (key: Key, value?: string) => [...(find(key, value) ?? [])],
    first: (key: Key, value?: string) => find(key, value)?.values().next().value,
    add(record: T) {
      list.push(record);
      index.forEach((_, key) => enter(record, key));
      return record;
    },
    remove(record: T) {
      const at = list.indexOf(record);
      if (at >= 0) list.splice(at, 1);
      index.forEach((_, key) => find(key, keys[key](record))?.delete(record));
    },
    next(key: Key, write: (number: number) => string = String, from = list.length + 1) {
      while (index.get(key)!.has(write(from))) from++;
      return write(from);
    },
    change(record: T, change: Partial<T>) {
      const before = [...index.keys()].map(key => [key, keys[key](record)] as const);
      Object.assign(record, change);
      for (const [key, value] of before) {
        if (value === keys[key](record)) continue;
        find(key, value)?.delete(record);
        enter(record, key);
      }
    },
  });
}
