export const searches = {
  'Imei Number': { holder: 'Enter the Imei Number ', maxNum: 15 },
  'Mobile Number': { holder: 'Enter the Mobile Number ', maxNum: 10 },
  Company: { holder: 'Search Company ', maxNum: 30 },
} as const;

export type SearchMode = keyof typeof searches;

/** What an entry is taken for: an IMEI by its length, whatever the mode; nothing when it fits no search. */
export function searchFor(entry: string, mode: SearchMode): SearchMode | undefined {
  if (entry.length === 15) return 'Imei Number';
  if (entry.length === 10 && mode === 'Mobile Number') return mode;
  return mode === 'Company' ? mode : undefined;
}
