import type { Locator, Page, Request } from '@playwright/test';
import type { World } from '../demo-server/world.ts';
import {
  alert,
  clickButton,
  expect,
  field,
  loadingIndicators,
  logIn,
  logInBackOffice,
  openEditForm,
  openPage,
  row,
  test,
} from './fixtures.ts';

/** A page with stored records that can be edited. */
interface EditablePage {
  page: string;
  /** Text that identifies the row of each record to save. Defaults to the first record. */
  records?: string[];
  /** Opens the form. Defaults to `openEditForm`. */
  open?: (page: Page, record: Locator, world: World) => Promise<void>;
  /** What the form's heading starts with. Defaults to "Edit". */
  heading?: string;
  /** Saves the form. By default, this clicks "Save". */
  save?: (page: Page) => Promise<void>;
  /** Anything left to do after saving, such as submitting a second form. */
  afterSave?: (page: Page) => Promise<void>;
}

const logins: Record<string, { startSession: (page: Page) => Promise<void>; pages: EditablePage[] }> = {
  'Fleet owners': {
    startSession: page => logIn(page),
    pages: [
      { page: 'Vehicles', records: ['Generator, cold store', 'KA01TX7790'] },
      { page: 'Users', records: ['asha', 'meera'], open: openFormAndTypePassword },
      { page: 'Operators', records: ['Farida Khan', 'Joseph Mathew'] },
      { page: 'Maintenance', records: ['Insurance', 'Permit', 'Tyre Change', 'RC'] },
      { page: 'Zones', open: page => page.locator('app-vts-geofence li').getByRole('button').first().click() },
    ],
  },
  Hauliers: {
    startSession: page => logIn(page, 'haulage'),
    pages: [
      { page: 'Trips', records: ['T111', 'Open'] },
      { page: 'Expenses', records: ['Full tank', 'Tolls'] },
      { page: 'Incomes' },
      { page: 'Job cards', records: ['yard@haulage', 'Haulage ---'] },
      { page: 'Vehicles' },
      { page: 'Operators' },
    ],
  },
  Schools: {
    startSession: page => logIn(page, 'lotus', 'lotus'),
    pages: [
      { page: 'Students', records: ['Asha Rao', 'Charu Sen'], open: createPartOpener('Student info') },
      { page: 'Students', records: ['Asha Rao'], open: createPartOpener('Route info'), heading: 'Bus trips' },
      { page: 'Students', records: ['Asha Rao'], open: createPartOpener('alert info'), heading: 'Alerts' },
      { page: 'Parents', records: ['Sunita', 'Bina Sen'] },
      { page: 'Classes', records: ['LKG', '10 B'] },
      { page: 'Gates', records: ['Main gate', 'Playground'] },
      { page: 'Tags', records: ['8300200001', '8300200003'] },
      { page: 'Routes and trips', records: ['BUS-Z', 'BUS-Q'] },
      {
        page: 'Routes and trips',
        records: ['BUS-Z'],
        async open(page, trip) {
          await clickButton(trip, 'Show Bus Stop');
          const stops = page.locator('app-bus-stop');
          await openEditForm(stops, row(stops, '').first());
        },
        afterSave: page => clickButton(page.locator('app-bus-stop'), 'Close'),
      },
      { page: 'School days', records: ["Founder's day", 'Enable'] },
    ],
  },
  'The back office': {
    startSession: page => logInBackOffice(page),
    pages: [
      { page: 'Companies', records: ['Harbour Depot'] },
      { page: 'Device inventory', open: openProviderForm, heading: 'Device:' },
      { page: 'Odometer changes', open: openOdometerForm, heading: 'Odometer:' },
      { page: 'Warranty and inventory', open: openInventoryRecord, heading: 'Inventory record' },
      { page: 'Provider card renewal', open: openCustomerForm, heading: 'Customer details' },
      { page: 'Distributor fitment', open: openCertificateForm },
      { page: 'RTO fitment', open: openCertificateForm },
      { page: 'Whitelisting master' },
      { page: 'Backend servers' },
    ],
  },
  'The accounts': {
    startSession: page => logInBackOffice(page),
    pages: [
      { page: 'Provider products', records: ['M2M 1 Year', 'Activation'] },
      { page: 'Provider invoices' },
      { page: 'Advance payments' },
      { page: 'eSIM purchases' },
      { page: 'eSIM sales invoices', records: ['QI-2001', 'BR-1'] },
      { page: 'eSIM transports', records: ['RL7701', 'RL7702'] },
      { page: 'SIM billing plans' },
      { page: 'Account customers', records: ['brenk-sa'] },
      { page: 'Account products' },
      ...['renewals', 'top-ups', 'extensions', 'BSNL certificates'].map(kind => ({
        page: `Invoice ${kind}`,
        heading: 'Invoice Details',
        save: logInAndSubmit,
      })),
      { page: 'Invoice sales', save: page => clickButton(page, 'Get prices'), afterSave: logInAndSubmit },
    ],
  },
};

async function openProviderForm(page: Page, device: Locator) {
  await device.getByRole('gridcell').first().click();
  await clickButton(page, 'Esim Provider');
}

async function openOdometerForm(page: Page, vehicle: Locator) {
  await field(page, 'Company id').fill('ridge');
  await clickButton(page, 'Search');
  await openEditForm(page, vehicle);
}

/** The form doesn't include the stored password, so we have to type it in. */
async function openFormAndTypePassword(page: Page, record: Locator) {
  await openEditForm(page, record);
  await field(page, 'Password').fill('fleet-demo');
}

async function openInventoryRecord(page: Page, _device: Locator, { devices }: World) {
  await field(page, 'IMEI').fill(devices.find(({ vin }) => vin)!.imeiNo);
  await clickButton(page, 'Search');
}

async function openCustomerForm(page: Page, card: Locator) {
  await clickButton(page, 'Search');
  await clickButton(card, 'Detail');
}

/** Saving an invoice's lines requires the login for the accounting system. */
async function logInAndSubmit(page: Page) {
  await field(page, 'User ID').fill('qenta-sa');
  await field(page, 'Password').fill('dealer-demo');
  await clickButton(page, 'Submit');
}

/** Opens a certificate that has more details than the form shows. Saving must preserve them. */
async function openCertificateForm(page: Page, _record: Locator, { fitmentCertificates }: World) {
  await page.locator('app-search').getByLabel('IMEI').fill(fitmentCertificates[0].imeiNo);
  await clickButton(page, 'Search');
  await clickButton(page, 'Edit');
}

/**
 * Whether to leave this key out of the comparison, because the server changes its value on its own, e.g. the time of
 * the last update. Also leaves out `roads`, or we'd compare the entire road network along with each vehicle.
 */
const isChangedByServer = (key: string) =>
  /^((updated|changed|modified).*|drive|roads|engineHours|statusSince|timeDifference)$/i.test(key);

/** Repeats a page's requests, and returns the responses by URL. */
async function repeatRequests(page: Page, requests: readonly Request[]) {
  const responses = requests.map(async request => {
    const text = await (await page.request.fetch(request)).text();
    const isJson = /^[[{]/.test(text);
    return [request.url(), isJson ? (JSON.parse(text) as unknown) : text];
  });
  return Object.fromEntries(await Promise.all(responses)) as Record<string, unknown>;
}

/** Returns the entries of an object or `Map`, except those that the server changes on its own. */
function getComparableEntries(object: object) {
  const entries: [unknown, unknown][] = object instanceof Map ? [...object] : Object.entries(object);
  return entries.filter(([key]) => !isChangedByServer(String(key)));
}

/** Collects the server's stored data and its responses to the page's requests in one flat map (see `flatten`). */
async function collectServerData(page: Page, world: World, requests: readonly Request[]) {
  const { events: _events, random: _random, ...storedData } = world;
  const responses = await repeatRequests(page, requests);
  return flatten({ ...storedData, ...responses });
}

/**
 * Flattens nested data into a map of simple values, keyed by their paths, such as "/users/0/name". Leaves out values
 * that the server changes on its own.
 */
function flatten(data: object) {
  const valuesByPath = new Map<string, unknown>();
  const visitedObjects = new Set<unknown>();
  const queue: [path: string, value: unknown][] = [['', data]];
  // The loop also visits entries that are added to the queue along the way.
  for (const [path, value] of queue) {
    if (typeof value !== 'object' || value === null) {
      valuesByPath.set(path, value ?? '');
      continue;
    }
    if (visitedObjects.has(value)) continue;
    visitedObjects.add(value);
    for (const [key, part] of getComparableEntries(value)) queue.push([`${path}/${String(key)}`, part]);
  }
  return valuesByPath;
}

/**
 * Returns a function that opens one part of a record. For these records, the "Edit" button first asks which part to
 * edit.
 */
function createPartOpener(part: string) {
  return async (page: Page, record: Locator) => {
    await openEditForm(page, record);
    await clickButton(alert(page), part);
  };
}

for (const [area, { startSession, pages }] of Object.entries(logins))
  test(`${area}: saving a record without a change doesn't change it`, async ({ page, world }) => {
    test.slow();
    const closeMessageByOk = async (okButton: Locator) => {
      const clickedButton = await okButton.elementHandle();
      await okButton.click();
      await clickedButton?.waitForElementState('hidden');
    };
    // Don't wait for "Ok" to disappear, because confirming a prompt may bring up a message with the same button.
    await page.addLocatorHandler(alert(page).getByText('Ok', { exact: true }), closeMessageByOk, { noWaitAfter: true });
    await startSession(page);
    for (const { page: name, records = [''], open = openEditForm, heading = 'Edit', save, afterSave } of pages)
      await test.step(name, async () => {
        const requests: Request[] = [];
        const recordRequest = (request: Request) => request.resourceType() === 'xhr' && requests.push(request);
        page.on('request', recordRequest);
        await openPage(page, name);
        await expect(loadingIndicators(page)).toHaveCount(0);
        page.off('request', recordRequest);
        const before = await collectServerData(page, world, requests);
        for (const record of records) {
          await open(page, row(page, record).first(), world);
          const form = page.locator('h1, h2').filter({ hasText: new RegExp(`^${heading}`) });
          await expect(form).toBeVisible();
          await (save ? save(page) : clickButton(page, 'Save'));
          await afterSave?.(page);
          await expect(form).toHaveCount(0);
        }
        const after = await collectServerData(page, world, requests);
        const paths = [...new Set([...before.keys(), ...after.keys()])];
        const changes = paths
          .map(path => ({ path, before: before.get(path) ?? '', after: after.get(path) ?? '' }))
          .filter(({ before, after }) => before !== after);
        expect.soft(changes, `changes by ${name}`).toEqual([]);
      });
  });
