import { isApple } from './device';

/** The phone hands an address of this kind to its store, from the app as well as from its browser. */
export function openAppStore(app: string) {
  location.href = (isApple() ? 'itms-apps://itunes.apple.com/app/' : 'market://details?id=') + encodeURIComponent(app);
}
