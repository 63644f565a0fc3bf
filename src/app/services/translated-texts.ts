/** Text nodes that the browser's translation has removed from the page, and the elements that replaced them. */
interface Translation {
  texts: Text[];
  fontElements: Element[];
}

/**
 * Keeps translated pages up to date. Some browsers translate a page by replacing its text nodes with `<font>` elements,
 * but Angular keeps updating the original nodes, which are no longer visible. When Angular changes or removes such a
 * node, we put it back in place of its translation, so that the change shows up on the page and the browser can
 * translate the new text. Needed with Angular 22.3.
 */
export function keepBrowserTranslationsUpToDate() {
  const translations = new WeakMap<Node, Translation>();

  const restoreText = (text: Node) => {
    const { texts, fontElements } = translations.get(text) ?? { texts: [], fontElements: [] };
    const [firstElement, ...otherElements] = fontElements;
    // The texts may already be back on the page, for example because the user has turned off the translation.
    if (!firstElement?.parentNode) return;
    firstElement.replaceWith(...texts);
    for (const element of otherElements) element.remove();
  };

  const restoreTextWhenChangedOrRemoved = (text: Text, translation: Translation) => {
    translations.set(text, translation);
    observer.observe(text, { characterData: true });
    // Angular calls this method when it removes the text.
    text.remove = () => {
      restoreText(text);
      Text.prototype.remove.call(text);
    };
  };

  const observer = new MutationObserver(records => {
    for (const { type, target } of records) if (type === 'characterData') restoreText(target);
    for (const translation of findTranslations(records)) {
      for (const text of translation.texts) restoreTextWhenChangedOrRemoved(text, translation);
    }
  });
  observer.observe(document.body, { childList: true, subtree: true });
}

/**
 * Works out which `<font>` elements replaced which text nodes. Browsers may take several steps to replace them, and may
 * split or merge adjacent text nodes along the way.
 */
function findTranslations(records: MutationRecord[]) {
  const isFont = ({ nodeName }: Node) => nodeName === 'FONT';
  const addedElements = new Set(records.flatMap(({ addedNodes }) => [...addedNodes].filter(isFont)));
  /** Child nodes of each element that contains translated text. */
  const nodesByParent = new Map<Node, Node[]>();
  for (const { parentNode } of addedElements) {
    if (parentNode) nodesByParent.set(parentNode, [...parentNode.childNodes]);
  }
  reinsertRemovedNodes(nodesByParent, records);
  return [...nodesByParent.values()].flatMap(nodes => splitIntoTranslations(nodes, addedElements));
}

/**
 * Adds the removed nodes back to the lists of child nodes, next to the elements that replaced them. Only changes the
 * lists, not the page.
 */
function reinsertRemovedNodes(nodesByParent: Map<Node, Node[]>, records: MutationRecord[]) {
  // Start with the last removal, because the next sibling of an earlier one may have been removed later.
  for (const { target, removedNodes, nextSibling } of records.toReversed()) {
    const nodes = nodesByParent.get(target);
    if (!nodes) continue;
    const index = nextSibling ? nodes.indexOf(nextSibling) : nodes.length;
    nodes.splice(index, 0, ...removedNodes);
  }
}

/** Groups adjacent removed texts and the `<font>` elements that replaced them. Any other node starts a new group. */
function splitIntoTranslations(nodes: Node[], addedElements: Set<Node>) {
  const translations: Translation[] = [{ texts: [], fontElements: [] }];
  for (const node of nodes) {
    const { texts, fontElements } = translations.at(-1)!;
    const isRemovedText = node instanceof Text && !node.parentNode;
    if (addedElements.has(node)) fontElements.push(node as Element);
    else if (isRemovedText) texts.push(node);
    else translations.push({ texts: [], fontElements: [] });
  }
  return translations;
}
