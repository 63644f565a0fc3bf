import { environment } from '@env/environment';

/** Whether a value from a server is a web address. Other URLs, such as `javascript:`, could run code. */
export const isLink = (value: unknown): value is string =>
  typeof value === 'string' && URL.canParse(value) && /^https?:$/.test(new URL(value).protocol);

/**
 * Opens a URL from a server in a new tab. Paths, with or without a leading slash, refer to files on the main server's
 * host. Returns `false` if the value is neither a web address nor a path.
 */
export function openLink(urlOrPath: string | null | undefined) {
  // Without a leading slash, a path needs a file extension. Otherwise, text such as "N/A" would count as a path.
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
