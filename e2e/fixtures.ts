import { readFile } from 'node:fs/promises';
import { setTimeout as pause } from 'node:timers/promises';
import { test as base, expect, type Locator, type Page, type Request, type Route } from '@playwright/test';
import decodeQR from 'qr/decode.js';
import readExcelFile from 'read-excel-file/node';
import { extractText } from 'unpdf';
import writeExcelFile, { type SheetData } from 'write-excel-file/node';
import type { Demo } from '../demo-server/control.ts';
import { startServer } from '../demo-server/server.ts';
import { startOfDay } from '../demo-server/dates.ts';
import type { World } from '../demo-server/world.ts';
import { doubleClickTime } from '../src/app/services/second-clicks.ts';

interface Fixtures {
  /** The edition that the app runs as, in place of the one in its settings. */
  edition: string | undefined;
  /** Whether the browser asks for no more than is needed. Else pages come ahead, also those that a test holds back. */
  savesData: boolean;
  /** Changes what the servers answer, and tells what they were asked. */
  demo: Demo;
  /** What the servers know at the moment, to compare the screens with. */
  world: World;
}

interface WorkerFixtures {
  /** Complaints are requests that nothing answers, and answers that broke. */
  server: Awaited<ReturnType<typeof startServer>> & { complaints: string[] };
}

/** Every worker has a demo server of its own, and every test finds its world as new, with all vehicles at rest. */
export const test = base.extend<Fixtures, WorkerFixtures>({
  server: [
    // eslint-disable-next-line no-empty-pattern -- Playwright reads the pattern for what the fixture needs.
    async ({}, use) => {
      const complaints: string[] = [];
      const server = await startServer({ log: line => complaints.push(line) });
      await use({ ...server, complaints });
      await server.close();
    },
    { scope: 'worker' },
  ],
  edition: [undefined, { option: true }],
  savesData: [true, { option: true }],
  demo: [
    async ({ server, edition }, use) => {
      await passMidnight();
      server.demo.reset();
      server.demo.addMarkup();
      server.complaints.length = 0;
      if (edition) server.demo.settings({ app: { appName: edition } });
      await use(server.demo);
      expect(server.complaints).toEqual([]);
    },
    { auto: true, timeout: 240_000 },
  ],
  world: ({ server, demo: _ }, use) => use(server.world()),
  /** Whatever else a test looks at, no error may go unhandled, and nothing break the content security policy. */
  page: async ({ page, savesData }, use) => {
    const errors: Error[] = [];
    page.on('pageerror', error => errors.push(error));
    await page.addInitScript(
      saveData => Object.defineProperty(navigator, 'connection', { value: { saveData } }),
      savesData,
    );
    await page.addInitScript(() =>
      addEventListener('securitypolicyviolation', ({ effectiveDirective, blockedURI }) =>
        reportError(new Error(`${effectiveDirective} forbids ${blockedURI}`)),
      ),
    );
    pressLikePeople(page);
    await use(page);
    // Answers that a test changes on their way may come after its end.
    if (!page.isClosed()) await page.unrouteAll({ behavior: 'ignoreErrors' });
    expect(errors).toEqual([]);
  },
  baseURL: ({ server }, use) => use(server.address),
});

export { expect };

/**
 * A test knows one day only, and its vehicles have reported in the last minute. So none begins shortly before or after
 * midnight, neither here nor in UTC, by which alerts go.
 */
async function passMidnight() {
  const [before, after] = [120_000, 60_000];
  const soon = Date.now() + before;
  const midnight = Math.max(startOfDay(soon), soon - (soon % 86_400_000));
  await pause(Math.max(0, midnight + after - Date.now()));
}

/** The time that a person needs to see what has come before he presses it. */
export const look = (page: Page) => page.waitForTimeout(doubleClickTime);

/**
 * Tests press faster than people, and the app takes a press on what has just come beneath the mouse for the second half
 * of a double click. So a press at the place of the last one waits until nobody could take it for that.
 */
function pressLikePeople(page: Page) {
  const locators = Object.getPrototypeOf(page.locator('html')) as Locator & { isPatient?: boolean };
  if (locators.isPatient) return;
  const { click } = locators;
  locators.isPatient = true;
  locators.click = async function (this: Locator, options) {
    const { timeout } = options ?? {};
    await this.waitFor({ timeout });
    await this.evaluate(waitForTurn, doubleClickTime + 50, { timeout });
    return click.call(this, options);
  };
}

/** Runs in the page, and remembers the last press there. What it takes away gets no click, such as a chosen option. */
function waitForTurn(element: Element, pause: number) {
  const memory = globalThis as { last?: MouseEvent | null };
  if (memory.last === undefined) {
    memory.last = null;
    // The app itself clicks too, and so do keys.
    for (const type of ['mousedown', 'click'] as const)
      addEventListener(type, event => event.detail && (memory.last = event), { capture: true });
  }
  const { last } = memory;
  const { left, right, top, bottom } = element.getBoundingClientRect();
  const isNear = last && Math.hypot((left + right) / 2 - last.clientX, (top + bottom) / 2 - last.clientY) < 40;
  return new Promise(passed => setTimeout(passed, isNear ? pause - (performance.now() - last.timeStamp) : 0));
}

/** Logs a fleet user in through the login page, and waits for the start page. */
export async function logIn(page: Page, company = 'acme', user = company === 'acme' ? 'u1' : company) {
  await page.goto('/#/tabs-login/members/login');
  await page.getByLabel('User id').fill(user);
  await page.getByLabel('Company id').fill(company);
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.waitForURL(/#\/(?!tabs-login)/);
}

/** Logs a dealer in, and waits for the page that his work begins with. */
export async function logInDealer(page: Page, userId = 'north') {
  await page.goto('/#/tabs-login/dealarlogin/login');
  await page.getByLabel('User id').fill(userId);
  await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.waitForURL(/#\/tabs-login\/(?!dealarlogin)/);
}

/** Logs out through the menu, and waits for the login page. */
export async function logOut(page: Page) {
  await press(page, 'Log out');
  await read(page, 'Are you sure you want to logout');
  await expect(page.getByLabel('User id')).toBeVisible();
}

/** Logs a parent in with the code that comes to his phone. */
export async function logInParent(page: Page, world: World, number: string) {
  await page.goto('/#/tabs-login/members/login');
  await page.getByLabel('Mobile number').fill(number);
  await press(page, 'Send OTP');
  await expect.poll(() => world.sms.length).toBeGreaterThan(0);
  await page.getByLabel('Code').fill(/\d{4}$/.exec(world.sms[0].text)![0]);
  await press(page, 'Verify');
}

/** Logs the back office in, and opens a page from its menu. */
export async function openOffice(page: Page, name: string) {
  await logInDealer(page, 'qenta-sa');
  await openPage(page, name);
}

/**
 * Presses a button; of several it is the last one in the page. That one lies on top, unless a question or a popup is still
 * opening: `read` waits for a question.
 */
export const press = (place: Page | Locator, name: string) =>
  place.getByRole('button', { name, exact: true }).last().click();

/**
 * As people double-click: the second click comes a moment later, and lands on whatever is there by then. It does not wait
 * until the page is done with the first, which on a slow machine would take too long for a double click.
 */
export async function pressTwice(button: Locator) {
  await button.hover();
  const { x, y, width, height } = (await button.boundingBox())!;
  const click = () => button.page().mouse.click(x + width / 2, y + height / 2);
  const first = click();
  await button.page().waitForTimeout(250);
  await Promise.all([first, click()]);
}

export const field = (place: Page | Locator, label: string) => place.getByLabel(label, { exact: true });
/** Finds records. The headings and filters of a list are rows too. */
export const row = (place: Page | Locator, text: string) =>
  place.getByRole('row', { name: text }).and(place.locator(':not(.ag-header-row)'));
/** What stands in place of all that a page still waits for. Playwright's "networkidle" knows whole loads only. */
export const loading = (page: Page) =>
  page.locator('ion-spinner, .ag-overlay-loading-center, app-data-grid:empty').filter({ visible: true });

/** Tells how to wait until nothing is asked, loading or changing any more. */
export function restOf(page: Page) {
  const asked = new Set<Request>();
  page.on('request', request => asked.add(request));
  page.on('requestfinished', request => asked.delete(request));
  page.on('requestfailed', request => asked.delete(request));
  const isQuiet = () =>
    page.evaluate(async () => {
      let changes = 0;
      const watch = new MutationObserver(() => changes++);
      watch.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
      await new Promise(passed => setTimeout(passed, 100));
      watch.disconnect();
      return !changes;
    });
  return async () => {
    const rests = async () => (await isQuiet()) && !asked.size && !(await loading(page).count());
    await expect.poll(rests, { intervals: [0] }).toBe(true);
  };
}

export const alert = (page: Page) => page.locator('ion-alert').last();
export const toast = (page: Page) => page.locator('ion-toast').last();

/** The server does what it is asked for, and its answer gets lost. */
export const loseAnswer = (route: Route) => route.fetch().then(() => route.abort());

/** Reads a message or a question, and answers it. */
export async function read(page: Page, text: string, answer = 'Ok') {
  const message = await page.locator('ion-alert').filter({ hasText: text }).last().elementHandle();
  await press(page.locator('ion-alert').filter({ hasText: text }), answer);
  // The next message may say the same.
  await message!.waitForElementState('hidden');
}

/** Sends what the server did not answer once more, after the question that this takes. */
export const sendAgain = (page: Page) => read(page, 'may already have been done', 'Send again');

/** Holds the next answer to a request back, until it is let go. */
export async function hold(page: Page, path: string) {
  let letGo = () => {};
  const isOver = new Promise<void>(resolve => (letGo = resolve));
  await page.route(`**${path}*`, route => isOver.then(() => route.continue()), { times: 1 });
  return letGo;
}

/** By then the lists on a page are old. */
export const waitAMinute = (page: Page) =>
  page.evaluate(() => Date.now()).then(now => page.clock.setFixedTime(now + 60_000));

/** Sends an invoice with the login of the accounts. */
export async function sendInvoice(page: Page, password = 'dealer-demo') {
  await page.getByLabel('User ID').fill('qenta-sa');
  await field(page, 'Password').fill(password);
  await press(page, 'Submit');
  await read(page, 'Are you sure want to Submit?');
}

/** Answers a message that asks for the login of the accounts. */
export async function logInAccounts(page: Page, password = 'dealer-demo') {
  await alert(page).getByPlaceholder('Enter the User Name').fill('qenta-sa');
  await alert(page).getByPlaceholder('Enter the Password').fill(password);
  await press(page, 'Submit');
}

/** What a camera would read from a QR code. */
export async function readCode(code: Locator) {
  const picture = (await code.screenshot()).toString('base64');
  const { data, ...size } = await code.page().evaluate(async picture => {
    const bitmap = await createImageBitmap(await (await fetch(`data:image/png;base64,${picture}`)).blob());
    const { width, height } = bitmap;
    const canvas = new OffscreenCanvas(width, height).getContext('2d')!;
    canvas.drawImage(bitmap, 0, 0);
    return { width, height, data: [...canvas.getImageData(0, 0, width, height).data] };
  }, picture);
  return decodeQR({ ...size, data: Uint8Array.from(data) });
}

/** What a long list is filtered by beneath a heading. */
export const filter = (page: Page, column: string) => page.getByRole('textbox', { name: `${column} Filter Input` });

/** Ticks the records that have these texts in a column of a long list, which shows all afterwards. */
export async function tick(page: Page, column: string, ...texts: string[]) {
  for (const text of texts) {
    await filter(page, column).fill(text);
    await row(page, text).getByRole('checkbox').click();
  }
  await filter(page, column).fill('');
}

/** A spreadsheet for a file field. */
export const sheet = async (name: string, rows: SheetData, sheet = 'Sheet1') => ({
  name,
  mimeType: '',
  buffer: await writeExcelFile(rows, { sheet }).toBuffer(),
});

/** Chooses a spreadsheet for a form, and waits until it is read. */
export async function chooseSheet(page: Page, rows: SheetData) {
  const field = page.locator('input[type=file][accept=".xlsx"]').last();
  await field.setInputFiles(await sheet('list.xlsx', rows));
  await page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn))));
  await expect(page.getByText('Reading', { exact: true })).toHaveCount(0);
}

/** Presses a button that writes a spreadsheet, and reads the table in it. */
export async function written(page: Page, button: Locator) {
  const download = page.waitForEvent('download');
  await button.click();
  const file = await download;
  const [{ data }] = await readExcelFile(await file.path());
  // The heading above the table leaves the first column free.
  const table = data
    .slice(data.findIndex(([first]) => first))
    .map(row => row.slice(0, row.findLastIndex(value => value !== null) + 1));
  return { name: file.suggestedFilename(), table };
}

/** Presses a button that writes a PDF, and reads its text. */
export async function writtenPdf(page: Page, button: Locator) {
  const download = page.waitForEvent('download');
  await button.click();
  const file = await download;
  const { text } = await extractText(new Uint8Array(await readFile(await file.path())), { mergePages: true });
  return { name: file.suggestedFilename(), text };
}

/** Does what prints, and takes the paper: its body is marked as `printed` in place of a printer. */
export async function printed(page: Page, print: () => Promise<void>) {
  await page.context().addInitScript(() => (window.print = () => document.body.setAttribute('printed', '')));
  const paper = page.waitForEvent('popup');
  await print();
  return paper;
}

/** Chooses from a field that offers a list. Where several can be chosen, the list stays open. */
export async function choose(page: Page, label: string, ...options: string[]) {
  const field = page.getByRole('combobox', { name: label });
  await field.click();
  const staysOpen = await page.getByRole('listbox').getAttribute('aria-multiselectable');
  for (const option of options) await page.getByRole('option', { name: option, exact: true }).click();
  // With its list closed, the key would empty the field.
  if (staysOpen === 'true') await field.press('Escape');
}

/** Opens a page from the menu, which has to be searched where it is long. */
export async function openPage(page: Page, name: string) {
  const menu = page.getByRole('navigation', { name: 'Main menu' });
  await expect(menu).toBeVisible();
  const search = menu.getByLabel('Search the menu');
  if (await search.isVisible()) await search.fill(name);
  await menu.getByRole('button', { name, exact: true }).click();
  // The former page may have fields of the same name.
  await expect(page.locator('main:focus-within')).toBeVisible();
}

/** Chooses a report, from a field once another has been shown. Its form forgets what was entered before. */
export async function chooseReport(page: Page, title: string): Promise<void> {
  const field = page.getByLabel('Report', { exact: true });
  if (await field.isVisible()) {
    await field.selectOption(title);
    return;
  }
  const entry = page.getByRole('button', { name: title, exact: true });
  await entry.click();
  await expect(entry).toHaveAttribute('aria-current', 'true');
}

/** Writes into the session as another tab would, so that the app hears of it. */
export const writeSession = (page: Page, values: Record<string, string>) =>
  page.evaluate(values => {
    for (const [key, value] of Object.entries(values)) {
      localStorage.setItem(key, value);
      dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }));
    }
  }, values);
