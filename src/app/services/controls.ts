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
 * Sets up Ionic like `provideIonicAngular`, but without the overlays, which are loaded later (see `OverlayLibrary`).
 */
export const provideControls = () => [
  { provide: ConfigToken, useValue: ionicConfig },
  AngularDelegate,
  provideAppInitializer(() => {
    // Until `loadIcons` has finished, icons are loaded one by one from this path. Set it in Ionic and in Ionicons,
    // because each package has its own copy of the icon element, and the page uses the one that is loaded first.
    setControlsPath(document.baseURI);
    setIconsPath(document.baseURI);
    document.documentElement.classList.add('ion-ce');
    initialize(ionicConfig);
  }),
];

/** Loads all icons in one file. Icons whose own file failed to load would never retry. Needed with Ionicons 8.1. */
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
 * Restores the picture of an icon whose own file is still loading. If that file fails to load, the element removes the
 * picture.
 */
function reloadIconWhenCleared(icon: IconElement) {
  const observer = new MutationObserver(() => {
    if (!hasPicture(icon)) icon.loadIcon();
  });
  observer.observe(icon.shadowRoot!, { childList: true, subtree: true });
}
