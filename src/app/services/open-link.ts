import { environment } from '@env/environment';

/** Whether a URL from a server's data is a web address. Other URLs, such as `javascript:`, could run code. */
export const isLink = (address: unknown): address is string =>
  typeof address === 'string' && URL.canParse(address) && /^https?:$/.test(new URL(address).protocol);

/**
 * Opens a URL from a server's data in a new tab. A path, also without its first slash, is a file on the main server's
 * host. Returns `false` if the value isn't a web address.
 */
export function openLink(address: string | null | undefined) {
  const isPath = /^(\/|[\w-]+\/.*\.)\w/.test(address ?? '');
  const link = isPath ? new URL(address!.replace(/^\/?/, '/'), mainServer()).href : address;
  if (!isLink(link)) return false;
  open(link, '_blank', 'noopener');
  return true;
}

const mainServer = () => new URL(environment.serverUrl.web, location.href);
