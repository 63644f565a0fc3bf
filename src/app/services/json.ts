/** Servers send JSON text inside JSON in places; what cannot be read counts as absent. */
export function parseJson<T>(text: string | null | undefined): T | undefined {
  try {
    return text ? (JSON.parse(text) as T) : undefined;
  } catch {
    return undefined;
  }
}
