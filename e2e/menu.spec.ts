import { menu } from '../src/app/menu.ts';
import { clickButton, expect, logIn, openPage, setSessionValues, test } from './fixtures.ts';

test('menu groups can be collapsed, and a long menu can be searched', async ({ page }) => {
  await logIn(page);
  const nav = page.getByRole('navigation', { name: 'Main menu' });
  const entry = (name: string) => nav.getByRole('button', { name, exact: true });
  await entry('Fleet').click();
  await expect(entry('Grid view')).toBeHidden();
  await page.reload();
  await expect(entry('Dashboard')).toBeHidden();
  await entry('Fleet').click();

  await setSessionValues(page, { mainMenu: JSON.stringify(Object.keys(menu)) });
  await expect(entry('Grid view')).toBeVisible();
  await nav.getByLabel('Search the menu').fill('diagnosis');
  await expect(nav.getByRole('button', { name: 'iagnosis' })).toHaveText(['Diagnosis', 'IMEI diagnosis']);
  await nav.getByLabel('Search the menu').fill('diag imei');
  await page.keyboard.press('Enter');
  await expect(page).toHaveTitle('IMEI diagnosis · Fleet');
  await expect(page.getByLabel('IMEI', { exact: true })).toBeFocused();
  await expect(entry('IMEI diagnosis')).toHaveAttribute('aria-current', 'page');
  await expect(entry('IMEI diagnosis')).toBeInViewport();
});

test('the keyboard can skip the menu, and all pages but the start pages have a back button', async ({ page }) => {
  await logIn(page);
  await page.getByRole('button', { name: 'Grid view' }).click();
  await expect(page.getByRole('heading', { name: 'Grid view', level: 1 })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Back' })).toBeHidden();
  await page.getByRole('button', { name: 'Diagnosis', exact: true }).click();
  await page.getByRole('button', { name: 'Skip to content' }).press('Enter');
  await expect(page.getByRole('main')).toBeFocused();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(page).toHaveURL(/gridview/);

  // Users with few permissions have a different start page, which has no back button either.
  await setSessionValues(page, { mainMenu: JSON.stringify(['Reports']) });
  await page.goto('/#/dashboard');
  await expect(page.getByRole('heading', { name: 'Reports', level: 1 })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Back' })).toBeHidden();
});

test("the back button doesn't leave the app if the first page was opened in a new tab", async ({ page, context }) => {
  await logIn(page, 'lotus');
  const tab = await context.newPage();
  await tab.goto('/#/class-table');
  await openPage(tab, 'Gates');
  await clickButton(tab, 'Back');
  await expect(tab).toHaveURL(/class-table/);
  await clickButton(tab, 'Back');
  await expect(tab).toHaveURL(/student-details/);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });

  test('the menu keeps the focus while it is open, and returns it when it closes', async ({ page }) => {
    await logIn(page);
    await page.getByRole('button', { name: 'Menu' }).click();
    const nav = page.getByRole('navigation', { name: 'Main menu' });
    await expect(nav).toBeFocused();
    for (let step = 0; step < 20; step++) await page.keyboard.press('Tab');
    expect(await page.evaluate(() => document.activeElement?.closest('.page'))).toBeNull();
    await page.keyboard.press('Escape');
    await expect(nav).toBeHidden();
    await expect(page.getByRole('button', { name: 'Menu' })).toBeFocused();
  });

  test("the browser's back button closes the menu before it leaves the page", async ({ page }) => {
    await logIn(page);
    const nav = page.getByRole('navigation', { name: 'Main menu' });
    await page.getByRole('button', { name: 'Menu' }).click();
    await nav.getByRole('button', { name: 'Grid view' }).click();
    await expect(page).toHaveURL(/gridview/);
    await page.getByRole('button', { name: 'Menu' }).click();
    await page.goBack();
    await expect(nav).toBeHidden();
    await expect(page).toHaveURL(/gridview/);
    await page.goBack();
    await expect(page).toHaveURL(/dashboard/);
  });
});
