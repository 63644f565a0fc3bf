import { isApple } from './device';

/** Opens the app's page in the phone's app store. These URLs work both in the app and in the phone's browser. */
export function openAppStore(app: string) {
  location.href = (isApple() ? 'itms-apps://itunes.apple.com/app/' : 'market://details?id=') + encodeURIComponent(app);
}
