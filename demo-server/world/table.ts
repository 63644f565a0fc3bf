/** A list of records, with an index for each of its keys. Several records can have the same value for a key. */
type Table<T, Key extends string> = readonly T[] & {
  /** Returns the records with this value, in the order in which they received it, and none for `undefined`. */
  filterBy(key: Key, value?: string): T[];
  /** Returns the first record with this value. */
  findBy(key: Key, value?: string): T | undefined;
  add(record: T): T;
  remove(record: T): void;
  /**
   * Returns a value for the key of a new record, which no other record has or had. By default, that is a number;
   * `format` can turn it into something else.
   */
  nextUnused(key: Key, format?: (number: number) => string, firstNumber?: number): string;
  /** Changes fields of a record. Keys are read-only in the records, because only this method updates the indexes. */
  update(record: T, changes: Partial<T>): void;
};

export function createTable<T extends object, Key extends string>(
  keys: Record<Key, (record: T) => string | undefined>,
): Table<T, Key> {
  const records: T[] = [];
  const keyNames = Object.keys(keys) as Key[];
  const indexes = new Map(keyNames.map(key => [key, new Map<string, Set<T>>()]));

  const recordsWith = (key: Key, value = '') => indexes.get(key)!.get(value);
  const addToIndex = (key: Key, record: T) => {
    const value = keys[key](record);
    if (value) indexes.get(key)!.set(value, (recordsWith(key, value) ?? new Set()).add(record));
  };

  return Object.assign(records, {
    filterBy: (key: Key, value?: string) => [...(recordsWith(key, value) ?? [])],

    findBy: (key: Key, value?: string) => recordsWith(key, value)?.values().next().value,

    add(record: T) {
      records.push(record);
      for (const key of keyNames) addToIndex(key, record);
      return record;
    },

    remove(record: T) {
      const position = records.indexOf(record);
      if (position >= 0) records.splice(position, 1);
      for (const key of keyNames) recordsWith(key, keys[key](record))?.delete(record);
    },

    nextUnused(key: Key, format: (number: number) => string = String, firstNumber = records.length + 1) {
      let number = firstNumber;
      // The index keeps the values of removed records, so they are not used again.
      while (indexes.get(key)!.has(format(number))) number++;
      return format(number);
    },

    update(record: T, changes: Partial<T>) {
      const formerValues = keyNames.map(key => keys[key](record));
      Object.assign(record, changes);
      for (const [i, key] of keyNames.entries()) {
        if (keys[key](record) === formerValues[i]) continue;
        recordsWith(key, formerValues[i])?.delete(record);
        addToIndex(key, record);
      }
    },
  });
}
