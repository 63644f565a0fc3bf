import { isApple } from './device';

/** Opens an app's page in the phone's app store. These URLs work both in the app and in the phone's browser. */
export function openAppStore(appId: string) {
  const storeUrl = isApple() ? 'itms-apps://itunes.apple.com/app/' : 'market://details?id=';
  location.href = storeUrl + encodeURIComponent(appId);
}
