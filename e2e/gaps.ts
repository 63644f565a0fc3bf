import type { Page } from '@playwright/test';

type Row = Record<string, unknown>;

/** Servers leave values out, or write null. From now on all do so in the second and the third record of every list. */
export const leaveGaps = (page: Page) =>
  page.route(/\/(fleettracking|fms|Admin|portal|helpdesk)\//, async route => {
    const response = await route.fetch();
    const text = await response.text();
    await route.fulfill({ response, body: gapsInText(text) });
  });

/** Some servers write JSON into a JSON text. */
function gapsInText(text: string): string {
  if (!/^\s*["[{]/.test(text)) return text;
  const answer: unknown = JSON.parse(text);
  return JSON.stringify(typeof answer === 'string' ? gapsInText(answer) : withGaps(answer));
}

function withGaps(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (!Array.isArray(value))
    return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, withGaps(part)]));
  const name = nameAmong(value);
  return value.map((record, index) => {
    if (name === undefined || index < 1 || index > 2) return withGaps(record);
    if (index === 2) return { [name]: record[name] };
    return Object.fromEntries(Object.keys(record).map(key => [key, key === name ? record[key] : null]));
  });
}

/** The first field that tells the records of a list from each other. */
function nameAmong(list: Row[]) {
  if (!list.every(record => typeof record === 'object' && record !== null && !Array.isArray(record))) return undefined;
  const isName = (key: string) =>
    new Set(list.map(record => record[key]).filter(value => value && typeof value !== 'object')).size === list.length;
  return Object.keys(list[0] ?? {}).find(isName);
}
