import { createIdleWaiter, expect, loadingIndicators, test } from './fixtures.ts';
import { pageGroups } from './page-groups.ts';

const servers = ['/fleettracking', '/fms', '/Admin', '/portal', '/helpdesk'];

const errorRecord = { error: 'Out of order' };
/** What servers send instead of a response: an error status (`undefined`), the page of a proxy, or an error message. */
const failedResponses = [
  undefined,
  '<!doctype html><html><body>Please sign in</body></html>',
  errorRecord,
  [errorRecord],
];
/** Responses without content, which may mean that there is no data. */
const emptyResponses = [null, {}, [], [null]];

/** Login pages load no data. */
for (const { area, startSession, pages } of pageGroups.filter(({ area }) => area !== 'Logins'))
  test(`${area}: every page opens and offers a retry when the servers fail`, async ({ page, demo }) => {
    test.slow();
    const waitUntilIdle = createIdleWaiter(page);
    await startSession(page);
    await page.waitForLoadState('networkidle');

    const retryButtons = page.getByRole('button', { name: 'Try again' }).filter({ visible: true });

    /**
     * Opens a page while all servers send the same response; `undefined` stands for an HTTP error. Returns whether the page
     * has sent requests to them.
     */
    const openAndCheckForRequests = async (route: string, name: string, responseBody: unknown) => {
      demo.recover();
      servers.forEach(server =>
        responseBody === undefined ? demo.fail(server) : demo.respondWith(server, responseBody),
      );
      const requestCount = demo.requests().length;
      await page.goto(`/#${route}`);
      await expect.soft(page, `the title of ${route}`).toHaveTitle(new RegExp(`${name}.* · `));
      await expect.soft(page.getByRole('main'), route).toBeVisible();
      await expect.soft(loadingIndicators(page), `loading indicators on ${route}`).toHaveCount(0);
      // Some parts send their requests only after the page is visible.
      await waitUntilIdle();
      const newRequests = demo.requests().slice(requestCount);
      // Ignore requests for addresses, because a position without an address is still on the map.
      return newRequests.some(({ path }) => {
        const isAddressRequest = path.includes('latlngto');
        return !isAddressRequest && servers.some(server => path.startsWith(server));
      });
    };

    for (const [index, [route, name = '']] of pages.entries())
      await test.step(route, async () => {
        const response = failedResponses[index % failedResponses.length];
        const hasSentRequests = await openAndCheckForRequests(route, name, response);
        if (!hasSentRequests) return;
        await expect.soft(retryButtons.first(), `retry button on ${route}`).toBeVisible();
        demo.recover();
        // Repeat this, because successful parts may show others that have failed.
        await expect(async () => {
          await retryButtons.evaluateAll(buttons => buttons.forEach(button => (button as HTMLElement).click()));
          await expect(retryButtons, `retry buttons that are left on ${route}`).toHaveCount(0, { timeout: 1000 });
        }).toPass({ timeout: 30_000 });
        // Some parts load after others.
        await waitUntilIdle();
      });

    for (const [index, [route, name = '']] of pages.entries())
      await test.step(`${route} without content`, () =>
        openAndCheckForRequests(route, name, emptyResponses[index % emptyResponses.length]));
  });
