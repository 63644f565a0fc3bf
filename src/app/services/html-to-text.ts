const tag = /<\/?([a-z]\w*)(?:\s+[\w:-]+\s*=[^>]*)?\s*\/?>/gi;
const isElement = (name: string) => !(document.createElement(name) instanceof HTMLUnknownElement);

/** People write "<min" and ">max" too. */
const isHtml = (text: string) => /&#?\w+;/.test(text) || [...text.matchAll(tag)].some(([, name]) => isElement(name));

/** Some servers write their reasons as HTML. What it says is kept, line by line. */
export function htmlToText(text: string) {
  if (!isHtml(text)) return text;
  const lines = text.replace(/\s+/g, ' ').replace(/<(br|\/(p|div|li|tr|h\d))\b/gi, '\n$&');
  // The browser reports inline code as a breach of the page's policy, although it would not run.
  const bare = lines.replace(/<([a-z]\w*)(?:"[^"]*"|'[^']*'|[^>"'])*>/gi, '<$1>');
  const { body } = new DOMParser().parseFromString(bare, 'text/html');
  for (const code of body.querySelectorAll('script, style')) code.remove();
  return (body.textContent ?? '')
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join('\n');
}
