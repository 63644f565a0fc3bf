/**
 * Whether the published version is newer than the one we have. Compares versions part by part, so "1.10" is newer than
 * "1.9", and "1.0" is the same as "1".
 */
export function isNewer(published: number | string, own: number | string) {
  const publishedNumbers = splitVersion(published);
  const ownNumbers = splitVersion(own);
  for (let i = 0; i < Math.max(publishedNumbers.length, ownNumbers.length); i++) {
    const difference = (publishedNumbers[i] ?? 0) - (ownNumbers[i] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return false;
}

const splitVersion = (version: number | string) => (String(version).match(/\d+/g) ?? []).map(Number);
