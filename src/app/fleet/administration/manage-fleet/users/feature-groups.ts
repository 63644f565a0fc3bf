import { allReports } from '@app/components/reports/catalogue';
import { logOutNames, menu } from '@app/menu';

/** Labels of the rights, by their names in the user's menu list. All other names in the list are pages or reports. */
export const rightLabels: Record<string, string> = { Delete: 'Delete records', 'new-report': 'Reports as cards' };

const reportTitles = Object.fromEntries(allReports.map(({ menuName, title }) => [menuName, title]));

/**
 * Groups the names in the user's menu list into pages, reports and rights. Leaves out the log-out, which is always
 * allowed.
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
