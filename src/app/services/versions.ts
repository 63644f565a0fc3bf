/** Compares number by number: v1.10 is newer than v1.9, and 1.0 is 1. */
export function isNewer(published: number | string, own: number | string) {
  const [a, b] = [published, own].map(version => (String(version).match(/\d+/g) ?? []).map(Number));
  const at = Array.from({ length: Math.max(a.length, b.length) }, (_, i) => (a[i] ?? 0) - (b[i] ?? 0));
  return (at.find(difference => difference !== 0) ?? 0) > 0;
}
