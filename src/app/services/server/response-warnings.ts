import { describeResponse } from './describe-response';

const loggedWarnings = new Set<string>();

/** Logs a warning, but never the same one twice, because the same kind of data may arrive again and again. */
export function warnOnce(warning: string) {
  if (loggedWarnings.has(warning)) return;
  loggedWarnings.add(warning);
  console.warn(warning);
}

/**
 * Logs a warning if records from the server seem to use different keys than expected, because users would then see
 * empty rows. We assume so if none of the records has the first expected key, or if more than half of the expected keys
 * are missing from all records. So the first key must be one that servers always send. A few other missing keys are
 * fine, because servers leave out empty values.
 */
export function warnAboutMissingKeys(records: readonly object[], expectedKeys: readonly string[]) {
  if (!records.length) return;
  const missingKeys = expectedKeys.filter(key => !records.some(record => key in record));
  const hasOtherKeys = missingKeys.includes(expectedKeys[0]) || missingKeys.length > expectedKeys.length / 2;
  if (!hasOtherKeys) return;
  const received = describeResponse(records[0]);
  warnOnce(`Unexpected records in a list: ${received}. All records lack ${missingKeys.join(', ')}.`);
}
