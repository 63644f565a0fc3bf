import type { Page } from '@playwright/test';

type Row = Record<string, unknown>;

/**
 * Simulates servers that omit values or send null. In every list they send from now on, the second record has null for
 * everything but its name, and the third record has nothing but its name. Lists whose records have no unique name stay
 * as they are.
 */
export const omitValues = (page: Page) =>
  page.route(/\/(fleettracking|fms|Admin|portal|helpdesk)\//, async route => {
    const response = await route.fetch();
    const text = await response.text();
    await route.fulfill({ response, body: omitValuesInText(text) });
  });

/** Some servers send JSON inside a JSON string, so this function calls itself to unwrap it. */
function omitValuesInText(text: string): string {
  const isJson = /^\s*["[{]/.test(text);
  if (!isJson) return text;
  const body: unknown = JSON.parse(text);
  return JSON.stringify(typeof body === 'string' ? omitValuesInText(body) : omitValuesInLists(body));
}

function omitValuesInLists(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (!Array.isArray(value))
    return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, omitValuesInLists(part)]));
  const nameKey = findNameKey(value);
  return value.map((record, index) => {
    if (nameKey === undefined || index < 1 || index > 2) return omitValuesInLists(record);
    if (index === 2) return { [nameKey]: record[nameKey] };
    return Object.fromEntries(Object.keys(record).map(key => [key, key === nameKey ? record[key] : null]));
  });
}

/**
 * Returns the first key that has a different, non-empty text or number in every record. We treat this value as the
 * record's name. Returns `undefined` if there is no such key, or if the list contains anything but records.
 */
function findNameKey(list: Row[]) {
  if (!list.every(record => typeof record === 'object' && record !== null && !Array.isArray(record))) return undefined;
  const isUnique = (key: string) => {
    const values = list.map(record => record[key]).filter(value => value && typeof value !== 'object');
    return new Set(values).size === list.length;
  };
  return Object.keys(list[0] ?? {}).find(isUnique);
}
