/** Mends what browsers and Angular's forms do with dates, and nobody expects. */
export function helpDateFields() {
  document.addEventListener('animationstart', keepUntouched, true);
  document.addEventListener('focusout', writeYearInFull, true);
  document.addEventListener('keydown', event => event.key === 'Enter' && writeYearInFull(event), true);
  document.addEventListener('keyup', tellOfNone, true);
  if (navigator.userAgent.includes('Firefox')) takeLastDigits();
}

const daysAndTimes = 'input:is([type^=date], [type=time])';
const halfTyped = new WeakSet<EventTarget>();

/**
 * Angular's forms take a date field for edited as soon as it appears. Popups would ask before they close, and propose
 * yesterday after midnight. Only half a date that comes or goes is news to them. Needed with Angular 22.3.
 */
function keepUntouched(event: AnimationEvent) {
  if (!['ng-valid', 'ng-invalid'].includes(event.animationName)) return;
  const field = event.target as HTMLInputElement;
  const { badInput } = field.validity;
  if (field !== document.activeElement || badInput === halfTyped.has(field)) event.stopPropagation();
  if (badInput) halfTyped.add(field);
  else halfTyped.delete(field);
}

/**
 * Browsers take 12/25/25 for a day of the year 25, and nobody means that. Needed with Chromium 156 and Firefox 153.
 */
function writeYearInFull({ target }: Event) {
  const field = target as HTMLInputElement;
  if (!field.matches('input[type^=date]') || !field.value.startsWith('00')) return;
  field.value = `20${field.value.slice(2)}`;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/**
 * Browsers say nothing when the last part of a day or a time is deleted. Forms would keep what stood there before, and
 * ask to complete it. Needed with Chromium 156.
 */
function tellOfNone({ key, target }: KeyboardEvent) {
  const field = target as HTMLInputElement;
  if (!['Backspace', 'Delete'].includes(key) || !field.matches(daysAndTimes)) return;
  if (!field.value && !field.validity.badInput) field.dispatchEvent(new Event('input', { bubbles: true }));
}

/**
 * After a year like 25 or a month like 1, Firefox waits for more digits until the field is left, and the Enter key would
 * send the day from before. Where no digits wait, that key may be meant for its calendar. Needed with Firefox 153.
 */
function takeLastDigits() {
  let isWaiting = false;
  const onKey = ({ key, target }: KeyboardEvent) => {
    const field = target as HTMLElement;
    if (key === 'Enter' && isWaiting && field.matches(daysAndTimes)) {
      field.blur();
      field.focus();
    }
    isWaiting = /^\d$/.test(key);
  };
  document.addEventListener('keydown', onKey, true);
  document.addEventListener('input', () => (isWaiting = false), true);
}
