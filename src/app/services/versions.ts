/**
 * Whether a published version is newer than the app's own. Compares the numbers: 1.10 is newer than 1.9, and 1.0 equals
 * 1.
 */
export function isNewer(published: number | string, own: number | string) {
  const [a, b] = [published, own].map(version => (String(version).match(/\d+/g) ?? []).map(Number));
  const differences = Array.from({ length: Math.max(a.length, b.length) }, (_, i) => (a[i] ?? 0) - (b[i] ?? 0));
  return (differences.find(difference => difference !== 0) ?? 0) > 0;
}
