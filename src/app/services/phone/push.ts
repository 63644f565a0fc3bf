/** Returns the token for sending push messages to this phone. Rejects in a browser, which has none. */
export async function pushToken() {
  const { PushNotifications } = await import('@capacitor/push-notifications');
  await PushNotifications.requestPermissions();
  const listeners: { remove(): Promise<void> }[] = [];
  try {
    return await new Promise<string>((resolve, reject) => {
      const listening = [
        PushNotifications.addListener('registration', token => resolve(token.value)),
        PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error))),
      ];
      Promise.all(listening)
        .then(all => listeners.push(...all))
        .then(() => PushNotifications.register())
        .catch(reject);
    });
  } finally {
    listeners.forEach(listener => void listener.remove());
  }
}
