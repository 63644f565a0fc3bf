import { Report } from './report';

/** Returns the reports listed in the user's menu, in the same order. */
export function findOfferedReports(menuNames: readonly string[], reports: readonly Report[]) {
  const uniqueNames = [...new Set(menuNames)];
  return uniqueNames
    .map(name => reports.find(({ menuName }) => menuName === name))
    .filter(report => report !== undefined);
}
