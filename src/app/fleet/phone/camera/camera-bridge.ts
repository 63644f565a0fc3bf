import { environment } from '@env/environment';
import { androidBridge } from '@app/services/phone/android-bridge';

/** Native code for the cameras. Available only in the Android app, and only if the camera accounts are configured. */
export function cameraBridge() {
  const { administrator, viewer, password } = environment.camera;
  return administrator && viewer && password ? androidBridge() : undefined;
}
