/** Normalizes a name for comparison: ignores case, spaces, hyphens and underscores. */
export const normalizeName = (name: string) => name.replace(/[\s_-]/g, '').toUpperCase();
