import { environment } from '@env/environment';

/** Whether an address that came with data leads to a web page or a file there, and runs nothing. */
export const isLink = (address: unknown): address is string =>
  typeof address === 'string' && URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);

/**
 * Opens an address that came with data in a new tab; a path stands for a file on the main server's host, also without
 * its first slash. Tells whether it was a link to a web page.
 */
export function openLink(address: string | null | undefined) {
  const isPath = /^(\/|[\w-]+\/.*\.)\w/.test(address ?? '');
  const link = isPath ? new URL(address!.replace(/^\/?/, '/'), mainServer()).href : address;
  if (!isLink(link)) return false;
  open(link, '_blank', 'noopener');
  return true;
}

const mainServer = () => new URL(environment.serverUrl.web, location.href);
