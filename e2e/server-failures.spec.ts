import { expect, loadingIndicators, createIdleWaiter, test } from './fixtures.ts';
import { pageGroups } from './page-groups.ts';

const servers = ['/fleettracking', '/fms', '/Admin', '/portal', '/helpdesk'];

/** What stands in place of an answer: a failure, a page of a proxy, or a word about what went wrong. */
const refusal = { error: 'Out of order' };
const silence = [undefined, '<!doctype html><html><body>Please sign in</body></html>', refusal, [refusal]];
/** Answers without anything in them, which may be all there is to tell. */
const scraps = [null, {}, [], [null]];

/** A login page asks for nothing that it shows. */
for (const { area, enter, pages } of pageGroups.filter(({ area }) => area !== 'Logins'))
  test(`${area}: every page opens and offers a retry when the servers fail`, async ({ page, demo }) => {
    test.slow();
    const rest = createIdleWaiter(page);
    await enter(page);
    await page.waitForLoadState('networkidle');

    const again = page.getByRole('button', { name: 'Try again' }).filter({ visible: true });

    /** Opens a page while all servers answer the same, and tells whether it asked them for anything. */
    const open = async (route: string, name: string, answer: unknown) => {
      demo.recover();
      servers.forEach(server => (answer === undefined ? demo.fail(server) : demo.answer(server, answer)));
      const before = demo.requests().length;
      await page.goto(`/#${route}`);
      await expect.soft(page, `the title of ${route}`).toHaveTitle(new RegExp(`${name}.* · `));
      await expect.soft(page.getByRole('main'), route).toBeVisible();
      await expect.soft(loadingIndicators(page), `what loads on ${route}`).toHaveCount(0);
      // Some parts ask only when the page stands.
      await rest();
      const asked = demo.requests().slice(before);
      // Without its address, a place is still on the map.
      return asked.some(({ path }) => servers.some(server => path.startsWith(server)) && !path.includes('latlngto'));
    };

    for (const [index, [route, name = '']] of pages.entries())
      await test.step(route, async () => {
        if (!(await open(route, name, silence[index % silence.length]))) return;
        await expect.soft(again.first(), `another try on ${route}`).toBeVisible();
        demo.recover();
        // What came may show a part that had failed too.
        await expect(async () => {
          await again.evaluateAll(buttons => buttons.forEach(button => (button as HTMLElement).click()));
          await expect(again, `tries that help on ${route}`).toHaveCount(0, { timeout: 1000 });
        }).toPass({ timeout: 30_000 });
        // Some parts follow others.
        await rest();
      });

    for (const [index, [route, name = '']] of pages.entries())
      await test.step(`${route} without content`, () => open(route, name, scraps[index % scraps.length]));
  });
