import { environment } from '@env/environment';
import { getAndroidBridge } from '@app/services/phone/android-bridge';

/** Returns the native camera functions, or `undefined` outside the Android app or without camera accounts. */
export function getCameraBridge() {
  const { administrator, viewer, password } = environment.camera;
  return administrator && viewer && password ? getAndroidBridge() : undefined;
}
