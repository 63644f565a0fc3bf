/** Opens an address that came with data in a new tab. Tells whether it was a link to a web page. */
export function openLink(address: string | null | undefined) {
  if (!address || !/^https?:$/.test(URL.parse(address)?.protocol ?? '')) return false;
  open(address, '_blank', 'noopener');
  return true;
}
