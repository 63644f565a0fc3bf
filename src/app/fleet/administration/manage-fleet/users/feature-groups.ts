import { allReports } from '@app/components/reports/catalogue';
import { logOutNames, menu } from '@app/menu';

/** What a name in the login's menu list stands for where no screen has it. */
const rights: Record<string, string> = { Delete: 'Delete records', 'new-report': 'Reports as cards' };

const reports = Object.fromEntries(allReports.map(({ menuName, title }) => [menuName, title]));

/** The names that a login brings, as a tree. Everybody can log out. */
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
