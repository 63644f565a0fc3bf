import { findIntendedEdition } from './editions';
import { environment } from './environment';

declare global {
  /** The response to the request that `index.html` sends while the app loads, unless inline scripts are forbidden. */
  var settingsAnswer: Promise<Response> | undefined;
}

type Settings = Record<string, unknown>;

const isGroup = (value: unknown): value is Settings =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Overrides the default settings, group by group. A URL that starts with "/" is on the page's own host. */
function overlay(target: object, settings: unknown, page: URL) {
  if (!isGroup(settings)) throw new TypeError(`${JSON.stringify(settings)} stands where a group of settings belongs.`);
  const built = target as Settings;
  for (const [key, value] of Object.entries(settings)) {
    if (isGroup(built[key])) overlay(built[key], value, page);
    else built[key] = typeof value === 'string' ? absolute(key, value, page) : value;
  }
}

function absolute(key: string, value: string, page: URL) {
  if (!value.startsWith('/')) return value;
  const origin = /socket$/i.test(key) ? page.origin.replace(/^http/, 'ws') : page.origin;
  return origin + value.replace(/\/$/, '');
}

/** An error in the settings of a deployment, with a message for the user who opens the app. */
export class SettingsError extends Error {}

/** Loads the settings of the deployment. Without any, the default values apply. */
export async function loadSettings() {
  const answer = await (globalThis.settingsAnswer ?? fetch('settings.json', { cache: 'no-cache' }));
  if (answer.status !== 404) await apply(answer);
  else if (!environment.serverUrl.web) throw new SettingsError('Its settings.json is missing.');
  const { web, websocket } = environment.serverUrl;
  if (!web) throw new SettingsError('Its settings.json lacks serverUrl.web.');
  if (!/^wss?:/i.test(websocket))
    throw new SettingsError('In its settings.json, serverUrl.websocket does not begin with ws:, wss: or /.');
  const edition = findIntendedEdition(environment.app.appName);
  if (edition) console.warn(`The app.appName in settings.json names no edition. Is "${edition}" meant?`);
}

async function apply(answer: Response) {
  const text = await answer.text();
  try {
    if (!answer.ok) throw new Error(`The web server answers with ${answer.status}.`);
    overlay(environment, JSON.parse(text), new URL(location.href));
  } catch (cause) {
    throw new SettingsError("Its settings.json can't be read.", { cause });
  }
}
