/** Some servers write their reasons as HTML. What it says is kept, line by line. */
export function plainText(text: string) {
  if (!/<[a-z/!]|&#?\w+;/i.test(text)) return text;
  const lines = text.replace(/\s+/g, ' ').replace(/<(br|\/(p|div|li|tr|h\d))\b/gi, '\n$&');
  const { body } = new DOMParser().parseFromString(lines, 'text/html');
  return (body.textContent ?? '')
    .split('\n')
    .map(line => line.trim())
    .filter(Boolean)
    .join('\n');
}
