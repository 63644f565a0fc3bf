import { Report } from './report';

/** Returns the reports that the user's menu names, in the order of the menu. */
export const findOfferedReports = (menuNames: readonly string[], reports: readonly Report[]) =>
  [...new Set(menuNames)].flatMap(name => reports.find(({ menuName }) => menuName === name) ?? []);
