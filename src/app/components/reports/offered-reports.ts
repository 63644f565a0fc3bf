import { Report } from './report';

/** The reports that a login's menu names, in its order. */
export const findOfferedReports = (menu: readonly string[], all: readonly Report[]) =>
  [...new Set(menu)].flatMap(name => all.find(({ menuName }) => menuName === name) ?? []);
