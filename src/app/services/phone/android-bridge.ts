/** Functions that the native Android app exposes to its web view. */
interface AndroidBridge {
  stopMediaPlayer(): void;
  getDeviceList(): string;
  onClickVideo(deviceId: string, viewer: string, password: string): void;
  addDeviceInAdmin(deviceId: string, administrator: string, password: string): void;
  wifiAccess(): void;
}

export const getAndroidBridge = () => (globalThis as { Android?: AndroidBridge }).Android;
