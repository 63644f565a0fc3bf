/** For comparing names: servers and people differ in capitals, blanks, hyphens and underscores. */
export const normalizeName = (name: string) => name.replace(/[\s_-]/g, '').toUpperCase();
