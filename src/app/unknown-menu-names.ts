import { allReports } from './components/reports/catalogue';
import { rightLabels } from './fleet/administration/manage-fleet/users/feature-groups';
import { alertGroups } from './fleet/settings/settings/alert-settings/alert-switches';
import { menu } from './menu';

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
