/** Texts that a browser has taken out of the page, and what it shows in their place. */
interface Translation {
  texts: Text[];
  fonts: Element[];
}

/**
 * A browser that translates the page puts `<font>` elements in place of its texts, while Angular goes on with the texts
 * that nobody sees. So when one of them changes, or is about to be taken away, it comes back in place of its
 * translation, and the browser translates what stands there then. Needed with Angular 22.3.
 */
export function followTranslations() {
  const translations = new WeakMap<Node, Translation>();

  const putBack = (text: Node) => {
    const { texts, fonts } = translations.get(text) ?? { texts: [], fonts: [] };
    const [place, ...others] = fonts;
    // A browser that has stopped translating has put the texts back itself.
    if (!place?.parentNode) return;
    place.replaceWith(...texts);
    for (const font of others) font.remove();
  };

  const observer = new MutationObserver(records => {
    for (const { type, target } of records) if (type === 'characterData') putBack(target);
    for (const translation of translationsIn(records)) {
      for (const text of translation.texts) {
        translations.set(text, translation);
        observer.observe(text, { characterData: true });
        text.remove = () => {
          putBack(text);
          Text.prototype.remove.call(text);
        };
      }
    }
  });
  observer.observe(document.body, { childList: true, subtree: true });
}

/** Browsers swap them in one step or in several, and may split or join texts that stand side by side. */
function translationsIn(records: MutationRecord[]) {
  const isFont = ({ nodeName }: Node) => nodeName === 'FONT';
  const added = new Set(records.flatMap(({ addedNodes }) => [...addedNodes].filter(isFont)));
  const places = new Map<Node | null, Node[]>(
    [...added].map(({ parentNode }) => [parentNode, [...(parentNode?.childNodes ?? [])]]),
  );
  // Step by step back, what was taken out returns beside what has come in its place.
  for (const { target, removedNodes, nextSibling } of records.toReversed()) {
    const nodes = places.get(target);
    nodes?.splice(nextSibling ? nodes.indexOf(nextSibling) : nodes.length, 0, ...removedNodes);
  }
  const found: Translation[] = [];
  for (const nodes of places.values()) {
    found.push({ texts: [], fonts: [] });
    for (const node of nodes) {
      const { texts, fonts } = found.at(-1)!;
      if (added.has(node)) fonts.push(node as Element);
      else if (node instanceof Text && !node.parentNode) texts.push(node);
      else found.push({ texts: [], fonts: [] });
    }
  }
  return found;
}
