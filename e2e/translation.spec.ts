import { clickButton, expect, field, logIn, test } from './fixtures.ts';

/**
 * Imitates the browser's built-in translator, which tests can't start. Replaces each piece of text with two nested
 * `<font>` elements, including text that's added later. Runs in the page, and returns a function that restores the
 * original text.
 */
function imitateBrowserTranslation() {
  const originalTexts = new Map<Element, Text>();

  const findUntranslatedTexts = () => {
    const nodes = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (nodes.nextNode()) texts.push(nodes.currentNode as Text);
    return texts.filter(text => text.data.trim() && !text.parentElement!.closest('font'));
  };

  const replaceInOneStep = (text: Text, translation: Element) => text.replaceWith(translation);
  const replaceInTwoSteps = (text: Text, translation: Element) => {
    text.before(translation);
    text.remove();
  };

  const translate = (text: Text) => {
    const translation = document.createElement('font');
    const innerFont = document.createElement('font');
    innerFont.append(text.data.toUpperCase());
    translation.append(innerFont);
    // Browsers replace text in either one step or two, so alternate between them.
    const isEven = originalTexts.size % 2 === 0;
    const replace = isEven ? replaceInTwoSteps : replaceInOneStep;
    replace(text, translation);
    originalTexts.set(translation, text);
  };

  const translateAll = () => findUntranslatedTexts().forEach(translate);
  const observer = new MutationObserver(() => setTimeout(translateAll));
  observer.observe(document.body, { childList: true, characterData: true, subtree: true });
  translateAll();

  const restoreOriginalTexts = () => {
    observer.disconnect();
    for (const [translation, text] of originalTexts) if (translation.isConnected) translation.replaceWith(text);
  };
  return restoreOriginalTexts;
}

test('a choice is sent untranslated if the browser translates the page', async ({ page, demo }) => {
  await logIn(page);
  await page.goto('/#/tabs/gridview/All');
  await clickButton(page, 'GeoFence');
  await page.evaluate(imitateBrowserTranslation);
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
    const restoreOriginalTexts = await page.evaluateHandle(imitateBrowserTranslation);
    await expect(statusCounts).toContainText('RUNNING 12');

    demo.changeLiveRecord('KA01TX7790', { status: 'Idle', speed: 18 });
    await expect(page.locator('app-gridview-card').filter({ hasText: 'KA01TX7790' })).toContainText('18 KM/H');
    await expect(statusCounts).toContainText('RUNNING 11');
    demo.refuseSockets();
    await expect(statusCounts).toHaveText(/^ NOT LIVE/);

    await restoreOriginalTexts.evaluate(restore => restore());
    demo.refuseSockets(false);
    demo.changeLiveRecord('KA01TX7790', { status: 'Running' });
    await expect(statusCounts).toHaveText(textBefore, { useInnerText: true });
  });
});
