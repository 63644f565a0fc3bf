/** A list of records with an index for each of its keys. Several records can have the same value for a key. */
type Table<T, Key extends string> = readonly T[] & {
  /** Returns the records with this value, in the order in which they got it. Returns an empty list for `undefined`. */
  filterBy(key: Key, value?: string): T[];
  /** Returns the first record with this value. */
  findBy(key: Key, value?: string): T | undefined;
  add(record: T): T;
  remove(record: T): void;
  /**
   * Returns a value for this key that no record has ever had, for use in a new record. It's a plain number unless
   * `format` turns it into something else.
   */
  nextUnused(key: Key, format?: (number: number) => string, firstNumber?: number): string;
  /**
   * Changes fields of a record and updates the indexes. Most keys are read-only in the records themselves, because
   * assigning them directly would leave the indexes out of date.
   */
  update(record: T, changes: Partial<T>): void;
};

export function createTable<T extends object, Key extends string>(
  keyGetters: Record<Key, (record: T) => string | undefined>,
): Table<T, Key> {
  const records: T[] = [];
  const keyNames = Object.keys(keyGetters) as Key[];
  const indexes = new Map(keyNames.map(key => [key, new Map<string, Set<T>>()]));

  const findRecords = (key: Key, value = '') => indexes.get(key)!.get(value);
  const addToIndex = (key: Key, record: T) => {
    const value = keyGetters[key](record);
    if (!value) return;
    const recordsWithValue = findRecords(key, value) ?? new Set();
    indexes.get(key)!.set(value, recordsWithValue.add(record));
  };

  return Object.assign(records, {
    filterBy: (key: Key, value?: string) => [...(findRecords(key, value) ?? [])],

    findBy: (key: Key, value?: string) => findRecords(key, value)?.values().next().value,

    add(record: T) {
      records.push(record);
      for (const key of keyNames) addToIndex(key, record);
      return record;
    },

    remove(record: T) {
      const position = records.indexOf(record);
      if (position >= 0) records.splice(position, 1);
      for (const key of keyNames) findRecords(key, keyGetters[key](record))?.delete(record);
    },

    nextUnused(key: Key, format: (number: number) => string = String, firstNumber = records.length + 1) {
      let number = firstNumber;
      // The index still contains the values of removed records, so they're never reused.
      while (indexes.get(key)!.has(format(number))) number++;
      return format(number);
    },

    update(record: T, changes: Partial<T>) {
      const previousValues = keyNames.map(key => keyGetters[key](record));
      Object.assign(record, changes);
      for (const [i, key] of keyNames.entries()) {
        if (keyGetters[key](record) === previousValues[i]) continue;
        findRecords(key, previousValues[i])?.delete(record);
        addToIndex(key, record);
      }
    },
  });
}
