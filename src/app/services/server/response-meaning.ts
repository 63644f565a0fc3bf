/** Servers say in many words how it went. All by which the app tells a yes from a no stand here. */

export const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;
export const isRecord = (value: unknown): value is object => isObject(value) && !Array.isArray(value);

/** Servers say what went wrong under one of these, and leave the others empty, also beside real data. */
const errors = ['Error Message', 'error'];
const messages = ['message', 'Message', ...errors];
const outcomes = ['result', 'status'];
const aroundMessages = ['success', 'status', 'code', 'timestamp', 'path', 'exception', 'trace'];

/** The first of these texts that says something. Lists bring theirs in the first record. */
function saidUnder(keys: string[], value: object) {
  const record = ((Array.isArray(value) ? value[0] : value) ?? {}) as Record<string, unknown>;
  return keys.map(key => record[key]).find((text): text is string => typeof text === 'string' && !!text.trim()) ?? '';
}

/** What an answer tells people. */
export const findMessage = (answer: unknown) => (isObject(answer) ? saidUnder(messages, answer) : String(answer));

/** The same, or what became of a change where there is no message. */
const outcomeIn = (answer: unknown) => findMessage(answer) || (isObject(answer) ? saidUnder(outcomes, answer) : '');

/** What comes in place of a record: a message or the flag of a failure, and nothing that it could be about. */
export function isRefusal(record: object) {
  const keys = Object.keys(record);
  return (
    (keys.some(key => messages.includes(key)) || flagIn(record) === 'false') &&
    keys.every(key => messages.includes(key) || aroundMessages.includes(key))
  );
}

/** Uploads may end with "0 failed" or "no errors". */
const trouble =
  /\b((?<!\b(0|no|without) )(error|fail)|not\b|no (permission|database|connection)|cannot|unable|denied|forbid|unauthori|unavailable|timed? ?out|session expired|try (again|later)|invalid|\w*exception|reject|refus|wrong|unsuc|\w+n['’]t\b)/i;

/** A change that was made may have been the last one for now. */
const limit = /^(?!.*\bsuccess).*\b(exceeded|reached)/is;

/** Some servers write flags as texts. */
const noError = /^(false|no|0)?$/i;

/** Some answer with little more than a flag. */
const flagIn = (answer: object) => ('success' in answer ? String(answer.success) : '');

/** For servers without a fixed word for yes: whether an answer is a no, by its words or by the key they stand under. */
export function looksLikeError(answer: unknown) {
  const texts = isObject(answer) ? [...messages, ...outcomes].map(key => saidUnder([key], answer)) : [String(answer)];
  const isMarked = isObject(answer) && (flagIn(answer) === 'false' || !noError.test(saidUnder(errors, answer)));
  return isMarked || texts.some(text => trouble.test(text) || limit.test(text));
}

const done =
  'saved|stored|persisted|added|inserted|created|generated|submitted|updated|changed|corrected|replaced|assigned|activated|extended|renewed|removed|deleted|done|ok|okay|true';
const shortYes = new RegExp(`^(\\S+\\s+)?(details\\s+)?(${done})\\W*$`, 'i');

/** Longer texts that end with such a word often tell what is missing: "Only active devices can be renewed". */
const isPlainYes = (text: string) => /\bsuc+es/i.test(text) || shortYes.test(text.trim());

/** What was done to nothing, or before. */
const nothingDone = /^(no(?!\.? of\b)|none|nothing)\b|(?<![\w.,:/-])0(?!\w|[.,:]\d| (errors?|failed)\b)|\balready\b/i;

/** Whether an answer is a yes, where nobody knows the server's word for one; nothing where it may stand for either. */
export function isSuccess(answer: unknown) {
  if (looksLikeError(answer)) return false;
  const said = outcomeIn(answer);
  if (isPlainYes(said) || (isObject(answer) && flagIn(answer) === 'true')) return !nothingDone.test(said);
  // A number, or a record without a message, tells nothing.
  return /\p{L}/u.test(findMessage(answer)) ? false : undefined;
}

/** The app's own text for a yes; where it has none, or the server tells of how many it holds, the server's words. */
export function successText(answer: unknown, own?: string) {
  const said = outcomeIn(answer) || 'Success';
  return own === undefined || /\d/.test(said) ? said : own;
}
