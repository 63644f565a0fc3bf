import { describeResponse } from './describe-response';

const loggedWarnings = new Set<string>();

/** Logs a warning, unless the same one was logged before: pages load their data again and again. */
export function warnOnce(warning: string) {
  if (loggedWarnings.has(warning)) return;
  loggedWarnings.add(warning);
  console.warn(warning);
}

/**
 * Logs a warning if the records in a response seem to have other keys than expected, because users then see a list
 * without data. That is the case if all records lack the first expected key, which must identify them, or more than half
 * of the keys. A few keys may be missing, because servers leave out empty values.
 */
export function warnAboutMissingKeys(records: readonly object[], expectedKeys: readonly string[]) {
  if (!records.length) return;
  const missingKeys = expectedKeys.filter(key => !records.some(record => key in record));
  const hasOtherKeys = missingKeys.includes(expectedKeys[0]) || missingKeys.length > expectedKeys.length / 2;
  if (!hasOtherKeys) return;
  const received = describeResponse(records[0]);
  warnOnce(`Unexpected records in a list: ${received}. All records lack ${missingKeys.join(', ')}.`);
}
