import { devices, type Page } from '@playwright/test';
import {
  chooseOptions,
  chooseReport,
  clickButton,
  closeMessage,
  createIdleWaiter,
  expect,
  field,
  logIn,
  openBackOfficePage,
  row,
  test,
} from './fixtures.ts';

test.describe('on a laptop at 150% zoom', () => {
  test.use({ viewport: { width: 911, height: 420 } });

  test('the list is visible, and the form scrolls into view when the user edits a record', async ({ page, world }) => {
    await openBackOfficePage(page, 'eSIM sales invoices');
    const invoice = row(page, 'QI-1001');
    const openEditForm = async () => {
      await invoice.getByRole('button', { name: 'More' }).click();
      await clickButton(page, 'Edit');
      await expect(page.getByRole('heading', { name: 'Edit invoice: QI-1001' })).toBeInViewport();
      await expect(page.getByRole('combobox', { name: 'Dealer' })).toBeFocused();
    };
    await expect(invoice).toBeInViewport({ ratio: 0.8 });
    await openEditForm();
    await field(page, 'Units').fill('8');
    await page.getByRole('button', { name: 'Cancel' }).press('Enter');
    await expect(page.locator('summary')).toBeFocused();
    await openEditForm();
    // The form is still open, so editing the same record again must scroll back to it.
    await invoice.scrollIntoViewIfNeeded();
    await openEditForm();
    await field(page, 'Units').fill('7');
    await field(page, 'Units').press('Enter');
    await closeMessage(page, 'Sales Invoice Saved Successfully');
    expect(world.salesInvoices.find(({ invoiceNo }) => invoiceNo === 'QI-1001')).toMatchObject({ units: '7' });
    await expect(invoice).toBeInViewport({ ratio: 0.8 });
    // The focus is on the form's heading, so the user can press Enter to open the form for the next record.
    await expect(page.locator('summary')).toBeFocused();
  });

  test('trips, reports and maps scroll into view when the user opens them', async ({ page }) => {
    await logIn(page);
    await page.goto('/#/tabs/gridview/All');
    await clickButton(page, 'Trip');
    await expect(page.getByRole('button', { name: 'New trip' })).toBeInViewport({ ratio: 0.8 });
    await page.goto('/#/reports/null');
    await chooseReport(page, 'Trip summary report');
    await chooseOptions(page, 'Vehicle', 'KA01TX7790');
    await page.getByLabel('Range').selectOption('Last 7 days');
    await clickButton(page, 'Show');
    const trip = row(page, 'KA01TX7790').nth(2);
    await expect(trip).toBeInViewport({ ratio: 0.8 });
    await trip.click();
    await expect(page.getByRole('button', { name: 'Close the map' })).toBeInViewport({ ratio: 0.8 });

    // If the window has room for the report's fields and its rows, the fields stay visible for the next vehicle.
    await page.setViewportSize({ width: 1366, height: 540 });
    await clickButton(page, 'Show');
    await expect(trip).toBeVisible();
    await expect(page.getByRole('button', { name: 'Show', exact: true })).toBeInViewport({ ratio: 0.8 });
  });

  test('a place can be chosen on the map', async ({ page }) => {
    await logIn(page);
    await page.goto('/#/tabs/gridview/All');
    await page.getByText('KA01TX7790').first().click();
    await clickButton(page, 'Edit vehicle');
    await clickButton(page, 'Choose on the map');
    await page.locator('app-lat-long-map-picker .ol-viewport').click();
    await expect(page.getByRole('button', { name: 'Use this place' })).toBeInViewport({ ratio: 0.8 });
  });
});

/** Finds text on the page that's cut off. */
const findCutTexts = (page: Page) =>
  page.evaluate(() => {
    /** Returns the bounding boxes of the elements around a text node, innermost first. Skips inline elements. */
    const getSurroundingBoxes = (text: Node) => {
      const boxes: DOMRect[] = [];
      for (let element = text.parentElement!; element.tagName !== 'MAIN'; element = element.parentElement!) {
        const isBox = getComputedStyle(element).display !== 'inline';
        if (isBox) boxes.push(element.getBoundingClientRect());
      }
      return boxes;
    };

    const isCut = (text: Node) => {
      const range = document.createRange();
      range.selectNode(text);
      const { right, bottom } = range.getBoundingClientRect();
      const boxes = getSurroundingBoxes(text);
      const [nearestBox] = boxes;
      const isForScreenReaders = boxes.some(({ width }) => width <= 1);
      if (isForScreenReaders) return false;

      const roundingError = 1;
      const isCutOnTheRight = boxes.some(box => right > box.right + roundingError);
      // A text's bounding box can be slightly taller than its line.
      const textOverhang = 4;
      // Only check the innermost box, because the user may be able to scroll down in the outer ones.
      const isCutBelow = bottom > nearestBox.bottom + textOverhang;
      return isCutOnTheRight || isCutBelow;
    };

    const textNodes = document.createTreeWalker(document.querySelector('main')!, NodeFilter.SHOW_TEXT);
    const cutTexts: string[] = [];
    while (textNodes.nextNode()) {
      const text = textNodes.currentNode;
      if (isCut(text)) cutTexts.push(text.nodeValue!);
    }
    return cutTexts;
  });

test.describe('on a phone with large texts', () => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 5'];
  test.use({ ...phone, viewport: { width: 360, height: 740 } });

  test('no text is cut off', async ({ page }) => {
    const waitUntilIdle = createIdleWaiter(page);
    await logIn(page);
    await page.goto('/#/tabs/gridview/All');
    await page.getByText('KA01TX7790', { exact: true }).first().click();
    const pages = [
      ['/tabs/members/dashboard', /^Dashboard/],
      ['/livetrack/vin', /Live track/],
      ['/detail-view', /^KA01TX7790 ·/],
    ] as const;
    for (const [route, title] of pages)
      for (const size of ['100%', '130%', '150%']) {
        await page.goto(`/#${route}`);
        // Wait for the new page, because the previous one may also have an "Address" button.
        await expect(page).toHaveTitle(title);
        await page.evaluate(size => document.documentElement.style.setProperty('-webkit-text-size-adjust', size), size);
        await waitUntilIdle();
        const address = page.getByRole('button', { name: 'Address' });
        if (await address.isVisible()) await address.click();
        await waitUntilIdle();
        expect.soft(await findCutTexts(page), `${route} at ${size}`).toEqual([]);
      }
  });
});
