import { environment } from '@env/environment';
import { getAndroidBridge } from '@app/services/phone/android-bridge';

/** Returns the native code for the cameras; `undefined` outside the Android app, and without camera accounts. */
export function getCameraBridge() {
  const { administrator, viewer, password } = environment.camera;
  return administrator && viewer && password ? getAndroidBridge() : undefined;
}
