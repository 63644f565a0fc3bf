/** Returns the token for sending push messages to this phone. Rejects if there is none, as in a browser. */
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
      // Wait for the listeners before registering, or they could miss the token.
      Promise.all(pendingListeners)
        .then(addedListeners => listeners.push(...addedListeners))
        .then(() => PushNotifications.register())
        .catch(reject);
    });
  } finally {
    listeners.forEach(listener => void listener.remove());
  }
}
