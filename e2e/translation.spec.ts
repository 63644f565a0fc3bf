import { clickButton, expect, field, logIn, test } from './fixtures.ts';

/**
 * Runs in the page and simulates the translator of a browser, which tests can't start. It replaces each text with `<font>`
 * elements that contain another one, in one step or in two, also if the text appears later. Returns a function that
 * restores the original texts.
 */
function imitateTranslator() {
  const originals = new Map<Element, Text>();
  const translateAll = () => {
    const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (nodes.nextNode()) texts.push(nodes.currentNode as Text);
    for (const text of texts) {
      if (!text.data.trim() || text.parentElement!.closest('font')) continue;
      const font = document.createElement('font');
      const innerFont = document.createElement('font');
      font.append(innerFont);
      innerFont.append(text.data.toUpperCase());
      // Translators replace some texts in one step and others in two, so alternate between both ways.
      const isReplacedInOneStep = originals.size % 2 === 1;
      if (isReplacedInOneStep) text.replaceWith(font);
      else {
        text.before(font);
        text.remove();
      }
      originals.set(font, text);
    }
  };
  const observer = new MutationObserver(() => setTimeout(translateAll));
  observer.observe(document.body, { childList: true, characterData: true, subtree: true });
  translateAll();
  return () => {
    observer.disconnect();
    for (const [font, text] of originals) if (font.isConnected) font.replaceWith(text);
  };
}

test('a choice is sent untranslated if the browser translates the page', async ({ page, demo }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await clickButton(page, 'GeoFence');
  await page.evaluate(imitateTranslator);
  await clickButton(page, 'NEW ZONE');
  await field(page, 'NAME').fill('Harbour');
  await field(page, 'TYPE').selectOption('RESTRICTED');
  await clickButton(page, 'SAVE');
  await expect.poll(() => demo.requests('/zone/setshape')).toMatchObject([{ body: { type: 'Restricted' } }]);
});

test.describe('on a phone', () => {
  test.use({ viewport: { width: 390, height: 844 } });

  test('a page keeps updating while the browser translates it, and is restored afterwards', async ({ page, demo }) => {
    await logIn(page);
    await page.goto('/#/tabs/gridview/All');
    const statusCounts = page.getByRole('group', { name: 'Show vehicles by status' });
    await expect(statusCounts).toContainText('Running 12');
    const textBefore = await statusCounts.innerText();
    const translation = await page.evaluateHandle(imitateTranslator);
    await expect(statusCounts).toContainText('RUNNING 12');

    demo.changeLiveRecord('KA01TX7790', { status: 'Idle', speed: 18 });
    await expect(page.locator('app-gridview-card').filter({ hasText: 'KA01TX7790' })).toContainText('18 KM/H');
    await expect(statusCounts).toContainText('RUNNING 11');
    demo.refuseSockets();
    await expect(statusCounts).toHaveText(/^ NOT LIVE/);

    await translation.evaluate(restoreTexts => restoreTexts());
    demo.refuseSockets(false);
    demo.changeLiveRecord('KA01TX7790', { status: 'Running' });
    await expect(statusCounts).toHaveText(textBefore, { useInnerText: true });
  });
});
