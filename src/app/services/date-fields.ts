/** Works around unexpected behaviour of browsers and Angular's forms with date and time fields. */
export function fixDateFields() {
  document.addEventListener('animationstart', keepUntouched, true);
  document.addEventListener('focusout', completeYear, true);
  document.addEventListener('keydown', event => event.key === 'Enter' && completeYear(event), true);
  document.addEventListener('keyup', reportClearedField, true);
  if (navigator.userAgent.includes('Firefox')) applyLastDigits();
}

const dateFields = 'input[type^=date]';
const dateAndTimeFields = 'input:is([type^=date], [type=time])';

/** Fields that contain an incomplete date. */
const incompleteFields = new WeakSet<EventTarget>();

/**
 * Keeps date fields untouched until the user edits them. Angular's forms detect incomplete dates by an animation, and
 * mark a field as edited at each of its events, also when the field appears. So popups would warn about unsaved
 * changes, and keep yesterday's date after midnight. Stops these events, unless the user has just made a date complete
 * or incomplete. Needed with Angular 22.3.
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
 * Changes the year 25 to 2025. Browsers take a year of two digits literally. Needed with Chromium 156 and Firefox 153.
 */
function completeYear({ target }: Event) {
  const field = target as HTMLInputElement;
  // The value of a field is "0025-03-01" after the user has typed the year 25.
  const hasShortYear = field.matches(dateFields) && field.value.startsWith('00');
  if (!hasShortYear) return;
  field.value = `20${field.value.slice(2)}`;
  notifyForm(field);
}

/**
 * Informs the form when a field was cleared. Browsers fire no event when the last part of a date or time is deleted, so
 * the form would keep the previous value and report it as incomplete. Needed with Chromium 156.
 */
function reportClearedField({ key, target }: KeyboardEvent) {
  const field = target as HTMLInputElement;
  if (!['Backspace', 'Delete'].includes(key) || !field.matches(dateAndTimeFields)) return;
  // The value of an incomplete date is empty too.
  const isEmpty = !field.value && !field.validity.badInput;
  if (isEmpty) notifyForm(field);
}

const notifyForm = (field: HTMLInputElement) => field.dispatchEvent(new Event('input', { bubbles: true }));

/**
 * Applies the last typed digits when the user presses Enter. After a year such as 25 or a month such as 1, Firefox
 * waits for more digits until the field loses the focus, so Enter would submit the previous date. Otherwise, the key is
 * left to the browser, because it may open the calendar. Needed with Firefox 153.
 */
function applyLastDigits() {
  let isWaitingForDigits = false;
  const handleKey = ({ key, target }: KeyboardEvent) => {
    const field = target as HTMLElement;
    const mustApplyDigits = key === 'Enter' && isWaitingForDigits && field.matches(dateAndTimeFields);
    if (mustApplyDigits) {
      // The field applies its digits when it loses the focus.
      field.blur();
      field.focus();
    }
    isWaitingForDigits = /^\d$/.test(key);
  };
  document.addEventListener('keydown', handleKey, true);
  document.addEventListener('input', () => (isWaitingForDigits = false), true);
}
