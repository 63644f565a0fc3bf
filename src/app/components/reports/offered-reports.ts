import { Report } from './report';

/** Returns the reports that the user's menu names, in the order of the menu. */
export function findOfferedReports(menuNames: readonly string[], reports: readonly Report[]) {
  const uniqueNames = [...new Set(menuNames)];
  return uniqueNames
    .map(name => reports.find(({ menuName }) => menuName === name))
    .filter(report => report !== undefined);
}
