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

export const findUnknownMenuNames = (menuNames: readonly string[]) => menuNames.filter(name => !knownNames.has(name));
