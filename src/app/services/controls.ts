import { provideAppInitializer } from '@angular/core';
import { AngularDelegate, ConfigToken } from '@ionic/angular/common';
import { initialize, setAssetPath as setControlsPath } from '@ionic/core/components';
import { addIcons, setAssetPath as setIconsPath } from 'ionicons/components';

const ionicConfig = {
  mode: 'md',
  useSetInputAPI: true,
  hardwareBackButton: true,
  animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
} as const;

/**
 * Sets up Ionic without `provideIonicAngular`, which would include the overlays. We load those later (see
 * `OverlayLibrary`).
 */
export const provideControls = () => [
  { provide: ConfigToken, useValue: ionicConfig },
  AngularDelegate,
  provideAppInitializer(() => {
    // Until `loadIcons` has finished, each icon is loaded separately from this path. Ionic and Ionicons each have their
    // own copy of the icon element, and the page uses the one that loads first, so set the path in both.
    setControlsPath(document.baseURI);
    setIconsPath(document.baseURI);
    document.documentElement.classList.add('ion-ce');
    initialize(ionicConfig);
  }),
];

/**
 * Loads all icons in a single file, and redraws any that are still blank. If an icon's own file fails to load, the icon
 * element never retries. Needed with Ionicons 8.1.
 */
export async function loadIcons() {
  addIcons(await import('./icons'));
  for (const icon of document.querySelectorAll<IconElement>('ion-icon:defined')) {
    if (hasPicture(icon)) continue;
    icon.loadIcon();
    reloadIconWhenCleared(icon);
  }
}

type IconElement = HTMLElement & { loadIcon(): void };

const hasPicture = (icon: IconElement) => !!icon.shadowRoot!.querySelector('svg');

/**
 * Redraws an icon if its element clears it. This happens if the icon's own file was still loading when we drew the
 * icon, and then fails to load.
 */
function reloadIconWhenCleared(icon: IconElement) {
  const reloadIfBlank = () => {
    if (!hasPicture(icon)) icon.loadIcon();
  };
  const observer = new MutationObserver(reloadIfBlank);
  observer.observe(icon.shadowRoot!, { childList: true, subtree: true });
  // If the file fails before the next frame, the element never renders our icon, so there's no change to observe.
  requestAnimationFrame(() => setTimeout(reloadIfBlank));
}
