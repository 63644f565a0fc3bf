import { environment } from '@env/environment';
import { androidBridge } from '@app/services/phone/android-bridge';

/** Returns the native code for the cameras. Exists only in the Android app, and only if the camera accounts are configured. */
export function getCameraBridge() {
  const { administrator, viewer, password } = environment.camera;
  return administrator && viewer && password ? androidBridge() : undefined;
}
