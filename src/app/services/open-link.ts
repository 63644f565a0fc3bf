import { environment } from '@env/environment';

/** Whether a URL from a server's data is a web address. Other URLs, such as `javascript:`, could run code. */
export const isLink = (value: unknown): value is string =>
  typeof value === 'string' && URL.canParse(value) && /^https?:$/.test(new URL(value).protocol);

/**
 * Opens a URL from a server's data in a new tab. A path, with or without a leading slash, is a file on the main
 * server's host. Returns `false` if the value isn't a web address.
 */
export function openLink(urlOrPath: string | null | undefined) {
  // A path without a leading slash must have a file extension, because texts such as "N/A" aren't paths.
  const isPath = /^(\/|[\w-]+\/.*\.)\w/.test(urlOrPath ?? '');
  const url = isPath ? toMainServerUrl(urlOrPath!) : urlOrPath;
  if (!isLink(url)) return false;
  open(url, '_blank', 'noopener');
  return true;
}

function toMainServerUrl(path: string) {
  const mainServer = new URL(environment.serverUrl.web, location.href);
  return new URL(path.replace(/^\/?/, '/'), mainServer).href;
}
