/** For comparing names: servers and people differ in capitals, blanks, hyphens and underscores. */
export const plainName = (name: string) => name.replace(/[\s_-]/g, '').toUpperCase();
