/**
 * Returns a function that runs an action unless an action with the same key is still running. Prevents a double click
 * from starting something twice.
 */
export function createExclusiveRunner() {
  const runningKeys = new Set<unknown>();
  return async (key: unknown, action: () => unknown) => {
    if (runningKeys.has(key)) return;
    runningKeys.add(key);
    try {
      await action();
    } finally {
      runningKeys.delete(key);
    }
  };
}
