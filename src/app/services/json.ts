/** Servers send JSON text inside JSON in places; what cannot be read counts as absent. */
export function parseJson<T>(
  text: string | null | undefined,
  reviver?: Parameters<typeof JSON.parse>[1],
): T | undefined {
  try {
    return text ? (JSON.parse(text, reviver) as T) : undefined;
  } catch {
    return undefined;
  }
}
