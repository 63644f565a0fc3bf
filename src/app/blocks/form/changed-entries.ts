/** What somebody has entered in the place of what the fields began with. */
export const changedEntries = <E extends object>(entries: E, begun: E) =>
  Object.fromEntries(
    Object.entries(entries).filter(([key, value]) => JSON.stringify(value) !== JSON.stringify(begun[key as keyof E])),
  ) as Partial<E>;
