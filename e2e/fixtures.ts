import { readFile } from 'node:fs/promises';
import { setTimeout as sleep } from 'node:timers/promises';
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
  /** The edition to test. If set, it overrides the one in the app's settings. */
  edition: string | undefined;
  /**
   * Whether the browser reports that its data saver is on. If it's off, the app preloads pages, including those that a
   * test wants to block.
   */
  hasDataSaver: boolean;
  /** Controls the demo server, e.g. to make requests fail or to check which ones it has received. */
  demo: Demo;
  /** The demo server's data. Tests compare the pages with it, and can change it. */
  world: World;
}

interface WorkerFixtures {
  /** The demo server. `errors` lists requests without an endpoint, and unexpected errors in endpoints. */
  server: Awaited<ReturnType<typeof startServer>> & { errors: string[] };
}

/** Each worker runs its own demo server, which is reset before every test. Vehicles don't move on their own. */
export const test = base.extend<Fixtures, WorkerFixtures>({
  server: [
    // eslint-disable-next-line no-empty-pattern -- Playwright reads the pattern for what the fixture needs.
    async ({}, use) => {
      const errors: string[] = [];
      const server = await startServer({ log: line => errors.push(line) });
      await use({ ...server, errors });
      await server.close();
    },
    { scope: 'worker' },
  ],
  edition: [undefined, { option: true }],
  hasDataSaver: [true, { option: true }],
  demo: [
    async ({ server, edition }, use) => {
      await waitIfMidnightIsNear();
      server.demo.reset();
      server.demo.addMarkup();
      server.errors.length = 0;
      if (edition) server.demo.settings({ app: { appName: edition } });
      await use(server.demo);
      expect(server.errors).toEqual([]);
    },
    { auto: true, timeout: 240_000 },
  ],
  world: ({ server, demo: _ }, use) => use(server.world()),
  /** Fails the test if the page has an unhandled error or violates the content security policy. */
  page: async ({ page, hasDataSaver }, use) => {
    const errors: Error[] = [];
    page.on('pageerror', error => errors.push(error));
    await page.addInitScript(
      saveData => Object.defineProperty(navigator, 'connection', { value: { saveData } }),
      hasDataSaver,
    );
    await page.addInitScript(() =>
      addEventListener('securitypolicyviolation', ({ effectiveDirective, blockedURI }) =>
        reportError(new Error(`${effectiveDirective} forbids ${blockedURI}`)),
      ),
    );
    await use(page);
    // Route handlers may still be running when the test ends, so ignore their errors.
    if (!page.isClosed()) await page.unrouteAll({ behavior: 'ignoreErrors' });
    expect(errors).toEqual([]);
  },
  baseURL: ({ server }, use) => use(server.address),
});

export { expect };

/**
 * Delays the test if midnight is near, either in local time or in UTC, which alerts use. Otherwise the date could
 * change during the test, or the vehicles' last reports could be from the day before.
 */
async function waitIfMidnightIsNear() {
  const maxTestDuration = 120_000;
  const maxReportAge = 60_000;
  const testEnd = Date.now() + maxTestDuration;
  const localMidnight = startOfDay(testEnd);
  const utcMidnight = testEnd - (testEnd % 86_400_000);
  const earliestStart = Math.max(localMidnight, utcMidnight) + maxReportAge;
  await sleep(Math.max(0, earliestStart - Date.now()));
}

/** Waits until the app no longer treats another Enter or Back as an accidental double press. */
export const waitOutDoubleClick = (page: Page) => page.waitForTimeout(doubleClickTime);

/** Logs in as a fleet user on the login page, and waits for the start page. */
export async function logIn(page: Page, company = 'acme', user = company === 'acme' ? 'u1' : company) {
  await page.goto('/#/tabs-login/members/login');
  await page.getByLabel('User id').fill(user);
  await page.getByLabel('Company id').fill(company);
  await page.getByLabel('Password', { exact: true }).fill('fleet-demo');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.waitForURL(/#\/(?!tabs-login)/);
}

/** Logs in as a dealer, and waits for the start page. */
export async function logInDealer(page: Page, userId = 'north') {
  await page.goto('/#/tabs-login/dealarlogin/login');
  await page.getByLabel('User id').fill(userId);
  await page.getByLabel('Password', { exact: true }).fill('dealer-demo');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.waitForURL(/#\/tabs-login\/(?!dealarlogin)/);
}

/** Logs in to the back office, and waits for the start page. */
export const logInBackOffice = (page: Page) => logInDealer(page, 'qenta-sa');

/** Logs out through the menu, and waits for the login page. */
export async function logOut(page: Page) {
  await clickButton(page, 'Log out');
  await confirm(page, 'Are you sure you want to logout');
  await expect(page.getByLabel('User id')).toBeVisible();
}

/** Logs in as a parent, using the code from the text message. */
export async function logInParent(page: Page, world: World, phoneNumber: string) {
  await page.goto('/#/tabs-login/members/login');
  await page.getByLabel('Mobile number').fill(phoneNumber);
  await clickButton(page, 'Send OTP');
  await expect.poll(() => world.sms.length).toBeGreaterThan(0);
  await page.getByLabel('Code').fill(/\d{4}$/.exec(world.sms[0].text)![0]);
  await clickButton(page, 'Verify');
}

/** Logs in to the back office, and opens a page from its menu. */
export async function openBackOfficePage(page: Page, name: string) {
  await logInBackOffice(page);
  await openPage(page, name);
}

/**
 * Clicks the last button with this name, i.e. the topmost one if there are popups. To answer a confirmation prompt, use
 * `confirm` instead. It waits for the prompt to open, whereas this function could click a button behind it.
 */
export const clickButton = (container: Page | Locator, name: string) =>
  container.getByRole('button', { name, exact: true }).last().click();

/**
 * Double-clicks slowly, as some users do, so the second click lands on whatever is under the pointer by then. Doesn't
 * wait for the page to handle the first click, because on a slow machine that would take too long for a double-click.
 */
export async function doubleClick(button: Locator) {
  await button.hover();
  const firstClick = pressMouse(button.page(), 1);
  await button.page().waitForTimeout(250);
  await Promise.all([firstClick, pressMouse(button.page(), 2)]);
}

/**
 * Clicks at the current mouse position. Pass a `clickCount` of 2 for the second click of a double-click, because that's
 * what browsers report.
 */
export const pressMouse = ({ mouse }: Page, clickCount: number) =>
  Promise.all([mouse.down({ clickCount }), mouse.up({ clickCount })]);

export const field = (container: Page | Locator, label: string) => container.getByLabel(label, { exact: true });
/** Finds the data rows that contain this text. Skips a list's header and filters, which also have the role `row`. */
export const row = (container: Page | Locator, text: string) =>
  container.getByRole('row', { name: text }).and(container.locator(':not(.ag-header-row)'));
/** Selects a record and clicks "Edit". The button is either in the record's row or above the list. */
export async function openEditForm(container: Page | Locator, record: Locator) {
  await record.getByRole('gridcell').first().click();
  const isInRow = (await record.getByRole('button', { name: 'Edit', exact: true }).count()) > 0;
  await clickButton(isInRow ? record : container, 'Edit');
}

/**
 * Finds spinners and other signs that part of the page is still loading. Playwright's "networkidle" only covers the
 * initial page load.
 */
export const loadingIndicators = (page: Page) =>
  page.locator('ion-spinner, .ag-overlay-loading-center, app-data-grid:empty').filter({ visible: true });

/**
 * Starts tracking the page's requests. Returns a function that waits until the page is idle: no request is pending,
 * nothing is loading, and the DOM has stopped changing.
 */
export function createIdleWaiter(page: Page) {
  const pendingRequests = new Set<Request>();
  page.on('request', request => pendingRequests.add(request));
  page.on('requestfinished', request => pendingRequests.delete(request));
  page.on('requestfailed', request => pendingRequests.delete(request));
  const isDocumentStable = () =>
    page.evaluate(async () => {
      let hasChanged = false;
      const observer = new MutationObserver(() => (hasChanged = true));
      observer.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
      await new Promise(resolve => setTimeout(resolve, 100));
      observer.disconnect();
      return !hasChanged;
    });
  const isIdle = async () => {
    const isStable = await isDocumentStable();
    return isStable && pendingRequests.size === 0 && (await loadingIndicators(page).count()) === 0;
  };
  const waitUntilIdle = () => expect.poll(isIdle, { intervals: [0] }).toBe(true);
  return waitUntilIdle;
}

export const alert = (page: Page) => page.locator('ion-alert').last();
export const toast = (page: Page) => page.locator('ion-toast').last();

/** Lets the server handle the request, but drops the response. */
export const loseResponse = (route: Route) => route.fetch().then(() => route.abort());

/** Waits for a message that contains this text, and closes it with the given button. */
export async function closeMessage(page: Page, text: string, button = 'Ok') {
  const message = await page.locator('ion-alert').filter({ hasText: text }).last().elementHandle();
  await clickButton(page.locator('ion-alert').filter({ hasText: text }), button);
  // Wait for this very element, because the next message may have the same text.
  await message!.waitForElementState('hidden');
}

/** Waits for a confirmation prompt that contains this text, and accepts it. */
export const confirm = (page: Page, question: string, button = 'Ok') => closeMessage(page, question, button);

/** Accepts the prompt that appears before the app resends a request whose outcome is unclear. */
export const confirmRetry = (page: Page) => confirm(page, 'may already have been done', 'Send again');

/** Holds back the next request to a path until the returned function is called. */
export async function holdRequest(page: Page, path: string) {
  let release = () => {};
  const isReleased = new Promise<void>(resolve => (release = resolve));
  await page.route(`**${path}*`, route => isReleased.then(() => route.continue()), { times: 1 });
  return release;
}

/**
 * Sets the page's clock a minute ahead. Its lists are then stale, so they reload before the next action that changes
 * data.
 */
export const makeListsStale = (page: Page) =>
  page.evaluate(() => Date.now()).then(now => page.clock.setFixedTime(now + 60_000));

/** Enters the accounting system's credentials in the invoice form, and submits the invoice. */
export async function submitInvoice(page: Page, password = 'dealer-demo') {
  await page.getByLabel('User ID').fill('qenta-sa');
  await field(page, 'Password').fill(password);
  await clickButton(page, 'Submit');
  await confirm(page, 'Are you sure want to Submit?');
}

/** Fills in and submits the login prompt for the accounting system. */
export async function logInToAccounts(page: Page, password = 'dealer-demo') {
  await alert(page).getByPlaceholder('Enter the User Name').fill('qenta-sa');
  await alert(page).getByPlaceholder('Enter the Password').fill(password);
  await clickButton(page, 'Submit');
}

/** Takes a screenshot of a QR code, and returns the text that it contains. */
export async function readQrCode(code: Locator) {
  const screenshot = (await code.screenshot()).toString('base64');
  const { data, ...size } = await code.page().evaluate(async screenshot => {
    const bitmap = await createImageBitmap(await (await fetch(`data:image/png;base64,${screenshot}`)).blob());
    const { width, height } = bitmap;
    const context = new OffscreenCanvas(width, height).getContext('2d')!;
    context.drawImage(bitmap, 0, 0);
    return { width, height, data: [...context.getImageData(0, 0, width, height).data] };
  }, screenshot);
  return decodeQR({ ...size, data: Uint8Array.from(data) });
}

/** The filter field below a column's heading. Short lists and phones don't have one. */
export const columnFilter = (page: Page, column: string) =>
  page.getByRole('textbox', { name: `${column} Filter Input` });

/**
 * Toggles the checkbox of one row per text, using the column's filter to find the row. Clears the filter afterwards.
 */
export async function selectRows(page: Page, column: string, ...texts: string[]) {
  for (const text of texts) {
    await columnFilter(page, column).fill(text);
    await row(page, text).getByRole('checkbox').click();
  }
  await columnFilter(page, column).fill('');
}

/** Creates a spreadsheet for a file input. */
export const createSpreadsheet = async (fileName: string, rows: SheetData, sheetName = 'Sheet1') => ({
  name: fileName,
  mimeType: '',
  buffer: await writeExcelFile(rows, { sheet: sheetName }).toBuffer(),
});

/** Chooses a spreadsheet, and waits until the app has read it. */
export async function chooseSpreadsheet(page: Page, rows: SheetData) {
  const input = page.locator('input[type=file][accept=".xlsx"]').last();
  await input.setInputFiles(await createSpreadsheet('list.xlsx', rows));
  // "Reading" doesn't appear until the next frame, so wait for that frame before checking that the text is gone.
  await page.evaluate(() => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve))));
  await expect(page.getByText('Reading', { exact: true })).toHaveCount(0);
}

/** Clicks a button that downloads a spreadsheet. Returns the file name and the table without the heading above it. */
export async function downloadSpreadsheet(page: Page, button: Locator) {
  const download = page.waitForEvent('download');
  await button.click();
  const file = await download;
  const [{ data }] = await readExcelFile(await file.path());
  // Skip the heading above the table, where the first column is empty.
  const table = data
    .slice(data.findIndex(([first]) => first))
    .map(row => row.slice(0, row.findLastIndex(value => value !== null) + 1));
  return { name: file.suggestedFilename(), table };
}

/** Clicks a button that downloads a PDF. Returns the file name and the text. */
export async function downloadPdf(page: Page, button: Locator) {
  const download = page.waitForEvent('download');
  await button.click();
  const file = await download;
  const { text } = await extractText(new Uint8Array(await readFile(await file.path())), { mergePages: true });
  return { name: file.suggestedFilename(), text };
}

/**
 * Runs an action that prints, and returns the print window. Instead of opening the print dialog, `window.print` sets
 * the attribute `printed` on the body.
 */
export async function openPrintWindow(page: Page, print: () => Promise<void>) {
  await page.context().addInitScript(() => (window.print = () => document.body.setAttribute('printed', '')));
  const printWindow = page.waitForEvent('popup');
  await print();
  return printWindow;
}

export async function chooseOptions(page: Page, label: string, ...options: string[]) {
  const field = page.getByRole('combobox', { name: label });
  await field.click();
  const allowsSeveral = await page.getByRole('listbox').getAttribute('aria-multiselectable');
  for (const option of options) await page.getByRole('option', { name: option, exact: true }).click();
  // A multi-select list stays open, so close it with Escape. Other lists close by themselves, and Escape could then
  // close the popup that contains the field.
  if (allowsSeveral === 'true') await field.press('Escape');
}

/** Opens a page from the menu, using the menu's search field if there is one. */
export async function openPage(page: Page, name: string) {
  const menu = page.getByRole('navigation', { name: 'Main menu' });
  await expect(menu).toBeVisible();
  const search = menu.getByLabel('Search the menu');
  if (await search.isVisible()) await search.fill(name);
  await menu.getByRole('button', { name, exact: true }).click();
  // Wait for the new page, because the previous one may have fields with the same names.
  await expect(page.locator('main:focus-within')).toBeVisible();
}

/**
 * Chooses a report from the list, or from the dropdown that replaces the list in narrow windows and once a report has
 * been shown.
 */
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

/** Changes session values and notifies the app, as if another tab had changed them. */
export const setSessionValues = (page: Page, values: Record<string, string>) =>
  page.evaluate(values => {
    for (const [key, value] of Object.entries(values)) {
      localStorage.setItem(key, value);
      dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage }));
    }
  }, values);
