type Callback = (result?: unknown) => void;

/** Globals defined by the phone app's two SMS plugins. */
interface SmsPlugins {
  sms?: { send(to: string, text: string, options: object, onSuccess: Callback, onError: Callback): void };
  cordova?: {
    plugins?: { SMSReceive?: Record<'startWatch' | 'stopWatch', (onSuccess: Callback, onError: Callback) => void> };
  };
}

const getPlugins = () => globalThis as SmsPlugins;

/** Sends a text message. Rejects if the phone can't send it, or if there's no SMS plugin, as in a browser. */
export function sendSms(to: string, text: string) {
  return new Promise<unknown>((resolve, reject) => {
    const { sms } = getPlugins();
    if (sms) sms.send(to, text, {}, resolve, reject);
    else reject(new Error('The SMS plugin is missing'));
  });
}

/**
 * Calls `onSms` for each incoming text message. Returns a function that stops watching. Both starting and stopping may
 * reject.
 */
export async function watchSms(onSms: (from: string, text: string) => void) {
  const receiver = getPlugins().cordova?.plugins?.SMSReceive;
  if (!receiver) throw new Error('The SMS plugin is missing');
  const handleArrival = (event: Event) => {
    const { address, body } = event as Event & { address: string; body: string };
    onSms(address, body);
  };
  await new Promise((resolve, reject) => receiver.startWatch(resolve, reject));
  document.addEventListener('onSMSArrive', handleArrival);
  return async () => {
    document.removeEventListener('onSMSArrive', handleArrival);
    await new Promise((resolve, reject) => receiver.stopWatch(resolve, reject));
  };
}
