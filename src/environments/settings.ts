import { findIntendedEdition } from './editions';
import { environment } from './environment';

declare global {
  /**
   * Response to the settings request that an inline script in `index.html` sends while the app is still loading.
   * `undefined` if a content security policy blocks inline scripts.
   */
  var settingsResponse: Promise<Response> | undefined;
}

/** A group of settings, which may contain further groups. */
type SettingsGroup = Record<string, unknown>;

const isGroup = (value: unknown): value is SettingsGroup =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Merges a deployment's settings into the defaults, including nested groups. URLs that start with "/" get the page's
 * own host.
 */
function overrideSettings(defaults: object, settings: unknown, pageUrl: URL) {
  if (!isGroup(settings)) throw new TypeError(`${JSON.stringify(settings)} stands where a group of settings belongs.`);
  const target = defaults as SettingsGroup;
  for (const [key, value] of Object.entries(settings)) {
    const currentValue = target[key];
    if (isGroup(currentValue)) overrideSettings(currentValue, value, pageUrl);
    else target[key] = typeof value === 'string' ? toAbsoluteUrl(key, value, pageUrl) : value;
  }
}

/**
 * Turns a path such as "/fms" into a full URL on the page's host, using `ws:` or `wss:` for sockets. Returns other
 * values unchanged.
 */
function toAbsoluteUrl(key: string, value: string, pageUrl: URL) {
  if (!value.startsWith('/')) return value;
  const isSocketUrl = /socket$/i.test(key);
  const origin = isSocketUrl ? pageUrl.origin.replace(/^http/, 'ws') : pageUrl.origin;
  return origin + value.replace(/\/$/, '');
}

/**
 * Thrown if the deployment's settings are missing or invalid. Users see the message after "The app could not be
 * started."
 */
export class SettingsError extends Error {}

/**
 * Loads and applies the deployment's `settings.json`. The file may only be missing if the defaults already contain the
 * server URLs.
 */
export async function loadSettings() {
  const response = await (globalThis.settingsResponse ?? fetch('settings.json', { cache: 'no-cache' }));
  if (response.status !== 404) await applySettings(response);
  else if (!environment.serverUrl.web) throw new SettingsError('Its settings.json is missing.');
  checkServerUrls();

  const intendedEdition = findIntendedEdition(environment.app.appName);
  if (intendedEdition) {
    console.warn(`The app.appName in settings.json names no edition. Is "${intendedEdition}" meant?`);
  }
}

function checkServerUrls() {
  const { web, websocket } = environment.serverUrl;
  if (!web) throw new SettingsError('Its settings.json lacks serverUrl.web.');
  if (!/^wss?:/i.test(websocket))
    throw new SettingsError('In its settings.json, serverUrl.websocket does not begin with ws:, wss: or /.');
}

async function applySettings(response: Response) {
  const text = await response.text();
  try {
    if (!response.ok) throw new Error(`The web server answers with ${response.status}.`);
    overrideSettings(environment, JSON.parse(text), new URL(location.href));
  } catch (cause) {
    throw new SettingsError("Its settings.json can't be read.", { cause });
  }
}
