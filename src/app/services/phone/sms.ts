type Report = (answer?: unknown) => void;

/** The globals that the phone app's two SMS plugins define. */
interface SmsPlugins {
  sms?: { send(to: string, text: string, options: object, sent: Report, failed: Report): void };
  cordova?: { plugins?: { SMSReceive?: Record<'startWatch' | 'stopWatch', (done: Report, failed: Report) => void> } };
}

const plugins = () => globalThis as SmsPlugins;

/** Sends a text message. Rejects if the phone could not send it, and in a browser. */
export function sendSms(to: string, text: string) {
  return new Promise<unknown>((sent, failed) => {
    const { sms } = plugins();
    if (sms) sms.send(to, text, {}, sent, failed);
    else failed(new Error('No SMS here'));
  });
}

/** Calls a function for each incoming text message. Returns a function that stops this, which may reject. */
export async function watchSms(arrived: (from: string, text: string) => void) {
  const receiver = plugins().cordova?.plugins?.SMSReceive;
  if (!receiver) throw new Error('No SMS here');
  const hear = (event: Event) => {
    const { address, body } = event as Event & { address: string; body: string };
    arrived(address, body);
  };
  await new Promise((started, failed) => receiver.startWatch(started, failed));
  document.addEventListener('onSMSArrive', hear);
  return async () => {
    document.removeEventListener('onSMSArrive', hear);
    await new Promise((stopped, failed) => receiver.stopWatch(stopped, failed));
  };
}
