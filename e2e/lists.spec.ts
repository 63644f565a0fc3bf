import type { Page } from '@playwright/test';
import writeExcelFile, { type SheetData } from 'write-excel-file/node';
import type { AssignableVehicles } from '../src/app/delar-application/stock/dealer-assign/dealer-assign.page.ts';
import {
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  columnFilter,
  createSpreadsheet,
  expect,
  logIn,
  logInBackOffice,
  logInDealer,
  logOut,
  openBackOfficePage,
  openPage,
  row,
  selectRows,
  test,
  toast,
  waitOutDoubleClick,
} from './fixtures';

/** Replaces cell A3 with `#N/A`, as if its formula had failed. */
const insertFormulaError = (xml: string) => xml.replace(/<c r="A3".*?<\/c>/, '<c r="A3" t="e"><v>#N/A</v></c>');

async function openList(page: Page, path: string) {
  await logInDealer(page);
  await page.goto(`/#/tabs-login/${path}`);
  await expect(page.getByRole('gridcell').first()).toBeVisible();
}

test('an action applies to the highlighted row, whether it was clicked or ticked', async ({ page, world }) => {
  await openList(page, 'inventory-details');
  const [firstImei, secondImei, thirdImei] = world.devices.filterBy('dealerId', 'north').map(({ imeiNo }) => imeiNo);
  const expectActionOn = async (imei: string) => {
    await page.getByRole('button', { name: 'Slot', exact: true }).click();
    await expect(page.getByRole('heading', { name: `Device: ${imei}` })).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(page.locator('app-inventory-popup')).toBeHidden();
  };
  await row(page, firstImei).getByText(firstImei).click();
  await row(page, secondImei).getByRole('checkbox').click();
  await expectActionOn(secondImei);
  // The list has reloaded and lost its ticks, but it keeps the current row.
  await expectActionOn(secondImei);
  await row(page, thirdImei).getByRole('checkbox').click();
  await row(page, firstImei).getByRole('checkbox').click();
  await row(page, firstImei).getByRole('checkbox').click();
  await expectActionOn(thirdImei);
});

test('an action ignores a clicked row that is no longer visible, but ticked rows stay ticked', async ({
  page,
  world,
}) => {
  await openList(page, 'inventory-details');
  const [firstImei, secondImei] = world.devices.filterBy('dealerId', 'north').map(({ imeiNo }) => imeiNo);
  await selectRows(page, 'Imei Number', firstImei);
  await row(page, secondImei).getByText(secondImei).click();
  await columnFilter(page, 'Imei Number').fill(firstImei);
  await expect(row(page, secondImei)).toBeHidden();
  await clickButton(page, 'Slot');
  await expect(toast(page)).toContainText('Please select a row');
  await expect(page.getByText('1 ticked')).toBeVisible();

  await columnFilter(page, 'Imei Number').fill('');
  await row(page, secondImei).getByText(secondImei).click();
  await clickButton(page, 'Next Page');
  await expect(row(page, secondImei)).toBeHidden();
  await clickButton(page, 'Previous Page');
  await expect(row(page, secondImei)).toBeVisible();
  await expect(page.locator('.current-row')).toHaveCount(0);
  await expect(page.getByText('1 ticked')).toBeVisible();

  const selectAllBox = page.getByRole('columnheader').getByRole('checkbox');
  await selectAllBox.click();
  await expect(page.getByText('100 ticked')).toBeVisible();
  await clickButton(page, 'Next Page');
  await expect(selectAllBox).not.toBeChecked();
});

/** An arrow button that scrolls a list all the way up or down. Only visible once the user has scrolled. */
const arrow = (page: Page, edge: 'top' | 'end') =>
  page.getByRole('button', { name: `Scroll all the way ${edge === 'top' ? 'up' : 'down'}` });
const getScrollTop = (page: Page) => page.locator('.ag-grid-viewport').evaluate(({ scrollTop }) => scrollTop);
const getDistanceToEnd = (page: Page) =>
  page
    .locator('.ag-grid-viewport')
    .evaluate(({ scrollHeight, clientHeight, scrollTop }) => Math.abs(scrollHeight - clientHeight - scrollTop));

test('arrows scroll a list to its top and its end, without moving or covering anything', async ({ page }) => {
  await page.setViewportSize({ width: 911, height: 420 });
  await openBackOfficePage(page, 'BSNL certificates by device');
  const cell = page.locator('.ag-row').nth(2).getByRole('gridcell').nth(1);
  await cell.click();
  const rowArea = page.locator('.ag-grid-viewport');
  const positionBefore = await rowArea.boundingBox();
  await expect(arrow(page, 'top')).toBeHidden();
  await page.mouse.wheel(0, 50);
  await arrow(page, 'end').click();
  await expect.poll(() => getDistanceToEnd(page)).toBeLessThan(1);
  expect(await rowArea.boundingBox()).toEqual(positionBefore);
  expect((await arrow(page, 'end').boundingBox())!.y).toBeGreaterThanOrEqual(
    positionBefore!.y + positionBefore!.height,
  );

  // The list keeps its current row and the keyboard focus.
  await expect(page.locator('.current-row')).toHaveCount(1);
  await expect(page.locator('.current-row .ag-cell:focus')).toHaveCount(1);
  await arrow(page, 'top').click();
  await expect.poll(() => getScrollTop(page)).toBe(0);
  await expect(arrow(page, 'top')).toBeHidden();
  await expect(cell).toBeFocused();

  // A filter can leave so few rows that there is nothing to scroll.
  await cell.hover();
  await page.mouse.wheel(0, 50);
  await expect(arrow(page, 'top')).toBeVisible();
  await columnFilter(page, 'Request No').fill('5047');
  await expect(arrow(page, 'top')).toBeHidden();
});

test('the keyboard reaches the arrows after the rows, and keeps the focus when the list is at its top', async ({
  page,
}) => {
  await page.setViewportSize({ width: 911, height: 420 });
  await openBackOfficePage(page, 'BSNL certificates by device');
  const cell = page.locator('.ag-row').nth(2).getByRole('gridcell').nth(1);
  await cell.click();
  await page.mouse.wheel(0, 50);
  await expect(arrow(page, 'top')).toBeVisible();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect.poll(() => getScrollTop(page)).toBe(0);
  await expect(arrow(page, 'top')).toBeFocused();
  await page.keyboard.press('Shift+Tab');
  await expect(cell).toBeFocused();
  await expect(arrow(page, 'top')).toBeHidden();
});

test('an arrow scrolls a long list in half a second, unless the user scrolls in the meantime', async ({ page }) => {
  await openList(page, 'inventory-details');
  await page.emulateMedia({ reducedMotion: 'no-preference' });
  await page.locator('.ag-row').first().hover();
  await page.mouse.wheel(0, 50);
  await expect(arrow(page, 'end')).toBeVisible();
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);

  await arrow(page, 'end').dispatchEvent('click');
  await page.clock.runFor(200);
  expect(await getScrollTop(page)).toBeGreaterThan(50);
  expect(await getDistanceToEnd(page)).toBeGreaterThan(1);
  await page.clock.runFor(400);
  expect(await getDistanceToEnd(page)).toBeLessThan(1);

  await arrow(page, 'top').dispatchEvent('click');
  await page.clock.runFor(200);
  await page.mouse.wheel(0, 10);
  await page.clock.runFor(400);
  expect(await getScrollTop(page)).toBeGreaterThan(50);
});

test('a page that is one long list has the arrows too', async ({ page }) => {
  await logInDealer(page);
  await page.getByRole('link', { name: /Total/ }).click();
  const cards = page.locator('app-assert-list-card');
  await cards.first().hover();
  await page.mouse.wheel(0, 50);
  await arrow(page, 'end').click();
  await expect(page.locator('app-scroll-end')).toBeHidden();
  await expect(cards.last()).toBeInViewport({ ratio: 1 });
  // The mouse wheel still works while the pointer is over the arrow.
  await page.mouse.wheel(0, -400);
  await expect(cards.last()).not.toBeInViewport({ ratio: 1 });
  await arrow(page, 'top').click();
  await expect(cards.first()).toBeInViewport({ ratio: 1 });
});

test('a list keeps its scroll position and current row after a reload', async ({ page, demo }) => {
  await openList(page, 'inventory-details');
  await page.getByRole('columnheader', { name: 'Imei Number' }).click();
  await page.getByRole('gridcell').first().hover();
  await page.mouse.wheel(0, 2000);
  await expect.poll(() => getScrollTop(page)).toBeGreaterThan(1900);
  await page.mouse.click(500, 500);
  const currentRow = page.locator('.current-row');
  const stateBefore = [await getScrollTop(page), await currentRow.textContent()];
  await clickButton(page, 'Comments');
  await page.getByLabel('Comments').fill('Sent for repair');
  const requestCount = demo.requests('').length;
  await clickButton(page, 'Save');
  await expect(page.locator('app-inventory-popup')).toBeHidden();
  await expect.poll(() => demo.requests('').length).toBeGreaterThan(requestCount + 1);
  await expect(currentRow).toBeInViewport();
  expect([await getScrollTop(page), await currentRow.textContent()]).toEqual(stateBefore);
});

test('the Tab key moves into a list and out of it, and Enter keeps the focus on the cell', async ({ page }) => {
  await openList(page, 'inventory-details');
  const focusedElement = page.locator('*:focus');
  await row(page, 'KA01').first().getByRole('gridcell').nth(2).click();
  await page.keyboard.press('ArrowDown');
  const cellText = await focusedElement.textContent();
  await page.keyboard.press('Enter');
  await expect(page.locator('.current-row').filter({ hasText: cellText! }).first()).toBeVisible();
  await expect(focusedElement).toHaveText(cellText!);
  await page.keyboard.press('Tab');
  await expect(page.locator('.ag-row *:focus')).toHaveCount(0);
  // The first key press focuses the page size field, and the second one focuses the list.
  await page.keyboard.press('Shift+Tab');
  await page.keyboard.press('Shift+Tab');
  await expect(page.locator('.ag-row *:focus')).toHaveCount(1);
});

test('double-clicking a download or an export saves only one file', async ({ page }) => {
  await logInBackOffice(page);
  await openPage(page, 'Renewal batches');
  const files: string[] = [];
  page.on('download', file => files.push(file.suggestedFilename()));
  const download = row(page, '902').getByRole('button', { name: 'Download' });
  await download.dblclick();
  await expect.poll(() => files).toEqual(['ICCID Details.xlsx']);
  await page.getByRole('button', { name: 'Export' }).dblclick();
  await expect.poll(() => files).toEqual(['ICCID Details.xlsx', 'Sensorise RSU.xlsx']);
  // If the double-click had saved a second file, that file would be listed before this one.
  await download.click();
  await expect.poll(() => files).toEqual(['ICCID Details.xlsx', 'Sensorise RSU.xlsx', 'ICCID Details.xlsx']);
});

test('a spreadsheet with a wrong column name is refused with the reason', async ({ page }) => {
  await logInDealer(page);
  await page.goto('/#/tabs-login/stock-uploader');
  await page
    .locator('input[type=file]')
    .setInputFiles(await createSpreadsheet('a.xlsx', [['imei no'], ['358899051234567']]));
  const reason = 'Row 1 has the column “imei no”. It must be named IMEI_NO.';
  await expect(page.getByText(reason)).toBeVisible();
  await page.getByRole('button', { name: 'Upload', exact: true }).click();
  await expect(page.locator('ion-alert')).toContainText("Check your excell file,don't enter blank spaces");
  await expect(page.locator('ion-alert')).toContainText(reason);
});

test('spreadsheets can contain extra spaces and other spellings, and errors name the row', async ({
  page,
  demo,
  world,
}) => {
  const { imeiNo } = world.fleet('acme')[0].record;
  await openBackOfficePage(page, 'Device block');
  const fileTransforms = { 'xl/worksheets/sheet{id}.xml': { transform: insertFormulaError } };
  const rows = [['imei'], [imeiNo], ['looked up']];
  const buffer = await writeExcelFile(
    rows,
    { sheet: 'Sheet1' },
    { features: [{ files: { transform: fileTransforms } }] },
  ).toBuffer();
  await page.locator('input[type=file]').setInputFiles({ name: 'list.xlsx', mimeType: '', buffer });
  await expect(page.getByText('Row 3 has no imei')).toBeVisible();
  await chooseSpreadsheet(page, [['imei'], [`'${imeiNo.slice(0, 6)} ${imeiNo.slice(6)}\u200b`]]);
  await page.getByRole('radiogroup', { name: 'Action for the list' }).getByText('Disable').click();
  await clickButton(page, 'Disable list');
  await closeMessage(page, 'Successfully Disabled');
  await expect(row(page, imeiNo)).toBeVisible();

  demo.fail('/esim/getServiceProvider', 500, 1);
  await openPage(page, 'Account products');
  const columns = [
    'serviceprovider',
    'cardstatus',
    'productid',
    'productname',
    'purchaserate',
    'rate',
    'validityperiod',
  ];
  const product = ['orbit', 'active', 'O-1', 'Orbit renewal', 4.35 * 100, 500];
  await chooseSpreadsheet(page, [columns, [...product, 1]]);
  await closeMessage(page, 'Orbit renewal has the validity “1”');
  await chooseSpreadsheet(page, [columns, [...product, '1 year']]);
  await chooseOptions(page, 'Dealer for the spreadsheet', 'east');
  await clickButton(page.locator('app-sheet-chooser'), 'Save');
  await closeMessage(page, 'Zoho Book Product Details Saved Successfully');
  expect(demo.requests('/esim/saveZohoBooksBulkProducts')[0]).toMatchObject({
    body: [{ serviceprovider: 'Orbit', cardstatus: 'Active', purchaserate: '435', validityperiod: '1 Year' }],
  });
  await logOut(page);

  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Student upload');
  const header = ['Student Name', 'Roll No', 'Parent Mobile Number', 'TagId'];
  const student = ['Nila', 7, '+91 90000 00099', '8300100099 '];
  const chooseFile = async (rows: SheetData, name?: string) =>
    page.locator('input[type=file]').setInputFiles(await createSpreadsheet('list.xlsx', rows, name));
  await chooseFile([header, student], 'Class 5');
  await closeMessage(page, 'Its first sheet must be named Sheet1');
  for (const [wrongRow, reason] of [
    [['Total', 1], 'Row 3 looks like a total'],
    [[null, '12A'], 'Row 3 has “12A”'],
    [['Arun', 8, '90000 00098, 90000 00097'], 'Row 3: Parent Mobile Number must be a single ten-digit number'],
  ] as const) {
    await chooseFile([header, student, [...wrongRow]]);
    await closeMessage(page, reason);
  }
  const totalWarning = 'Row 3 looks like a total';
  await chooseFile([header, student, ['Total Kumar', 8]]);
  await expect(page.locator('ion-alert')).toContainText(totalWarning);
  await waitOutDoubleClick(page);
  await page.keyboard.press('Escape');
  await expect(page.locator('app-sheet-chooser')).toContainText(totalWarning);
  await chooseFile([header, student, ['Total Kumar', 8]]);
  await closeMessage(page, totalWarning, 'It is not a total');
  await clickButton(page, 'Upload');
  await closeMessage(page, '2 students added');
  expect(world.school.students.findBy('tagId', '8300100099')).toMatchObject({ parentId: '9000000099' });
});

test('the main action is beside the title, and the keyboard reaches it between the search and the list', async ({
  page,
}) => {
  await openBackOfficePage(page, 'eSIM deliveries');
  const add = page.getByRole('button', { name: 'Add delivery' });
  const title = page.getByRole('heading', { name: 'eSIM deliveries' });
  for (const width of [1440, 911, 768]) {
    await page.setViewportSize({ width, height: 900 });
    const [button, heading] = [(await add.boundingBox())!, (await title.boundingBox())!];
    expect(button.x, `at a width of ${width}`).toBeGreaterThanOrEqual(heading.x + heading.width);
    expect(button.y, `at a width of ${width}`).toBeLessThan(heading.y + heading.height);
  }
  await page.getByRole('button', { name: 'Clear' }).focus();
  await page.keyboard.press('Tab');
  await expect(add).toBeFocused();
});

test('the actions of a list move into a menu if there is no room for their buttons', async ({ page }) => {
  await page.setViewportSize({ width: 768, height: 1024 });
  await openList(page, 'renewal-invoice-details');
  const moreButtons = page.getByRole('button', { name: 'More' });
  const detailButtons = page.getByRole('gridcell').getByRole('button', { name: 'Details' });
  await moreButtons.first().click();
  await clickButton(page, 'Details');
  await expect(page.locator('app-popup')).toContainText('SI-4001');
  await page.keyboard.press('Escape');
  await expect(detailButtons).toHaveCount(0);

  const headings = page.getByRole('columnheader');
  const getWidth = async () => (await headings.first().boundingBox())!.width;
  await headings.first().locator('.ag-header-cell-resize').dragTo(headings.nth(1));
  const chosenWidth = await getWidth();
  await page.setViewportSize({ width: 1440, height: 900 });
  await expect(detailButtons.first()).toBeVisible();
  await expect(moreButtons).toHaveCount(0);
  expect(await getWidth()).toBe(chosenWidth);

  // This list's buttons would take up less than a third of its width. They still move into the menu, because they would
  // push the balance out of view.
  await page.setViewportSize({ width: 1150, height: 900 });
  await page.goto('/#/tabs-login/sales-invoice-details');
  await expect(moreButtons.first()).toBeVisible();
  await expect(detailButtons).toHaveCount(0);
});

test("a long text doesn't push the other columns out of view", async ({ page, world }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  for (const operator of world.operators.filterBy('companyId', 'acme'))
    operator.address = 'No 12, 3rd Cross, Mill Lane Industrial Area, Phase 2';
  await logIn(page);
  await page.goto('/#/manage-fleet/operators');
  await expect(page.getByRole('gridcell', { name: '2024-02-29' })).toBeInViewport({ ratio: 1 });
});

test('a column shrinks when its texts become shorter', async ({ page }) => {
  let plateNo = 'Generator of the cold store behind the harbour, second floor';
  await page.route('**/global/getAssignVehicle*', async route => {
    const response = await route.fetch();
    const assignedVehicles = (await response.json()) as AssignableVehicles;
    const vehicledetail = assignedVehicles.vehicledetail.map(vehicle => ({ ...vehicle, plateNo }));
    await route.fulfill({ response, json: { ...assignedVehicles, vehicledetail } });
  });
  await openList(page, 'dealer-assign');
  const getWidth = async () => (await page.getByRole('columnheader', { name: 'Plate No' }).boundingBox())!.width;
  const widthBefore = await getWidth();
  plateNo = 'KA01TX7790';
  await clickButton(page, 'Refresh');
  await expect.poll(getWidth).toBeLessThan(widthBefore);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('the name and the actions of a row stay visible while the list scrolls sideways', async ({ page, world }) => {
    await openList(page, 'inventory-details-new');
    const [{ imeiNo }] = world.devices.filterBy('dealerId', 'north');
    await page.mouse.move(200, 400);
    await page.mouse.wheel(600, 0);
    await expect(page.getByRole('columnheader', { name: 'Dealer Name' })).toBeInViewport();
    await expect(page.getByRole('gridcell', { name: imeiNo })).toBeInViewport();
    await page.getByRole('button', { name: 'More' }).first().click();
    await page.getByRole('button', { name: 'Remove' }).click();
    await expect(page.locator('ion-alert')).toContainText(`Remove ${imeiNo}?`);
    await page.locator('ion-alert').getByRole('button', { name: 'Remove' }).click();
    await expect(page.getByRole('gridcell', { name: imeiNo })).toBeHidden();
  });

  test('an arrow scrolls to the last card, although most cards are only drawn near the end', async ({ page }) => {
    await logIn(page);
    await page.goto('/#/manage-fleet/vehicles');
    await page.locator('app-card').first().hover();
    await page.mouse.wheel(0, 50);
    await arrow(page, 'end').click();
    await expect(page.locator('app-card').nth(39)).toBeInViewport({ ratio: 1 });
    await arrow(page, 'top').click();
    await expect(page.locator('app-card').first()).toBeInViewport({ ratio: 1 });
  });

  test('the page bar has room for large numbers and for the arrows', async ({ page, demo, world }) => {
    const [{ imeiNo }] = world.devices;
    const devices = Array.from({ length: 12_345 }, () => ({ companyid: 'north', imeino: imeiNo }));
    demo.respondWith('/sensorise/getIccidDetails', devices);
    await openList(page, 'inventory-details');
    await page.getByLabel('Page number').fill('11');
    await page.getByLabel('Page number').press('Enter');
    const nextButton = page.getByRole('button', { name: 'Next Page' });
    const positionBefore = await nextButton.boundingBox();
    await page.locator('.ag-row').first().hover();
    await page.mouse.wheel(0, 50);
    await expect(arrow(page, 'top')).toBeVisible();
    expect(await nextButton.boundingBox()).toEqual(positionBefore);

    const parts = [
      page.getByText('1,001 to 1,100 of 12,345', { exact: true }),
      nextButton,
      arrow(page, 'top'),
      arrow(page, 'end'),
    ];
    let previousEnd = 0;
    for (const part of parts) {
      const { x, width } = (await part.boundingBox())!;
      expect(x, String(part)).toBeGreaterThanOrEqual(previousEnd);
      previousEnd = x + width;
    }
    expect(previousEnd).toBeLessThanOrEqual(390);
  });

  test('numbers are sorted and filtered by their value', async ({ page, demo }) => {
    const rates = ['1,500.00', '4', 15_000, '12,500', ...Array<number>(9).fill(20)];
    demo.respondWith(
      '/esim/getZohoBooksProductsDetails',
      rates.map((rate, id) => ({ id, productname: `Product ${id}`, rate })),
    );
    await logInBackOffice(page);
    await page.goto('/#/tabs-login/zoho-books-products');
    await expect(page.getByRole('gridcell').first()).toBeVisible();
    await page.mouse.move(200, 400);
    await page.mouse.wheel(900, 0);
    const heading = page.getByRole('columnheader', { name: 'Rate', exact: true });
    const rateCells = page.locator('[role=gridcell][col-id=rate]');
    await heading.click();
    await heading.click();
    await expect(rateCells.first()).toHaveText('15,000.00');
    await expect(rateCells.nth(1)).toHaveText('12,500.00');

    await heading.locator('.ag-header-cell-filter-button').click();
    await page.getByRole('combobox', { name: 'Filtering operator' }).click();
    await page.getByRole('option', { name: 'Equals' }).click();
    await page.getByRole('textbox', { name: 'Filter Value' }).fill('1500');
    await expect(rateCells).toHaveText(['1,500.00']);
  });

  test('the name column stays wide if one name is very long', async ({ page }) => {
    await logIn(page, 'lotus', 'lotus');
    await page.goto('/#/student-details');
    await expect(page.getByText('Venkatanarasimharaju')).toBeVisible();
    const name = page.getByRole('columnheader', { name: 'Student Name' });
    expect((await name.boundingBox())!.width).toBeGreaterThan(200);
  });

  test('rarely used actions and hints are collapsed', async ({ page }) => {
    await logInDealer(page);
    await page.goto('/#/stocks');
    await expect(page.getByText('Columns: imeino')).toBeHidden();
    await page.getByRole('button', { name: 'Columns needed for' }).click();
    await expect(page.getByText('Columns: imeino')).toBeVisible();
    await page.getByRole('button', { name: 'More' }).first().click();
    await expect(page.getByRole('button', { name: 'Export' })).toBeVisible();
  });

  test("ticking a row doesn't move the other rows", async ({ page }) => {
    await openList(page, 'esim-customer-ca-details');
    const [firstCheckbox, secondCheckbox] = [2, 3].map(index => page.getByRole('row').nth(index).getByRole('checkbox'));
    await expect(firstCheckbox).toBeVisible();
    const positionBefore = await secondCheckbox.boundingBox();
    await firstCheckbox.click();
    await expect(page.getByRole('button', { name: 'Renewal' })).toBeInViewport();
    expect(await secondCheckbox.boundingBox()).toEqual(positionBefore);
  });
});
