import { allReports } from '@app/components/reports/catalogue';
import { logOutNames, menu } from '@app/menu';

/** Labels for the names in the user's menu list that are rights, rather than pages or reports. */
export const rightLabels: Record<string, string> = { Delete: 'Delete records', 'new-report': 'Reports as cards' };

const reportTitles = Object.fromEntries(allReports.map(({ menuName, title }) => [menuName, title]));

/**
 * Groups the names in the user's menu list into screens, reports and rights. Anything that's neither a screen nor a
 * right counts as a report. Leaves out "Log out", because everyone is allowed to do that.
 */
export function groupFeatures(menuNames: string[]) {
  const features = [...new Set(menuNames)].filter(name => !logOutNames.includes(name));
  return ['Screens', 'Reports', 'Rights']
    .map(heading => ({ heading, features: features.filter(feature => getGroupHeading(feature) === heading) }))
    .filter(group => group.features.length);
}

function getGroupHeading(feature: string) {
  if (feature in rightLabels) return 'Rights';
  return feature in menu ? 'Screens' : 'Reports';
}

export const getFeatureLabel = (feature: string) =>
  rightLabels[feature] ?? menu[feature]?.label ?? reportTitles[feature] ?? feature;
