/** Whether an address that came with data leads to a web page or a file there, and runs nothing. */
export const isLink = (address: string | null | undefined): address is string =>
  !!address && URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);

/** Opens an address that came with data in a new tab. Tells whether it was a link to a web page. */
export function openLink(address: string | null | undefined) {
  if (!isLink(address)) return false;
  open(address, '_blank', 'noopener');
  return true;
}
