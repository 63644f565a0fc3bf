/**
 * Servers report success and errors in many different forms. This file contains all the rules by which the app
 * distinguishes them.
 */

export const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;
export const isRecord = (value: unknown): value is object => isObject(value) && !Array.isArray(value);

/** Keys of error messages. Successful responses may contain them too, with an empty value. */
const errorKeys = ['Error Message', 'error'];
const messageKeys = ['message', 'Message', ...errorKeys];
const outcomeKeys = ['result', 'status'];
/** Keys that may accompany a message in a response without data. */
const metadataKeys = ['success', 'status', 'code', 'timestamp', 'path', 'exception', 'trace'];

/**
 * Returns the first text under one of the keys, ignoring blank ones, or an empty string. If the response is a list,
 * reads its first record.
 */
function findText(keys: string[], response: object) {
  const firstRecord: unknown = Array.isArray(response) ? response[0] : response;
  const fields = (firstRecord ?? {}) as Record<string, unknown>;
  const isText = (value: unknown): value is string => typeof value === 'string' && !!value.trim();
  return keys.map(key => fields[key]).find(isText) ?? '';
}

/** Returns the server's message for the user, or an empty string. */
export const findMessage = (response: unknown) =>
  isObject(response) ? findText(messageKeys, response) : String(response);

/** Returns the server's message. Without a message, returns the result or the status of the change. */
const findOutcome = (response: unknown) =>
  findMessage(response) || (isObject(response) ? findText(outcomeKeys, response) : '');

/**
 * Whether a record contains only a message or a failure flag, and no data. Servers send such records in place of data.
 */
export function isRefusal(record: object) {
  const keys = Object.keys(record);
  const hasMessageOrFailure = keys.some(key => messageKeys.includes(key)) || getSuccessFlag(record) === 'false';
  return hasMessageOrFailure && keys.every(key => messageKeys.includes(key) || metadataKeys.includes(key));
}

/** Whether a response is a record with data, not a list or a refusal. */
export const isDataRecord = (response: unknown): response is object => isRecord(response) && !isRefusal(response);

/** Words that signal an error. "0 failed" and "no errors" don't count: successful uploads may end with them. */
const errorPattern =
  /\b((?<!\b(0|no|without) )(error|fail)|not\b|no (permission|database|connection)|cannot|unable|denied|forbid|unauthori|unavailable|timed? ?out|session expired|try (again|later)|invalid|\w*exception|reject|refus|wrong|unsuc|\w+n['’]t\b)/i;

/**
 * Matches texts that report a limit as reached, which is an error. Texts that also report success don't match, because
 * the change may have been the last one that the limit allowed.
 */
const limitPattern = /^(?!.*\bsuccess).*\b(exceeded|reached)/is;

/** Values of an `error` key that mean "no error". Some servers write flags as strings. */
const noErrorPattern = /^(false|no|0)?$/i;

/** Returns the `success` flag as a string, or an empty string without one. */
const getSuccessFlag = (response: object) => ('success' in response ? String(response.success) : '');

/**
 * Whether a response reports an error: by its flag, by a text under an error key, or by its wording. For servers
 * without a fixed success text.
 */
export function looksLikeError(response: unknown) {
  if (!isObject(response)) return hasErrorWording(String(response));
  const hasErrorText = !noErrorPattern.test(findText(errorKeys, response));
  if (hasErrorText || getSuccessFlag(response) === 'false') return true;
  return [...messageKeys, ...outcomeKeys].some(key => hasErrorWording(findText([key], response)));
}

const hasErrorWording = (text: string) => errorPattern.test(text) || limitPattern.test(text);

const successWords =
  'saved|stored|persisted|added|inserted|created|generated|submitted|updated|changed|corrected|replaced|assigned|activated|extended|renewed|removed|deleted|done|ok|okay|true';
/**
 * Matches short texts such as "Details saved". Longer texts that end with such a word often describe a problem: "Only
 * active devices can be renewed".
 */
const shortSuccessPattern = new RegExp(`^(\\S+\\s+)?(details\\s+)?(${successWords})\\W*$`, 'i');

/** Whether a text reports success: it contains "success", even misspelt, or is a short text such as "Details saved". */
const hasSuccessWording = (text: string) => /\bsuc+es/i.test(text) || shortSuccessPattern.test(text.trim());

/** Matches texts which say that nothing was changed: "0 devices updated", "Already activated". */
const nothingChangedPattern =
  /^(no(?!\.? of\b)|none|nothing)\b|(?<![\w.,:/-])0(?!\w|[.,:]\d| (errors?|failed)\b)|\balready\b/i;

/** Whether a response reports success, judged by its wording. Returns `undefined` if the wording is unclear. */
export function isSuccess(response: unknown) {
  if (looksLikeError(response)) return false;
  const outcome = findOutcome(response);
  const reportsSuccess = hasSuccessWording(outcome) || (isObject(response) && getSuccessFlag(response) === 'true');
  if (reportsSuccess) return !nothingChangedPattern.test(outcome);
  // Any other message in words counts as a refusal. A number, or a record without a message, could mean either.
  const hasWords = /\p{L}/u.test(findMessage(response));
  return hasWords ? false : undefined;
}

/** Returns the text to show after a success: `defaultText`, or the server's own text if that contains a number. */
export function getSuccessText(response: unknown, defaultText?: string) {
  const serverText = findOutcome(response) || 'Success';
  const containsNumber = /\d/.test(serverText);
  return defaultText === undefined || containsNumber ? serverText : defaultText;
}
