import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { AxeResults } from 'axe-core';
import { clickButton, createIdleWaiter, expect, openBackOfficePage, row, test } from './fixtures.ts';
import { omitValues } from './missing-values.ts';
import { pageGroups } from './page-groups.ts';

const axeSource = readFileSync('node_modules/axe-core/axe.min.js', 'utf8');

const softExpect = expect.configure({ soft: true, timeout: 3000 });

const axeRules = {
  // Columns that only contain buttons don't need a heading.
  'empty-table-header': { enabled: false },
  // Accessible names may differ from the visible text, e.g. "More" for the "⋯" button.
  'label-content-name-mismatch': { enabled: false },
};

/** Returns the accessibility rules that the page violates, each with the HTML of the first offending element. */
async function findViolations(page: Page) {
  await page.evaluate(axeSource);
  const options = JSON.stringify({ rules: axeRules, resultTypes: ['violations'] });
  // Exclude toasts and alerts, because their contrast is too low while they fade in.
  const { violations } = (await page.evaluate(
    `axe.run({ exclude: ['ion-toast', 'ion-alert'] }, ${options})`,
  )) as AxeResults;
  return violations.map(({ id, nodes }) => `${id}: ${nodes[0].html.slice(0, 160)} (${nodes.length})`);
}

/**
 * Returns the controls that extend past the right edge of the page, where users can't reach them. Ignores lists and
 * status bars, because they can scroll.
 */
const findUnreachableControls = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll('button, ion-button, a, input, select')]
      .filter(control => control.checkVisibility({ visibilityProperty: true }))
      .filter(control => !control.closest('[role=grid], app-status-bar'))
      .filter(control => control.getBoundingClientRect().right > innerWidth)
      .map(control => control.outerHTML.slice(0, 160)),
  );

/** Returns all texts and labels that show a missing value as "undefined", "null" or something similar. */
const findMissingValues = (page: Page) =>
  page.evaluate(() => {
    const labels = [...document.querySelectorAll('*')].flatMap(element => [
      ...['aria-label', 'aria-description', 'title', 'alt', 'placeholder'].map(name => element.getAttribute(name)),
      (element as HTMLInputElement).value,
    ]);
    return [document.title, ...document.body.innerText.split('\n'), ...labels].filter(
      text => typeof text === 'string' && /\b(null|undefined|NaN|Invalid Date)\b|\[object/.test(text),
    );
  });

for (const width of [1440, 390])
  test.describe(`at a width of ${width}`, () => {
    test.use({ viewport: { width, height: 844 } });

    for (const { area, startSession, pages } of pageGroups)
      test(`${area}: every page is accessible`, async ({ page }) => {
        test.slow();
        const waitUntilIdle = createIdleWaiter(page);
        await startSession(page);
        const errors: string[] = [];
        if (width === 390) {
          await omitValues(page);
          page.on('console', message => message.type() === 'error' && errors.push(message.text()));
        }
        const titles = new Set<string>();
        for (const [route, name] of pages)
          await test.step(route, async () => {
            await page.goto(`/#${route}`);
            await expect(page.getByRole('main')).toBeVisible();
            await waitUntilIdle();
            expect.soft(await findViolations(page), route).toEqual([]);
            expect.soft(await findMissingValues(page), `missing values on ${route}`).toEqual([]);
            expect.soft(errors.splice(0), `errors on ${route}`).toEqual([]);
            if (width === 1440) {
              await page.setViewportSize({ width: 820, height: 844 });
              await softExpect.poll(() => findUnreachableControls(page), `${route} on a tablet`).toEqual([]);
              await page.setViewportSize({ width, height: 844 });
            }
            const title = (await page.title()).split(' · ')[0];
            if (title === 'Not available') return;
            if (name) expect.soft(title, `the title of ${route}`).toContain(name);
            expect.soft(titles, `titles of the pages before ${route}`).not.toContain(title);
            titles.add(title);
          });
      });
  });

test('popups with a form or a list are accessible', async ({ page }) => {
  await openBackOfficePage(page, 'eSIM deliveries');
  await clickButton(page, 'Add delivery');
  await expect(page.getByRole('dialog', { name: 'New delivery' })).toBeVisible();
  expect(await findViolations(page)).toEqual([]);
  await clickButton(page, 'Cancel');
  await clickButton(row(page, 'QI-2002'), 'View Detail');
  await expect(page.locator('app-popup').getByRole('grid')).toBeVisible();
  expect(await findViolations(page)).toEqual([]);
});
