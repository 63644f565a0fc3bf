import { misspelledEdition } from './editions';
import { environment } from './environment';

declare global {
  /** `index.html` asks for the settings before the app has come. */
  var settingsAnswer: Promise<Response>;
}

type Settings = Record<string, unknown>;

const isGroup = (value: unknown): value is Settings =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Lays settings over the built values, group by group; an address that begins with "/" is on the page's own host. */
function overlay(target: object, settings: Settings, page: URL) {
  const built = target as Settings;
  for (const [key, value] of Object.entries(settings)) {
    if (isGroup(value) && isGroup(built[key])) overlay(built[key], value, page);
    else built[key] = typeof value === 'string' ? absolute(key, value, page) : value;
  }
}

function absolute(key: string, value: string, page: URL) {
  if (!value.startsWith('/')) return value;
  const origin = /socket$/i.test(key) ? page.origin.replace(/^http/, 'ws') : page.origin;
  return origin + value.replace(/\/$/, '');
}

/** Fetches the installation's settings. Where it has none, the built values hold. */
export async function loadSettings() {
  const answer = await settingsAnswer;
  if (answer.ok) overlay(environment, await answer.json(), new URL(location.href));
  else if (answer.status !== 404) throw new Error(`settings.json ${answer.status}`);
  const edition = misspelledEdition(environment.app.appName);
  if (edition) console.warn(`The app.appName in settings.json names no edition. Is "${edition}" meant?`);
}
