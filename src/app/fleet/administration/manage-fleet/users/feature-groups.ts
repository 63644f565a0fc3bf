import { allReports } from '@app/components/reports/catalogue';
import { logOutNames, menu } from '@app/menu';

/** Labels of the names in the login's menu list that are rights and not pages. */
const rights: Record<string, string> = { Delete: 'Delete records', 'new-report': 'Reports as cards' };

const reports = Object.fromEntries(allReports.map(({ menuName, title }) => [menuName, title]));

/**
 * Groups the names in the login's menu list into pages, reports and rights. Leaves out the log-out, which is always
 * allowed.
 */
export function featureGroups(names: string[]) {
  const given = [...new Set(names)].filter(name => !logOutNames.includes(name));
  const kindOf = (name: string) => (name in rights ? 'Rights' : name in menu ? 'Screens' : 'Reports');
  return ['Screens', 'Reports', 'Rights']
    .map(heading => ({
      heading,
      names: given.filter(name => kindOf(name) === heading),
      label: (name: string) => rights[name] ?? menu[name]?.label ?? reports[name] ?? name,
    }))
    .filter(({ names }) => names.length);
}
