/*
 * Keeps outgoing text messages in the shared world and makes them readable in a browser. The
 * gateway route and `sendSms` add to the same `world.sms` array, which one route returns as JSON
 * and another renders as a new HTML page for each request.
 */
import { formatDateTime } from '../dates.ts';
import { escapeHtml } from '../escape-html.ts';
import { Content, type Routes } from '../routes.ts';
import type { World } from '../world.ts';

/**
 * Adds to the front of the array, since neither `/sms.json` nor the page sorts the messages.
 */
export function sendSms(world: World, to: string, text: string) {
  world.sms.unshift({ to, text, time: formatDateTime(new Date()) });
}

/** Simulates the SMS gateway. No messages reach real phones, but you can read them at `/sms`. */
export function addSmsRoutes({ thirdParty }: Routes, world: World) {
  thirdParty.get('/sms/send', ({ query }) => {
    sendSms(world, query.to, query.text);
    return { status: 'sent' };
  });

  thirdParty.get('/sms.json', () => world.sms);

  thirdParty.get('/sms', () => new Content('text/html; charset=utf-8', buildMessagePage(world)));
}

/**
 * Recipient and text come from the caller, so they're escaped before they go into the HTML. The
 * refresh tag reloads the page every three seconds.
 */
const buildMessagePage = ({ sms }: World) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta http-equiv="refresh" content="3">
<title>Sent messages</title>
<style>
  body { font: 16px/1.5 system-ui, sans-serif; max-width: 36rem; margin: 3rem auto; padding: 0 1rem; color: #24292f }
  h1 { font-size: 1.25rem }
  li { list-style: none; padding: 1rem 0; border-top: 1px solid #d8dee4 }
  ul { padding: 0 }
  p { margin: 0; overflow-wrap: anywhere }
  small { color: #59636e }
</style>
<h1>Sent messages</h1>
${sms.length ? '' : '<p>No message has been sent yet.</p>'}
<ul>${sms.map(({ to, text, time }) => `<li><small>${escapeHtml(to)} · ${time}</small><p>${escapeHtml(text)}</p></li>`).join('')}</ul>
</html>`;
