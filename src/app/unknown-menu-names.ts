import { allReports } from './components/reports/catalogue';
import { rightLabels } from './fleet/administration/manage-fleet/users/feature-groups';
import { alertGroups } from './fleet/settings/settings/alert-settings/alert-switches';
import { menu } from './menu';
import { hasValue } from './services/missing-values';
import { isRecord } from './services/server/response-meaning';
import { defaultActions } from './services/session/login-response';

/** Every name that we recognise in a user's menu: menu entries, rights, reports and alerts. */
const knownNames = new Set([
  ...Object.keys(menu),
  ...Object.keys(rightLabels),
  ...allReports.map(({ menuName }) => menuName),
  ...alertGroups.flatMap(({ switches }) => switches.map(({ key }) => key)),
]);

/** Returns the names that we don't recognise, without duplicates or missing values. */
export const findUnknownMenuNames = (menuNames: readonly (string | null)[]) =>
  [...new Set(menuNames)].filter(name => name && !knownNames.has(name));

/** The default actions, plus those that only some card menus contain. */
const knownActions = new Set<unknown>([...defaultActions, 'Edit vehicle', 'Odometer', 'Watch mode']);

/**
 * Returns the names in a card menu that don't match any vehicle action. Also returns other unexpected content, such as
 * the string "Trip,Link" in place of a list.
 */
export function findUnknownActions(cardMenu: unknown) {
  const names = isRecord(cardMenu) ? Object.values(cardMenu).flat() : [cardMenu];
  const unknownNames = names.filter(name => hasValue(name) && !knownActions.has(name));
  return [...new Set(unknownNames.map(name => (typeof name === 'string' ? name : JSON.stringify(name))))];
}
