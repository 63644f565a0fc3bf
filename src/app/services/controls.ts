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
  }),
];

/** Brings all icons at once. An icon whose own file gets lost would never ask for it again. Needed with Ionicons 8.1. */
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
