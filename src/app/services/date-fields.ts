/** Works around browser and Angular quirks in date and time fields. */
export function fixDateFields() {
  document.addEventListener('animationstart', keepUntouched, true);
  document.addEventListener('focusout', completeYear, true);
  document.addEventListener('keydown', event => event.key === 'Enter' && completeYear(event), true);
  document.addEventListener('keyup', reportClearedField, true);
  if (navigator.userAgent.includes('Firefox')) applyLastDigits();
}

const dateFields = 'input[type^=date]';
const dateAndTimeFields = 'input:is([type^=date], [type=time])';

/** Fields whose date or time is incomplete. */
const incompleteFields = new WeakSet<EventTarget>();

/**
 * Keeps Angular from marking date fields as edited before the user has touched them. Angular detects incomplete dates
 * through CSS animation events, and marks the field as edited on each of them, even when the field first appears.
 * Popups would then warn about unsaved changes, and keep yesterday's date after midnight. So we stop these events,
 * unless the user has just made a date complete or incomplete. Needed with Angular 22.3.
 */
function keepUntouched(event: AnimationEvent) {
  const isFromAngular = ['ng-valid', 'ng-invalid'].includes(event.animationName);
  if (!isFromAngular) return;
  const field = event.target as HTMLInputElement;
  const isIncomplete = field.validity.badInput;
  const wasIncomplete = incompleteFields.has(field);
  const wasEdited = field === document.activeElement && isIncomplete !== wasIncomplete;
  if (!wasEdited) event.stopPropagation();

  if (isIncomplete) incompleteFields.add(field);
  else incompleteFields.delete(field);
}

/**
 * Expands a two-digit year, because browsers take 25 to mean the year 25, not 2025. Needed with Chromium 156 and
 * Firefox 153.
 */
function completeYear({ target }: Event) {
  const field = target as HTMLInputElement;
  // If the user types 25 as the year, the field's value is "0025-03-01".
  const hasShortYear = field.matches(dateFields) && field.value.startsWith('00');
  if (!hasShortYear) return;
  field.value = `20${field.value.slice(2)}`;
  notifyForm(field);
}

/**
 * Tells the form when a field has been cleared. Chromium doesn't fire an event when the user deletes the last part of a
 * date or time, so the form would keep the previous value and report it as incomplete. Needed with Chromium 156.
 */
function reportClearedField({ key, target }: KeyboardEvent) {
  const field = target as HTMLInputElement;
  if (!['Backspace', 'Delete'].includes(key) || !field.matches(dateAndTimeFields)) return;
  // An incomplete date has an empty value too, so also check `badInput`.
  const isEmpty = !field.value && !field.validity.badInput;
  if (isEmpty) notifyForm(field);
}

const notifyForm = (field: HTMLInputElement) => field.dispatchEvent(new Event('input', { bubbles: true }));

/**
 * When the user presses Enter, applies the digits they've just typed. After a year such as 25 or a month such as 1,
 * Firefox waits for more digits until the field loses focus, so Enter would submit the previous date. If there are no
 * such digits, we leave the key to the browser, because it may open the calendar. Needed with Firefox 153.
 */
function applyLastDigits() {
  let isWaitingForDigits = false;
  const handleKey = ({ key, target }: KeyboardEvent) => {
    const field = target as HTMLElement;
    const mustApplyDigits = key === 'Enter' && isWaitingForDigits && field.matches(dateAndTimeFields);
    if (mustApplyDigits) {
      // Firefox applies the digits when the field loses focus.
      field.blur();
      field.focus();
    }
    isWaitingForDigits = /^\d$/.test(key);
  };
  document.addEventListener('keydown', handleKey, true);
  document.addEventListener('input', () => (isWaitingForDigits = false), true);
}
