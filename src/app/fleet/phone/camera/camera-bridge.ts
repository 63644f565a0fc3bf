import { environment } from '@env/environment';
import { androidBridge } from '@app/services/phone/android-bridge';

/** The native side of the cameras. Only the Android app has it, and only where its accounts are set. */
export function cameraBridge() {
  const { administrator, viewer, password } = environment.camera;
  return administrator && viewer && password ? androidBridge() : undefined;
}
