/** Has each thing done once at a time: asked for again before it is done, it is not begun anew. */
export function exclusiveRunner() {
  const underWay = new Set<unknown>();
  return async (what: unknown, act: () => unknown) => {
    if (underWay.has(what)) return;
    underWay.add(what);
    try {
      await act();
    } finally {
      underWay.delete(what);
    }
  };
}
