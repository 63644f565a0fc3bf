import { createIdleWaiter, expect, loadingIndicators, test } from './fixtures.ts';
import { pageGroups } from './page-groups.ts';

const servers = ['/fleettracking', '/fms', '/Admin', '/portal', '/helpdesk'];

const httpError = Symbol('An error status without content');
const proxyPage = '<!doctype html><html><body>Please sign in</body></html>';
const errorRecord = { error: 'Out of order' };
const failedResponses = [httpError, proxyPage, errorRecord, [errorRecord]];
/** Empty responses, which may just mean that there's no data. */
const emptyResponses = [null, {}, [], [null]];

/**
 * Whether a request loads data that the page can't do without. Addresses aren't essential, because the map shows the
 * position anyway.
 */
function isEssentialRequest({ path }: { path: string }) {
  const isAddressRequest = path.includes('latlngto');
  return !isAddressRequest && servers.some(server => path.startsWith(server));
}

// Skip the `Logins` group, since its pages have no data to show.
for (const { area, startSession, pages } of pageGroups.filter(({ area }) => area !== 'Logins'))
  test(`${area}: every page opens and offers a retry when the servers fail`, async ({ page, demo }) => {
    test.slow();
    const waitUntilIdle = createIdleWaiter(page);
    await startSession(page);
    await page.waitForLoadState('networkidle');

    const retryButtons = page.getByRole('button', { name: 'Try again' }).filter({ visible: true });

    /** Makes all servers send the same response to every request. */
    const setResponseOfAllServers = (response: unknown) => {
      demo.recover();
      for (const server of servers) {
        if (response === httpError) demo.fail(server);
        else demo.respondWith(server, response);
      }
    };

    /** Opens a page and checks that it's displayed, even if it has no data. */
    const openPage = async (route: string, title: string) => {
      await page.goto(`/#${route}`);
      await expect.soft(page, `the title of ${route}`).toHaveTitle(new RegExp(`${title}.* · `));
      await expect.soft(page.getByRole('main'), route).toBeVisible();
      await expect.soft(loadingIndicators(page), `loading indicators on ${route}`).toHaveCount(0);
      // Some parts of a page only send their requests once the page is visible.
      await waitUntilIdle();
    };

    for (const [index, [route, title = '']] of pages.entries())
      await test.step(route, async () => {
        setResponseOfAllServers(failedResponses[index % failedResponses.length]);
        const requestCount = demo.requests().length;
        await openPage(route, title);
        const needsData = demo.requests().slice(requestCount).some(isEssentialRequest);
        if (!needsData) return;

        await expect.soft(retryButtons.first(), `retry button on ${route}`).toBeVisible();
        demo.recover();
        // When one part of the page has loaded, it may reveal others that have failed. Keep clicking until no retry
        // button is left.
        await expect(async () => {
          await retryButtons.evaluateAll(buttons => buttons.forEach(button => (button as HTMLElement).click()));
          await expect(retryButtons, `retry buttons that are left on ${route}`).toHaveCount(0, { timeout: 1000 });
        }).toPass({ timeout: 30_000 });
        // Some parts only load after others. Wait for them too, or their requests would get the responses meant for the
        // next page.
        await waitUntilIdle();
      });

    for (const [index, [route, title = '']] of pages.entries())
      await test.step(`${route} without content`, async () => {
        setResponseOfAllServers(emptyResponses[index % emptyResponses.length]);
        await openPage(route, title);
      });
  });
