/** Normalizes a name so that comparisons ignore case, spaces, hyphens and underscores. */
export const normalizeName = (name: string) => name.replace(/[\s_-]/g, '').toUpperCase();
