import { expect, loadingIndicators, createIdleWaiter, test } from './fixtures.ts';
import { pageGroups } from './page-groups.ts';

const servers = ['/fleettracking', '/fms', '/Admin', '/portal', '/helpdesk'];

/** What servers send instead of a response: an error status (`undefined`), the page of a proxy, or an error message. */
const refusal = { error: 'Out of order' };
const silence = [undefined, '<!doctype html><html><body>Please sign in</body></html>', refusal, [refusal]];
/** Responses without content, which may mean that there is no data. */
const scraps = [null, {}, [], [null]];

/** Login pages load no data. */
for (const { area, enter, pages } of pageGroups.filter(({ area }) => area !== 'Logins'))
  test(`${area}: every page opens and offers a retry when the servers fail`, async ({ page, demo }) => {
    test.slow();
    const rest = createIdleWaiter(page);
    await enter(page);
    await page.waitForLoadState('networkidle');

    const again = page.getByRole('button', { name: 'Try again' }).filter({ visible: true });

    /** Opens a page while all servers send the same response. Returns whether the page has sent requests to them. */
    const open = async (route: string, name: string, answer: unknown) => {
      demo.recover();
      servers.forEach(server => (answer === undefined ? demo.fail(server) : demo.answer(server, answer)));
      const before = demo.requests().length;
      await page.goto(`/#${route}`);
      await expect.soft(page, `the title of ${route}`).toHaveTitle(new RegExp(`${name}.* · `));
      await expect.soft(page.getByRole('main'), route).toBeVisible();
      await expect.soft(loadingIndicators(page), `what loads on ${route}`).toHaveCount(0);
      // Some parts send their requests only after the page is visible.
      await rest();
      const asked = demo.requests().slice(before);
      // Ignore requests for addresses, because a position without an address is still on the map.
      return asked.some(({ path }) => servers.some(server => path.startsWith(server)) && !path.includes('latlngto'));
    };

    for (const [index, [route, name = '']] of pages.entries())
      await test.step(route, async () => {
        if (!(await open(route, name, silence[index % silence.length]))) return;
        await expect.soft(again.first(), `another try on ${route}`).toBeVisible();
        demo.recover();
        // Repeat this, because successful parts may show others that have failed.
        await expect(async () => {
          await again.evaluateAll(buttons => buttons.forEach(button => (button as HTMLElement).click()));
          await expect(again, `tries that help on ${route}`).toHaveCount(0, { timeout: 1000 });
        }).toPass({ timeout: 30_000 });
        // Some parts load after others.
        await rest();
      });

    for (const [index, [route, name = '']] of pages.entries())
      await test.step(`${route} without content`, () => open(route, name, scraps[index % scraps.length]));
  });
