/** Returns the token for sending push messages to this phone. Rejects in a browser, which has none. */
export async function requestPushToken() {
  const { PushNotifications } = await import('@capacitor/push-notifications');
  await PushNotifications.requestPermissions();
  const listeners: { remove(): Promise<void> }[] = [];
  try {
    return await new Promise<string>((resolve, reject) => {
      const pendingListeners = [
        PushNotifications.addListener('registration', token => resolve(token.value)),
        PushNotifications.addListener('registrationError', ({ error }) => reject(new Error(error))),
      ];
      // Register after the listeners have been added. Otherwise they could miss the token.
      Promise.all(pendingListeners)
        .then(addedListeners => listeners.push(...addedListeners))
        .then(() => PushNotifications.register())
        .catch(reject);
    });
  } finally {
    listeners.forEach(listener => void listener.remove());
  }
}
