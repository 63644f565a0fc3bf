import { provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { initialize, setAssetPath as setControlsPath } from '@ionic/core/components';
import { addIcons, setAssetPath as setIconsPath } from 'ionicons/components';

const config = {
  mode: 'md',
  useSetInputAPI: true,
  hardwareBackButton: true,
  animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
} as const;

/** Ionic as its own `provideIonicAngular` sets it up, but for the popups, which come later. */
export const provideControls = () => [
  { provide: ConfigToken, useValue: config },
  AngularDelegate,
  provideAppInitializer(() => {
    // Until all icons have come in one file, each is fetched by its name. Ionic's controls bring a copy of the icon
    // element, and the page uses whichever copy comes first.
    setControlsPath(document.baseURI);
    setIconsPath(document.baseURI);
    document.documentElement.classList.add('ion-ce');
    initialize(config);
    document.addEventListener('animationstart', keepUntouched, true);
    document.addEventListener('focusout', writeYearInFull, true);
    document.addEventListener('keydown', event => event.key === 'Enter' && writeYearInFull(event), true);
    if (navigator.userAgent.includes('Firefox')) takeLastDigits();
  }),
];

/** Brings all icons at once. An icon whose own file gets lost would never ask for it again. */
export async function loadIcons() {
  addIcons(await import('./icons'));
  for (const icon of document.querySelectorAll<HTMLElement & { loadIcon(): void }>('ion-icon:defined')) {
    const picture = () => icon.shadowRoot!.querySelector('svg');
    if (picture()) continue;
    icon.loadIcon();
    // Its own file may still be on the way. If that gets lost now, it takes the picture away again.
    const restore = new MutationObserver(() => picture() || icon.loadIcon());
    restore.observe(icon.shadowRoot!, { childList: true, subtree: true });
  }
}

const halfTyped = new WeakSet<EventTarget>();

/**
 * Angular's forms take a date field for edited as soon as it appears. Popups would ask before they close, and propose
 * yesterday after midnight. Only half a date that comes or goes is news to them.
 */
function keepUntouched(event: AnimationEvent) {
  if (!['ng-valid', 'ng-invalid'].includes(event.animationName)) return;
  const field = event.target as HTMLInputElement;
  const { badInput } = field.validity;
  if (field !== document.activeElement || badInput === halfTyped.has(field)) event.stopPropagation();
  if (badInput) halfTyped.add(field);
  else halfTyped.delete(field);
}

/** Browsers take 12/25/25 for a day of the year 25, and nobody means that. */
function writeYearInFull({ target }: Event) {
  const field = target as HTMLInputElement;
  if (!field.matches('input[type^=date]') || !field.value.startsWith('00')) return;
  field.value = `20${field.value.slice(2)}`;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

/**
 * After a year like 25 or a month like 1, Firefox waits for more digits until the field is left, and the Enter key would
 * send the day from before. Where no digits wait, that key may be meant for its calendar.
 */
function takeLastDigits() {
  let isWaiting = false;
  const onKey = ({ key, target }: KeyboardEvent) => {
    const field = target as HTMLElement;
    if (key === 'Enter' && isWaiting && field.matches('input:is([type^=date], [type=time])')) {
      field.blur();
      field.focus();
    }
    isWaiting = /^\d$/.test(key);
  };
  document.addEventListener('keydown', onKey, true);
  document.addEventListener('input', () => (isWaiting = false), true);
}
