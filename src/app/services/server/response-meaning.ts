/**
 * Servers report success and failure in many different ways. This file contains the general rules for telling them
 * apart.
 */

export const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;
export const isRecord = (value: unknown): value is object => isObject(value) && !Array.isArray(value);

/** Keys of error messages. Successful responses may contain them too, either empty or with a value such as "false". */
const errorKeys = ['Error Message', 'error'];
const messageKeys = ['message', 'Message', ...errorKeys];
const outcomeKeys = ['result', 'status'];
/** Keys that may accompany a message in a response without data. */
const metadataKeys = ['success', 'status', 'code', 'timestamp', 'path', 'exception', 'trace'];

/**
 * Returns the first non-blank text under any of the keys, or an empty string if there is none. For a list, only its
 * first record is searched.
 */
function findText(keys: string[], response: object) {
  const firstRecord: unknown = Array.isArray(response) ? response[0] : response;
  const fields = (firstRecord ?? {}) as Record<string, unknown>;
  const isText = (value: unknown): value is string => typeof value === 'string' && !!value.trim();
  return keys.map(key => fields[key]).find(isText) ?? '';
}

/**
 * Returns the message in a response, or an empty string if there is none. A response that isn't an object is the
 * message itself.
 */
export const findMessage = (response: unknown) =>
  isObject(response) ? findText(messageKeys, response) : String(response);

/** Returns the server's message. If there is none, falls back to the `result` or `status` text. */
const findOutcome = (response: unknown) =>
  findMessage(response) || (isObject(response) ? findText(outcomeKeys, response) : '');

/**
 * Whether a record contains just a message or a failure flag, but no data. Servers send such records instead of the
 * requested data.
 */
export function isRefusal(record: object) {
  const keys = Object.keys(record);
  const hasMessageOrFailure = keys.some(key => messageKeys.includes(key)) || getSuccessFlag(record) === 'false';
  return hasMessageOrFailure && keys.every(key => messageKeys.includes(key) || metadataKeys.includes(key));
}

/** Whether a response is a record, and not a list or a refusal. An empty record counts too. */
export const isDataRecord = (response: unknown): response is object => isRecord(response) && !isRefusal(response);

/**
 * Wording that signals an error. "0 failed" and "no errors" don't count, because successful uploads may report them.
 */
const errorPattern =
  /\b((?<!\b(0|no|without) )(error|fail)|not\b|no (permission|database|connection)|cannot|unable|denied|forbid|unauthori|unavailable|timed? ?out|session expired|try (again|later)|invalid|\w*exception|reject|refus|wrong|unsuc|\w+n['’]t\b)/i;

/**
 * Matches messages saying that a limit was reached or exceeded, which is an error. Messages that also contain "success"
 * don't match, because the change may have been the last one that the limit allowed.
 */
const limitPattern = /^(?!.*\bsuccess).*\b(exceeded|reached)/is;

/** Values of an `error` key that mean "no error". Some servers write flags as strings. */
const noErrorPattern = /^(false|no|0)?$/i;

/** Returns the `success` flag as a string, or an empty string if there is none. */
const getSuccessFlag = (response: object) => ('success' in response ? String(response.success) : '');

/**
 * Whether a response reports an error, judging by its `success` flag, its error keys and its wording. Meant for
 * requests whose exact success text we don't know.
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
 * Matches short messages such as "Details saved". Longer ones that end in one of the `successWords` often describe a
 * problem, e.g. "Only active devices can be renewed".
 */
const shortSuccessPattern = new RegExp(`^(\\S+\\s+)?(details\\s+)?(${successWords})\\W*$`, 'i');

/**
 * Whether a text reports success: it contains "success" (or a misspelling such as "sucess"), or it's a short message
 * such as "Details saved".
 */
const hasSuccessWording = (text: string) => /\bsuc+es/i.test(text) || shortSuccessPattern.test(text.trim());

/** Matches messages saying that nothing was changed, such as "0 devices updated" or "Already activated". */
const nothingChangedPattern =
  /^(no(?!\.? of\b)|none|nothing)\b|(?<![\w.,:/-])0(?!\w|[.,:]\d| (errors?|failed)\b)|\balready\b/i;

/**
 * Whether a response reports success, judging by its wording and its `success` flag. Returns `undefined` if that's
 * unclear.
 */
export function isSuccess(response: unknown) {
  if (looksLikeError(response)) return false;
  const outcome = findOutcome(response);
  const reportsSuccess = hasSuccessWording(outcome) || (isObject(response) && getSuccessFlag(response) === 'true');
  if (reportsSuccess) return !nothingChangedPattern.test(outcome);
  // Treat any other message that contains words as a refusal. A bare number, or a record without a message, could mean
  // either.
  const hasWords = /\p{L}/u.test(findMessage(response));
  return hasWords ? false : undefined;
}

/**
 * Returns the message to show after a success. That's normally `defaultText`, but we use the server's own text if it
 * contains a number or there's no default.
 */
export function getSuccessText(response: unknown, defaultText?: string) {
  const serverText = findOutcome(response) || 'Success';
  const containsNumber = /\d/.test(serverText);
  return defaultText === undefined || containsNumber ? serverText : defaultText;
}
