export const findChangedEntries = <E extends object>(entries: E, initialEntries: E) =>
  Object.fromEntries(
    Object.entries(entries).filter(
      ([key, value]) => JSON.stringify(value) !== JSON.stringify(initialEntries[key as keyof E]),
    ),
  ) as Partial<E>;
