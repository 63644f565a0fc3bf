import { allReports } from './components/reports/catalogue';
import { rightLabels } from './fleet/administration/manage-fleet/users/feature-groups';
import { alertGroups } from './fleet/settings/settings/alert-settings/alert-switches';
import { menu } from './menu';
import { hasValue } from './services/missing-values';
import { isRecord } from './services/server/response-meaning';
import { defaultActions } from './services/session/login-response';

/** Everything that the server may list in a user's menu: entries, rights, reports and alerts. */
const knownNames = new Set([
  ...Object.keys(menu),
  ...Object.keys(rightLabels),
  ...allReports.map(({ menuName }) => menuName),
  ...alertGroups.flatMap(({ switches }) => switches.map(({ key }) => key)),
]);

/** Returns each unknown name once, and leaves out missing ones. */
export const findUnknownMenuNames = (menuNames: readonly (string | null)[]) =>
  [...new Set(menuNames)].filter(name => name && !knownNames.has(name));

/** The default actions, and those that only some card menus contain. */
const knownActions = new Set<unknown>([...defaultActions, 'Edit vehicle', 'Odometer', 'Watch mode']);

/**
 * Returns each name in a card menu for which vehicles have no action. If the card menu doesn't consist of lists, returns
 * what it contains in place of them.
 */
export function findUnknownActions(cardMenu: unknown) {
  const names = isRecord(cardMenu) ? Object.values(cardMenu).flat() : [cardMenu];
  const unknownNames = names.filter(name => hasValue(name) && !knownActions.has(name));
  return [...new Set(unknownNames.map(name => (typeof name === 'string' ? name : JSON.stringify(name))))];
}
