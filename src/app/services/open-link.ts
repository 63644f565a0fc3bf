import { environment } from '@env/environment';

/** Whether an address that came with data leads to a web page or a file there, and runs nothing. */
export const isLink = (address: string | null | undefined): address is string =>
  !!address && URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);

/**
 * Opens an address that came with data in a new tab; a path stands for a file on the main server's host. Tells whether
 * it was a link to a web page.
 */
export function openLink(address: string | null | undefined) {
  const link = /^\/\w/.test(address ?? '') ? new URL(address!, mainServer()).href : address;
  if (!isLink(link)) return false;
  open(link, '_blank', 'noopener');
  return true;
}

const mainServer = () => new URL(environment.serverUrl.web, location.href);
