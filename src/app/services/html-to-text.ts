const tagPattern = /<\/?([a-z]\w*)(?:\s+[\w:-]+\s*=[^>]*)?\s*\/?>/gi;
const isElementName = (name: string) => !(document.createElement(name) instanceof HTMLUnknownElement);

/**
 * Whether a text contains HTML elements or entities. Checking for "<" isn't enough, because plain text can contain
 * things like "<min" and ">max".
 */
const isHtml = (text: string) =>
  /&#?\w+;/.test(text) || [...text.matchAll(tagPattern)].some(([, name]) => isElementName(name));

/** Converts HTML to plain text, but keeps the line breaks. Some servers send their error messages as HTML. */
export function htmlToText(text: string) {
  if (!isHtml(text)) return text;
  const htmlWithLineBreaks = text.replace(/\s+/g, ' ').replace(/<(br|\/(p|div|li|tr|h\d))\b/gi, '\n$&');
  // Strip all attributes. Otherwise, inline event handlers would make the browser report a violation of the content
  // security policy.
  const htmlWithoutAttributes = htmlWithLineBreaks.replace(/<([a-z]\w*)(?:"[^"]*"|'[^']*'|[^>"'])*>/gi, '<$1>');
  const { body } = new DOMParser().parseFromString(htmlWithoutAttributes, 'text/html');
  for (const element of body.querySelectorAll('script, style')) element.remove();
  return (body.textContent ?? '')
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join('\n');
}
