import type { Page } from '@playwright/test';
import { findBrowser } from '../tools/browser.js';
import {
  clickButton,
  closeMessage,
  confirm,
  doubleClick,
  expect,
  holdRequest,
  loadingIndicators,
  logIn,
  loseResponse,
  setSessionValues,
  test,
  toast,
} from './fixtures';

// Gives the browser a fake microphone and skips the permission prompt.
const browserArgs = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'];
test.use({ launchOptions: { executablePath: findBrowser(), args: browserArgs } });

async function openTickets(page: Page) {
  await logIn(page);
  await page.goto('/#/ticket');
}

async function createTicket(page: Page) {
  await clickButton(page, 'New ticket');
  await page.getByLabel('Subject').fill('Siren stays silent');
  await page.getByLabel('Description').fill('Since Monday');
  await clickButton(page, 'Create');
}

test('a ticket can be created, and answered with text, files and voice recordings', async ({ page, demo }) => {
  await openTickets(page);
  const tickets = page.locator('app-ticketconnector');
  await expect(tickets.getByRole('heading')).toHaveText([
    'Fuel sensor reads too low',
    'Where does the cable go?',
    'Vehicle shows no position',
    'Invoice for March',
  ]);

  await createTicket(page);
  await expect(toast(page)).toContainText('Ticket created successfully');
  // Some helpdesks respond with an error if there's no second page.
  await page.route('**/conversations?page=2', route => route.fulfill({ status: 404 }), { times: 1 });
  await page.getByRole('button', { name: 'Siren stays silent' }).click();
  await expect(toast(page)).toContainText('Something bad happened; please try again later.');
  await expect(page.getByText('The helpdesk has received this ticket.')).toBeVisible();
  await expect(page.getByText('The server did not answer.')).toBeHidden();

  const reply = page.getByLabel('Reply');
  const release = await holdRequest(page, '/reply');
  await reply.fill('Still silent at <min and >max');
  await clickButton(page, 'Send');
  await reply.press('End');
  await reply.pressSequentially(', and hot');
  release();
  await expect(page.getByRole('listitem').filter({ hasText: 'Still silent at <min and >max' })).toBeVisible();
  await expect(reply).toHaveValue(', and hot');
  await reply.fill('');

  const file = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) });
  await page.getByLabel('Attach files').setInputFiles([file('one.txt'), file('two.txt'), file('three.txt')]);
  await clickButton(page, 'Remove two.txt');
  demo.fail('/helpdesk/api/v2/tickets/15/reply', 503, 1);
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Something bad happened; please try again later.');
  await clickButton(page, 'Send');
  await expect(page.getByRole('link', { name: 'three.txt' })).toBeVisible();
  await expect(page.getByLabel('Files to send')).toBeHidden();
  const { body: sentReply } = demo.requests('/helpdesk/api/v2/tickets/15/reply').at(-1)!;
  expect(sentReply).toMatchObject({ 'attachments[]': [{ name: 'one.txt' }, { name: 'three.txt' }], body: '.' });

  await clickButton(page, 'Record');
  await expect(page.getByRole('button', { name: 'Stop and send' })).toBeVisible();
  // Record for more than a second, because the fake microphone beeps only once a second.
  await page.waitForTimeout(1500);
  demo.fail('/helpdesk/api/v2/tickets/15/reply', 503, 1);
  await clickButton(page, 'Stop and send');
  await expect(page.getByLabel('Files to send')).toContainText('recording.wav');
  await clickButton(page, 'Send');
  const recording = page.getByLabel('recording.wav');
  await expect(recording).toBeVisible();
  await expect.poll(() => recording.evaluate((audio: HTMLAudioElement) => audio.duration)).toBeGreaterThan(1);
  const loudest = await recording.evaluate(async (audio: HTMLAudioElement) => {
    const file = await (await fetch(audio.src)).arrayBuffer();
    return Math.max(...new Int16Array(file.slice(44)));
  });
  expect(loudest).toBeGreaterThan(1000);
});

test('a long conversation loads completely, and its pictures can be enlarged', async ({ page }) => {
  await openTickets(page);
  await page.getByRole('button', { name: 'Fuel sensor reads too low' }).click();
  await expect(page.getByText('Reading 65 was compared.')).toBeVisible();
  await expect(page.locator('app-conversation ol > li')).toHaveCount(65);

  await page.getByRole('button', { name: 'Where does the cable go?' }).click();
  await expect(page.locator('app-conversation ol > li')).toHaveCount(2);
  await page.getByRole('link', { name: 'Where does the cable go?' }).click();
  const heading = page.getByRole('heading', { level: 1 });
  await expect(heading).toHaveText('Where does the cable go?');
  // The user opens another ticket in a second tab.
  const tab = await page.context().newPage();
  await tab.goto('/');
  await expect(tab.getByRole('button', { name: 'Log out' })).toBeVisible();
  await tab.goto('/#/ticket');
  await tab.getByRole('button', { name: 'Invoice for March' }).click();
  await expect(tab.getByRole('link', { name: 'Invoice for March' })).toBeVisible();
  await tab.close();
  await clickButton(page, 'Enlarge cable.svg');
  await expect(page.locator('app-image-conversation img')).toBeVisible();
  await clickButton(page, 'Close');
  await expect(heading).toHaveText('Where does the cable go?');
  await page.evaluate(() => Object.defineProperty(navigator, 'mediaDevices', { value: undefined }));
  await clickButton(page, 'Record');
  await expect(toast(page)).toContainText('Audio device not supported');

  const goBack = () => page.evaluate(() => history.back());
  await page.getByLabel('Reply').fill('Behind the siren');
  await goBack();
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  // The whole reply is already being sent, so the user can leave without a prompt.
  const release = await holdRequest(page, '/reply');
  await clickButton(page, 'Send');
  await goBack();
  await expect(heading).toHaveText('Tickets');
  release();
  await expect(toast(page)).toContainText('Sent successfully');
});

test('an unsent reply is kept while another ticket is open, and a late new ticket is listed', async ({
  page,
  demo,
}) => {
  await openTickets(page);
  await page.getByRole('button', { name: 'Invoice for March' }).click();
  await page.getByLabel('Reply').fill('It is paid');
  await page.getByRole('button', { name: 'Vehicle shows no position' }).click();
  await expect(page.getByLabel('Reply')).toHaveValue('');
  await page.getByRole('button', { name: 'Invoice for March' }).click();
  await expect(page.getByLabel('Reply')).toHaveValue('It is paid');

  await clickButton(page, 'Record');
  await expect(page.getByRole('button', { name: 'Stop and send' })).toBeVisible();
  await page.getByRole('button', { name: 'Vehicle shows no position' }).click();
  await closeMessage(page, 'What you have entered will be lost.', 'Stay');
  await expect(page.getByRole('button', { name: 'Stop and send' })).toBeVisible();
  await page.getByRole('button', { name: 'Vehicle shows no position' }).click();
  await confirm(page, 'What you have entered will be lost.', 'Leave');
  await expect(page.getByRole('button', { name: 'Record' })).toBeVisible();

  demo.delay('/helpdesk/api/v2/tickets', 1000, 1);
  await createTicket(page);
  await clickButton(page, 'Close');
  await expect(page.getByRole('button', { name: 'Siren stays silent' })).toBeVisible();
});

test("a ticket isn't created twice if the response is lost", async ({ page, demo }) => {
  await openTickets(page);
  await page.route('**/api/v2/tickets', loseResponse, { times: 1 });
  await createTicket(page);
  await expect(toast(page)).toContainText('Something bad happened; please try again later.');
  await clickButton(page, 'Create');
  await expect(toast(page).filter({ hasText: 'Ticket created successfully' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Siren stays silent' })).toHaveCount(1);
  expect(demo.requests('/helpdesk/api/v2/tickets').filter(({ method }) => method === 'POST')).toHaveLength(1);
});

test("a ticket isn't created twice if the earlier ones load too late", async ({ page, demo }) => {
  await page.route(/tickets\?requester_id/, route => route.abort(), { times: 2 });
  await openTickets(page);
  await expect(page.getByText('The server did not answer.')).toBeVisible();
  await page.route('**/api/v2/tickets', loseResponse, { times: 1 });
  const lostResponse = page.waitForEvent('requestfailed', request => request.method() === 'POST');
  await createTicket(page);
  await lostResponse;
  await doubleClick(page.getByRole('button', { name: 'Create', exact: true }));
  await closeMessage(page, 'The helpdesk did not confirm the ticket.');
  expect(demo.requests('/helpdesk/api/v2/tickets').filter(({ method }) => method === 'POST')).toHaveLength(1);
});

test("a reply isn't sent twice if the response is lost", async ({ page, demo }) => {
  await openTickets(page);
  await page.getByRole('button', { name: 'Invoice for March' }).click();
  await page.getByLabel('Reply').fill('It is paid');
  await page.route('**/reply', async route => route.fulfill({ response: await route.fetch(), body: '' }), { times: 1 });
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Please try again');
  await page.getByLabel('Attach files').setInputFiles({ name: 'slip.txt', mimeType: '', buffer: Buffer.from('slip') });
  await clickButton(page, 'Send');
  await expect(page.getByRole('link', { name: 'slip.txt' })).toBeVisible();
  await clickButton(page, 'Send');
  await expect(page.getByLabel('Reply')).toHaveValue('');
  expect(demo.requests('/reply')).toHaveLength(2);
});

test('a reply is neither lost nor sent twice if part of a long conversation fails to load', async ({ page, demo }) => {
  const failToLoadOnce = () => page.route('**/conversations?page=3', route => route.abort(), { times: 1 });
  await openTickets(page);
  await failToLoadOnce();
  await page.getByRole('button', { name: 'Fuel sensor reads too low' }).click();
  await expect(page.getByText('Reading 60 was compared.')).toBeVisible();

  // The reply repeats one of the messages that failed to load. It never reaches the helpdesk.
  await page.getByLabel('Reply').fill('Reading 65 was compared.');
  await page.route('**/reply', route => route.abort(), { times: 1 });
  await clickButton(page, 'Send');
  await expect(page.getByText('Reading 65 was compared.')).toHaveCount(1);
  await clickButton(page, 'Send');
  await expect(page.getByText('Reading 65 was compared.')).toHaveCount(2);
  expect(demo.requests('/reply')).toHaveLength(1);

  await page.getByLabel('Reply').fill('It is low again');
  await page.route('**/reply', loseResponse, { times: 1 });
  await clickButton(page, 'Send');
  await expect(page.getByText('It is low again')).toBeVisible();
  await failToLoadOnce();
  await clickButton(page, 'Send');
  await expect(toast(page)).toContainText('Something bad happened; please try again later.');
  await clickButton(page, 'Send');
  await expect(page.getByLabel('Reply')).toHaveValue('');
  expect(demo.requests('/reply')).toHaveLength(2);
});

test('the tickets of all pages are listed, oldest first, even without a subject', async ({ page, demo }) => {
  const tickets = Array.from({ length: 31 }, (_, i) => ({ id: 31 - i, subject: `Question ${31 - i}`, status: 2 }));
  tickets[30].subject = '';
  // If several responses are set for the same path, the demo server uses the newest one first.
  demo.respondWith('/helpdesk/api/v2/tickets', tickets.slice(30), 1);
  demo.respondWith('/helpdesk/api/v2/tickets', tickets.slice(0, 30), 1);
  await openTickets(page);
  await expect(page.locator('app-ticketconnector')).toHaveCount(31);
  await clickButton(page.locator('app-ticketconnector').first(), 'No subject');
  await expect(page.locator('app-conversation-tab').getByRole('heading')).toHaveText('No subject');
});

test('a company becomes a helpdesk contact with its first ticket', async ({ page, demo }) => {
  await logIn(page, 'globex');
  // This response isn't a list, so the page can't tell whether the company has a helpdesk contact, and offers a retry.
  demo.respondWith('/helpdesk/api/v2/contacts', {}, 1);
  await page.goto('/#/ticket');
  await clickButton(page, 'Try again');
  await expect(page.getByText('No Tickets Available')).toBeVisible();
  const profile = { fax: 'office@globex.example', contactNo: 5550100 };
  demo.respondWith('/fleettracking/user/getUserDetails', profile);
  demo.respondWith('/fleettracking/user/getUserDetails', { ...profile, fax: '' }, 1);
  await createTicket(page);
  await expect(toast(page)).toContainText('Please update the email id and phone number in your profile');
  await page.route('**/api/v2/tickets', loseResponse, { times: 1 });
  await clickButton(page, 'Create');
  await expect(toast(page)).toContainText('Something bad happened; please try again later.');
  await clickButton(page, 'Create');
  await expect(page.getByRole('button', { name: 'Siren stays silent' })).toHaveCount(1);
  const getSentBody = (path: string) => demo.requests(path).find(({ method }) => method === 'POST')!.body;
  expect(getSentBody('/helpdesk/api/v2/contacts')).toEqual({ name: 'globex', email: profile.fax, mobile: '5550100' });
  expect(getSentBody('/helpdesk/api/v2/tickets')).toEqual({
    description: 'Since Monday',
    subject: 'Siren stays silent',
    requester_id: 732,
    priority: 1,
    status: 2,
    source: 3,
  });
});

test('a company keeps its earlier tickets if they failed to load before a user creates one', async ({ page, demo }) => {
  demo.fail('/helpdesk/api/v2/contacts', 503, 1);
  await openTickets(page);
  await expect(page.getByText('The server did not answer.')).toBeVisible();
  await page.route('**/api/v2/tickets', loseResponse, { times: 1 });
  const lostResponse = page.waitForEvent('requestfailed');
  await createTicket(page);
  await lostResponse;
  await clickButton(page, 'Create');
  await expect(page.locator('app-ticketconnector')).toHaveCount(5);
});

test('tickets are unavailable if no helpdesk is set up', async ({ page, demo }) => {
  demo.settings({ credential: { helpdesk: '' } });
  await openTickets(page);
  await expect(page.getByText('No helpdesk is set up.')).toBeVisible();
  expect(demo.requests('/helpdesk/api/v2/contacts')).toEqual([]);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('a conversation opens over the list, and leads to a new ticket', async ({ page }) => {
    await openTickets(page);
    await setSessionValues(page, { coversationId: '5' });
    await page.getByRole('button', { name: 'Vehicle shows no position' }).click();
    await expect(page.locator('ion-modal').getByText('We have received your ticket.')).toBeVisible();
    expect(await page.evaluate(() => localStorage.getItem('coversationId'))).toBe('5');

    const file = { name: `${'long name '.repeat(9)}.txt`, mimeType: 'text/plain', buffer: Buffer.from('file') };
    await page.getByLabel('Attach files').setInputFiles(file);
    await expect(page.getByRole('button', { name: 'Send' })).toBeInViewport({ ratio: 1 });
    await page.evaluate(() => history.back());
    await closeMessage(page, 'What you have entered will be lost.', 'Stay');

    await createTicket(page);
    await clickButton(page, 'Siren stays silent');
    await confirm(page, 'What you have entered will be lost.', 'Leave');
    await expect(page.getByText('The helpdesk has received this ticket.')).toBeVisible();
    expect(await page.evaluate(() => localStorage.getItem('coversationId'))).toBe('15');
    await expect(loadingIndicators(page)).toHaveCount(0);
    // The attached file was discarded along with its conversation, so the popup closes without asking.
    await page.mouse.click(20, 20);
    await expect(page.locator('ion-modal')).toBeHidden();

    await clickButton(page, 'Invoice for March');
    const release = await holdRequest(page, '/reply');
    await page.getByLabel('Reply').fill('It is paid');
    await clickButton(page, 'Send');
    await page.mouse.click(20, 20);
    await confirm(page, 'What you have entered will be lost.', 'Leave');
    await expect(page.locator('ion-modal')).toBeHidden();
    release();
    await expect(toast(page)).toContainText('Sent successfully');
  });
});
